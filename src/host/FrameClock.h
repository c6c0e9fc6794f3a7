#pragma once

// The time of the running frame, taken once at its start. Timers and per-frame logic go by it.
struct FrameClock {
    static inline double CurTime = 0;  // game time in seconds
    static inline float DeltaTime = 0; // since the last frame
    static inline int FrameCount = 0;
};
