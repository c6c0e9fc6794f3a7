#pragma once

#include "engine/ScriptBehaviour.h"

#include <atomic>
#include <functional>

// Hands work from any thread to the main thread: an action, or a routine that goes on over several frames.
// What was posted is started in the next frame, all of it, in the order posted.
class MainThreadTask final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static void Init(); // the calling thread is the main thread, and runs the tasks, from now on
    static bool IsMainThread();

    // A switch that one thread sets and others read. Setting it wakes those who wait below.
    class Flag {
    public:
        bool IsSet() const { return m_set; }
        void Set();
        void Clear() { m_set = false; }

    private:
        std::atomic<bool> m_set = false;
    };

    static void RunAsync(std::function<void()> action); // these two return at once
    static void RunAsync(OmbraEngine::Routine routine);

    // These wait until the work has ended, failed, or been dropped because the game stops. They also return
    // when `cancelFlag` is set or the component is disabled; the work may then still run later, so it must
    // own what it uses. On the main thread an action runs at once, and a routine is an error.
    static void RunUntilFinish(std::function<void()> action, const Flag* cancelFlag = nullptr);
    static void RunUntilFinish(OmbraEngine::Routine routine, const Flag* cancelFlag = nullptr);

    static void ClearStaticState(); // drops what has not been started

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
};
