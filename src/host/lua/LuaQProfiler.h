#pragma once

#include "util/object/TypeInfo.h"

// Drives the profiler of the Lua machine, which a tool on another computer can connect to.
struct LuaQProfiler {
    static TypeInfo Type;

    static void Start(int port);
    static void Shutdown();
    static void Update(); // at the end of each frame, from Start to Shutdown

    // The machine's own part. This one has no profiler: nobody can connect.
    struct Native {
        bool (*listen)(int port) = [](int) { return false; };
        void (*update)(int frame, float deltaTime) = [](int, float) {}; // while it listens
        void (*updatePeriod)(int frame) = [](int) {};                   // while it doesn't
        void (*shutdown)() = [] {};
    };
    static Native native;
};
