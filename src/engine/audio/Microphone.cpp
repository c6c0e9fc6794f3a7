/*
 * Fills clips with what the sources deliver, at the pace of the unscaled clock. Each recording
 * counts the samples taken since its start, and catchUp asks the source for those that have become
 * due. This happens in the sound pass and in find, through which the calls by name go, so their
 * answers hold for the present moment.
 */
#include "engine/audio/Microphone.h"

#include "engine/Engine.h"
#include "util/Numbers.h"

#include <algorithm>

namespace OmbraEngine {

Microphone::Microphone(Engine& engine) {
    // The pass keeps a pointer to this object, which must therefore stay where it is.
    engine.soundPass.add([this] {
        for (Device& device : m_devices) device.catchUp();
    });
}

void Microphone::add(std::string name, Source source) {
    m_devices.push_back({std::move(name), std::move(source)});
}

std::vector<std::string> Microphone::devices() const {
    std::vector<std::string> names;
    for (const Device& device : m_devices) names.push_back(device.name);
    return names;
}

Microphone::Device* Microphone::find(std::string_view name) {
    // Without any device the first is also the end, and gives null. The pointer returned holds
    // only until add is called.
    const auto found = name.empty() ? m_devices.begin() : std::ranges::find(m_devices, name, &Device::name);
    if (found == m_devices.end()) return nullptr;
    found->catchUp();
    return &*found;
}

Ref<AudioClip> Microphone::Start(std::string_view name, bool loop, int seconds, int frequency) {
    Device* device = find(name);
    if (!device || device->recording.clip) return nullptr;
    // Multiplied in 64 bits. The limit also ensures that the product below fits an int, and a
    // length above 0 is needed for the remainders.
    if (seconds <= 0 || frequency <= 0 || std::int64_t{seconds} * frequency > mostSamples) return nullptr;
    const Ref<AudioClip> clip = AudioClip::Create("Microphone", seconds * frequency, 1, frequency);
    clip->samples.resize(clip->lengthInSamples());
    device->recording = {clip, loop, Engine::current().time.unscaledTime};
    return clip;
}

void Microphone::End(std::string_view name) {
    // find has fetched the samples up to now before the recording lets go of its clip.
    if (Device* device = find(name)) device->recording = {};
}

bool Microphone::IsRecording(std::string_view name) {
    const Device* device = find(name);
    if (!device || !device->recording.clip) return false;
    return device->recording.loop || device->recording.taken < device->recording.clip->lengthInSamples();
}

int Microphone::GetPosition(std::string_view name) {
    const Device* device = find(name);
    if (!device || !device->recording.clip) return 0;
    const Recording& recording = device->recording;
    // In a loop of 4000 samples, 5000 taken means position 1000.
    return static_cast<int>(recording.loop ? recording.taken % recording.clip->lengthInSamples()
                                           : recording.taken);
}

void Microphone::Device::catchUp() {
    auto& [clip, loop, start, taken] = recording;
    if (!clip) return;
    const std::int64_t length = std::ssize(clip->samples);
    // Reckoned from the start each time, so that rounding errors don't add up.
    auto due =
        roundToInteger<std::int64_t>((Engine::current().time.unscaledTime - start) * clip->sampleFrequency());
    if (!loop) due = std::min(due, length);
    // Matters to loops only. With 4000 samples in the clip, 1000 taken and 9000 due, it skips to
    // 5000.
    taken = std::max(taken, due - length); // what would be overwritten at once is not asked for
    while (taken < due) {
        // A piece ends where the clip does. From 5000 to 9000 that is 3000 samples at 1000, then
        // 1000 at 0.
        const std::int64_t at = taken % length, count = std::min(due - taken, length - at);
        // Counted before the source is called, so a source that throws isn't asked for the same
        // piece again.
        taken += count;
        source(std::span(clip->samples).subspan(at, count), clip->sampleFrequency());
    }
}

} // namespace OmbraEngine
