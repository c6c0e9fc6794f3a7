#pragma once

#include "util/object/TypeInfo.h"

#include <atomic>

// The scripts' job: their global function DoThreadJob, run once in each frame that asks for it, on a thread
// of its own while the frame is rendered.
//
// Lua belongs to one thread at a time. The main thread hands it to the job in the late update, and has it
// back at the end of the frame, or as soon as it asks for the state and the job has ended.
class ThreadJobForLua final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static ThreadJobForLua* Instance();     // null before Init and after Destroy
    static void Init(bool runInMainThread); // once; on the main thread the late update runs the job itself
    static void Destroy();                  // waits for a running job

    static void SetHasPendingJob();    // for this frame
    static void ClearRequest();        // the game stops: its job ends, and one that has not begun never does
    static bool JobTimeLimitReached(); // somebody waits for the job: it should end soon

    static bool Processing() { return s_processing; } // the job has Lua
    std::int32_t ThreadId() const;                    // 0 on the main thread

    void StartJob();         // if there is one. While a script runs it has to wait for the late update
    bool WaitForJobFinish(); // false: there was none to wait for

    // Returns when the calling thread may use Lua.
    static void waitForLua() {
        if (s_processing) [[unlikely]]
            waitUnlessJob();
    }

private:
    static bool collect();
    static void waitUnlessJob();
    static inline std::atomic<bool> s_processing = false;
};
