#pragma once

#include "audio/HostAction.h"
#include "engine/EngineObject.h"
#include "native/studio/EventInstance.h"

namespace FMODHelper {

// One playing of a sound event. Once it has been started or stopped it frees itself at its end, so nobody
// needs to keep it; whoever does gets harmless answers from then on.
class FMODSoundInstance final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    std::string ToString() const override;

    static Ref<FMODSoundInstance>
    Create(std::string_view eventPath);                  // stopped; or null, and the log says why
    static void PlayOneshot(std::string_view eventPath); // refuses a loop

    void Start(); // from the beginning
    void Stop() { StopInner(true); }
    void StopInner(bool allowFadeout);
    bool IsValid() const { return GetEventInstance().isValid(); }
    bool IsStopped() const { return GetEventInstance().isStopped(); }
    bool IsPaused() const { return GetEventInstance().isPaused(); }
    void SetPaused(bool bPause) { GetEventInstance().setPaused(bPause); }

    bool IsOneshot() const { return GetEventDescription().isOneshot(); }
    bool Is3D() const { return GetEventDescription().is3D(); }
    float GetLength() const; // both in seconds, or -1
    float GetTimelinePosition() const;

    void SetPos(OmbraEngine::Vector3 pos);                     // and follows no node any more
    void AttachToSceneNode(OmbraEngine::SceneNode* sceneNode); // see FMODSoundInstanceManager

    float GetParameterValue(std::string_view name) const { return GetEventInstance().parameter(name); }
    void SetParameterValue(std::string_view name, float value) {
        GetEventInstance().setParameter(name, value);
    }

    // There is one callback at a time; null removes it. It is called in the sound pass, and what it throws is
    // logged.
    void SetFinishCallback(HostAction* action) { SetCallbackWithMask(action, Studio::stoppedCallback); }
    void SetCallbackWithMask(HostAction* action, std::uint32_t mask);
    void SetCallback(Studio::Callback callback) { listen(std::move(callback), Studio::allCallbacks); }

    Studio::EventDescription& GetEventDescription() const;
    Studio::EventInstance& GetEventInstance() const;
    std::int32_t GetSerialNumber() const { return m_serialNumber; }

private:
    FMODSoundInstance(std::string_view eventPath, Studio::EventDescription& description);
    void listen(Studio::Callback callback, std::uint32_t mask);

    static inline std::int32_t m_nextSerialNumber = 1;

    const std::string m_eventPath;
    const Ref<Studio::EventDescription> m_eventDescription;
    const Ref<Studio::EventInstance> m_eventInstance;
    const std::int32_t m_serialNumber = m_nextSerialNumber++;
};

} // namespace FMODHelper
