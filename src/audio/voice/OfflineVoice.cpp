/*
 * Answers voice requests without a server. Those that would need one are accepted with 0 and then
 * answered with NetworkError from a queue that Poll works through, so that callers hear of them as
 * they would from a real engine. Messages stay on the device: the microphone fills a clip, the
 * Opus codec turns it into a file, and playing that file waits out its length before PlayedToEnd
 * is told.
 */
#include "audio/voice/OfflineVoice.h"

#include "audio/voice/AudioCode.h"
#include "engine/Engine.h"
#include "engine/audio/Microphone.h"
#include "native/File.h"
#include "native/codec/VoiceCodec.h"

using OmbraEngine::Engine;
using OmbraEngine::enginePart;
using OmbraEngine::Microphone;
using OrvelMobile::opusSampleRate;

OfflineVoice::~OfflineVoice() {
    if (m_recording) enginePart<Microphone>().End({});
}

// A handler may poll again. What it asks for itself waits for the next poll.
int OfflineVoice::Poll() {
    // Taken out as it is queued, so the end is told once, after the answers that already wait.
    if (m_playback && Engine::current().time.unscaledTime >= m_playback->end)
        answerLater([this, path = std::exchange(m_playback, {})->path] {
            OnPlayRecordFilComplete(PlayedToEnd, path);
        });
    // The count is fixed beforehand: with two answers waiting and a third added by a handler, two
    // are run. The queue is checked too, since a nested Poll may have emptied it.
    for (std::size_t due = m_answers.size(); due > 0 && !m_answers.empty(); --due) {
        const std::function<void()> answer = std::move(m_answers.front());
        m_answers.pop_front();
        answer();
    }
    return 0;
}

int OfflineVoice::answerLater(std::function<void()> answer) {
    m_answers.push_back(std::move(answer));
    return 0;
}

// ---- Switches

int OfflineVoice::SetAppInfo(Text appId, Text appKey, Text openId) {
    return appId.empty() || appKey.empty() || openId.empty() ? Refused : 0;
}

int OfflineVoice::invoke(int command, int first, int second) {
    return record(switches.commands[command], {first, second});
}

int OfflineVoice::ForbidMemberVoice(int member, bool enable, Text) {
    return record(switches.forbiddenMembers[member], enable);
}

int OfflineVoice::TestMic() { return enginePart<Microphone>().devices().empty() ? Refused : 0; }
int OfflineVoice::OpenMic() { return TestMic() == 0 ? record(switches.microphone, true) : Refused; }

// ---- What needs a server

int OfflineVoice::JoinTeamRoom(Text room, int) {
    // The lambda copies the name, as the caller's string may be gone by the next poll. Kelvox
    // turns this answer into KELVOX_NET_ERR and returns to KELVOX_NONE.
    return answerLater([this, room] { OnJoinRoomComplete(NetworkError, room, 0); });
}

int OfflineVoice::QuitRoom(Text room, int) {
    return answerLater([this, room] { OnQuitRoomComplete(NetworkError, room, 0); });
}

int OfflineVoice::ApplyMessageKey(int) {
    return answerLater([this] { OnApplyMessageKeyComplete(NetworkError); });
}

int OfflineVoice::UploadRecordedFile(Text path, int) {
    return answerLater([this, path] { OnUploadReccordFileComplete(NetworkError, path, ""); });
}

int OfflineVoice::DownloadRecordedFile(Text fileId, Text path, int) {
    return answerLater([this, fileId, path] { OnDownloadRecordFileComplete(NetworkError, path, fileId); });
}

int OfflineVoice::SpeechToText(Text fileId, int, int) {
    return answerLater([this, fileId] { OnSpeechToText(NetworkError, fileId, ""); });
}

// ---- Messages

int OfflineVoice::SetMaxMessageLength(int length) {
    constexpr int longest = Microphone::mostSamples / opusSampleRate * 1000;
    return length > 0 && length <= longest ? record(m_longestMessage, length) : Refused;
}

int OfflineVoice::StartRecording(Text path) {
    if (path.empty()) return Refused;
    // The clip is made in whole seconds, rounded up, while mostSamples keeps the exact limit: 1500
    // ms asks for 2 seconds, and StopRecording cuts that to 1.5.
    const int seconds = (m_longestMessage + 999) / 1000;
    Ref<OmbraEngine::AudioClip> clip = enginePart<Microphone>().Start({}, false, seconds, opusSampleRate);
    if (!clip) return Refused;
    m_recording = {path, std::move(clip), m_longestMessage * (opusSampleRate / 1000)};
    return 0;
}

int OfflineVoice::StopRecording() try {
    if (!m_recording) return Refused;
    // Emptied first, so that a failure further down leaves no recording behind.
    const Recording recording = *std::exchange(m_recording, {});
    Microphone& microphone = enginePart<Microphone>();
    const std::size_t count = std::min(microphone.GetPosition({}), recording.mostSamples);
    microphone.End({});

    constexpr int bitrate = 24000;
    const std::span<const float> samples = recording.clip.get()->samples;
    const auto data =
        AudioCode::opus_Compress_floatArray(samples.first(std::min(count, samples.size())), 0, bitrate);
    if (!data) return Refused;
    OrvelMobile::replaceFile(recording.path, std::string(data->begin(), data->end()));
    return 0;
} catch (const IOException&) {
    return Refused;
}

int OfflineVoice::PlayRecordedFile(Text path) try {
    const auto file = OrvelMobile::FileRange::wholeOf(path);
    // Checked before reading, so a larger file is not loaded; the limit is 67108864 bytes.
    if (file.length > 64 << 20) return Refused; // more than the longest message takes
    const std::string data = file.read();
    const auto samples = AudioCode::opus_Decompress(std::vector<std::uint8_t>(data.begin(), data.end()));
    if (!samples) return Refused;
    // Unscaled time keeps a slowed game from delaying the end. A new file replaces one still
    // running, which then gets no PlayedToEnd.
    m_playback = {path, Engine::current().time.unscaledTime + double(samples->size()) / opusSampleRate};
    return 0;
} catch (const IOException&) {
    return Refused;
}

int OfflineVoice::StopPlayFile() {
    m_playback.reset();
    return 0;
}
