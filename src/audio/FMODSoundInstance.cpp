/*
 * Wraps one studio event instance together with its description. Create gets the description from
 * FMODResourceManager, which loads the bank if needed, and the constructor makes the instance from
 * it. Playing and queries pass through two getters that catch up first, while position and scene
 * node go to FMODSoundInstanceManager.
 */
#include "audio/FMODSoundInstance.h"

#include "audio/FMODResourceManager.h"
#include "audio/FMODSoundInstanceManager.h"
#include "engine/Log.h"

#include <fmt/format.h>

namespace FMODHelper {

constinit TypeInfo FMODSoundInstance::Type{
    describe<FMODSoundInstance, Object>("FMODHelper.FMODSoundInstance")};

namespace {

// Any negative time becomes exactly -1, so it isn't scaled: 1500 gives 1.5, and -1 stays -1
// instead of -0.001.
float inSeconds(int milliseconds) { return milliseconds < 0 ? -1 : static_cast<float>(milliseconds) / 1000; }

} // namespace

FMODSoundInstance::FMODSoundInstance(std::string_view eventPath, Studio::EventDescription& description)
    : m_eventPath(eventPath),
      m_eventDescription(&description),
      m_eventInstance(description.createInstance()) {}

std::string FMODSoundInstance::ToString() const {
    return fmt::format("{}({})", m_eventPath, Type.shortName());
}

Ref<FMODSoundInstance> FMODSoundInstance::Create(std::string_view eventPath) {
    Studio::EventDescription* description = FMODResourceManager::LoadEvent(eventPath);
    return description ? new FMODSoundInstance(eventPath, *description) : nullptr;
}

void FMODSoundInstance::PlayOneshot(std::string_view eventPath) {
    const Ref<FMODSoundInstance> sound = Create(eventPath);
    if (!sound) return;
    if (sound->m_eventDescription->isOneshot()) return sound->Start();
    // Whether the event is a oneshot is known only after the instance has been created, so a
    // refused one is stopped to mark it for freeing.
    sound->StopInner(false);
    OmbraEngine::Log::warning(
        fmt::format("failed to PlayOneshot, because event is not oneshot: {}", eventPath));
}

void FMODSoundInstance::Start() {
    GetEventInstance().start();
    // GetEventInstance has caught up in the line above, so the member is used directly.
    m_eventInstance->freeWhenStopped();
}

void FMODSoundInstance::StopInner(bool allowFadeout) {
    GetEventInstance().stop(allowFadeout ? Studio::StopMode::AllowFadeOut : Studio::StopMode::Immediate);
    m_eventInstance->freeWhenStopped();
}

float FMODSoundInstance::GetLength() const { return inSeconds(GetEventDescription().length()); }
float FMODSoundInstance::GetTimelinePosition() const {
    return inSeconds(GetEventInstance().timelinePosition());
}

void FMODSoundInstance::SetPos(OmbraEngine::Vector3 pos) {
    FMODSoundInstanceManager::SetInstancePos(*this, pos);
}

void FMODSoundInstance::AttachToSceneNode(OmbraEngine::SceneNode* sceneNode) {
    FMODSoundInstanceManager::AttachInstanceToSceneNode(*this, sceneNode);
}

void FMODSoundInstance::SetCallbackWithMask(HostAction* action, std::uint32_t mask) {
    if (!action) return listen(nullptr, mask);
    // The lambda holds a reference to the action, which thus lives as long as the callback is
    // kept.
    listen([action = Ref<HostAction>(action)](std::uint32_t) { action->invoke(); }, mask);
}

void FMODSoundInstance::listen(Studio::Callback callback, std::uint32_t mask) {
    // An empty callback must stay empty to remove the present one; a wrapper around it would count
    // as a callback and call nothing.
    if (callback)
        callback = [inner = std::move(callback)](std::uint32_t type) {
            OmbraEngine::guarded("in the callback of a sound", [&] { inner(type); });
        };
    GetEventInstance().setCallback(std::move(callback), mask);
}

// Catching up may replace the runtime to which this sound belongs. The references held here keep
// both objects alive, so the result can be used even then.
Studio::EventDescription& FMODSoundInstance::GetEventDescription() const {
    FMODResourceManager::catchUp();
    return *m_eventDescription;
}

Studio::EventInstance& FMODSoundInstance::GetEventInstance() const {
    FMODResourceManager::catchUp();
    return *m_eventInstance;
}

} // namespace FMODHelper
