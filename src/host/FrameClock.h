#pragma once

#include "util/Clock.h"

// The time of the running frame, taken once at its start. Timers and per-frame logic go by it.
struct FrameClock {
    static inline double CurTime = 0;  // game time in seconds
    static inline float DeltaTime = 0; // since the last frame
    static inline int FrameCount = 0;
};

// Notices that no frame was played for a while: the application was in the background, or the device asleep.
struct EntryPointCache {
    static void Update();        // once a frame
    static bool IsJustResumed(); // and for the next 4 seconds

    static inline const Clock* clock = &Clock::system();
    static inline std::chrono::steady_clock::time_point LastUpdateTime{}, LastResumeTime{}; // none yet
};
