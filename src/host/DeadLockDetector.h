#pragma once

#include <chrono>
#include <cstdlib>
#include <functional>

// Watches on a thread of its own whether the frame loop goes round. When it has not for longer than the
// threshold, the running script is asked where it is. When it still has not 4 seconds later, the watch ends,
// and with it the process if that is wanted.
class DeadLockDetector {
public:
    static void Start(float threshhold, float interval, bool crashOnDeadLock); // ignored while it watches
    static void StartProvisionally(float threshhold, float interval); // never crashes; Start takes its place
    static bool running();

    static void Update();                         // the frame loop goes round
    static void SetActive(bool bActive);          // while off, time doesn't count and nothing is detected
    static void setApplicationPause(bool paused); // nor does time in the background

    // Asks the script: called on the watchdog's thread, while the main thread may be inside the Lua state.
    // Take it back with an empty one before closing that state: it isn't running any more on return.
    static void setHook(std::function<void()> hook);

    // Set these before Start.
    static inline std::function<void()> crash = std::abort;
    static inline std::chrono::milliseconds grace{4000};
};
