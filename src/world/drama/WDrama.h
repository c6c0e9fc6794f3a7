#pragma once

#include "host/lua/LuaRegistryRef.h"
#include "world/drama/CGEventQueue.h"

#include <map>

namespace WDE {

// A cut-scene: it plays its queues of events one after the other, at most one step a frame. The events of the
// first queue don't wait to be told, so a drama is played in the frame in which it is cloned.
class WDrama : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using CGEventQueue = WDE::CGEventQueue;
    using LuaRegistryRef = LuaInterface::LuaRegistryRef;

    std::vector<CGEventQueue> m_eventsQueues; // they stay as they are once it plays

    // Only kept for the scripts.
    bool isPlayAsync = false, stopWhenChangeScene = true, showMainUI = false, isViewDistanceChanged = false;
    int viewDistanceBuilding = 100, viewDistanceSmallBuilding = 100;

    // What the scripts know it by. It wakes with the name of its node, unless it was given another.
    const std::optional<std::string>& identity() const { return m_run.identity; }
    void setIdentity(std::optional<std::string> identity) { m_run.identity = std::move(identity); }

    // The first callback hears when the actors are made, the second when it has ended. One that has ended
    // plays anew.
    void PlayWithCallback(LuaRegistryRef playCallback, LuaRegistryRef finishCallback);
    void RestartDrama();    // without its creation queue
    void ReleaseResource(); // finishes all events, the last queue first

    bool isCameraControlled();
    bool IsCreationEventsFinish();
    bool IsFinish() const; // all its queues are
    bool hasEnded() const { return m_run.isFinished; }
    bool CanForceStop() const; // an event that has started waits for the player

    void RegisterEvent(WEvent& event) { m_run.started.emplace_back(&event); }
    void UnRegisterEvent(WEvent& event) { std::erase(m_run.started, &event); }

    // Objects by name, until it is released.
    void RegisterObject(std::string id, EngineObject* object) { m_run.objects[std::move(id)] = object; }
    void UnRegisterObject(const std::string& id) { m_run.objects.erase(id); }
    EngineObject* GetOmbraObject(const std::string& name) const;

    void Awake() override {
        if (!identity()) setIdentity(name());
    }
    void Update() override;

protected:
    virtual void OnUpdate() {}
    // Ends it, and tells the scripts. Its events run on until they are released.
    void CallLua2ReleaseResource();
    void letGo() override;

    struct Run {
        std::optional<std::string> identity;
        std::vector<CGEventQueue*> queues; // those of this play
        std::size_t currentQueue = 0;
        WEvent::Events started;
        std::map<std::string, Weak<EngineObject>> objects;
        bool isPlayed = false, createEventsFinished = false, isDelayStop = false, isFinished = false;
        LuaRegistryRef startCallback, finishCallback;
    };
    NotCopied<Run> m_run;

private:
    void lineUp(bool withCreation);
    void playAnew();
};

} // namespace WDE
