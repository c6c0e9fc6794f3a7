/*
 * Runs the profiler hooks in native from a routine at the end of each frame. Start tries to listen
 * and launches the routine, Update picks the hook that fits the listening state, and Shutdown ends
 * both.
 */
#include "host/lua/LuaQProfiler.h"

#include "engine/Engine.h"
#include "host/lua/ThreadJobForLua.h"
#include "host/tasks/KZRuntime.h"

using OmbraEngine::Engine;

constinit TypeInfo LuaQProfiler::Type{describeStatic("LuaQProfiler")};
LuaQProfiler::Native LuaQProfiler::native;

namespace {

bool isRunning = false;
OmbraEngine::RoutineId routine = 0;

OmbraEngine::Routine updateEachFrame() {
    // Has no exit of its own; Shutdown ends it by stopping the routine.
    for (;;) {
        co_await OmbraEngine::endOfFrame();
        ThreadJobForLua::waitForLua();
        LuaQProfiler::Update();
    }
}

} // namespace

void LuaQProfiler::Start(int port) {
    if (native.listen(port)) isRunning = true;
    // Started even when listening fails, so updatePeriod still gets its call each frame. A second
    // Start finds the routine running and adds no other.
    if (!Engine::current().routines.running(routine))
        routine = KZRuntime::Instance()->StartRoutine(updateEachFrame());
}

void LuaQProfiler::Shutdown() {
    isRunning = false;
    native.shutdown();
    Engine::current().routines.Stop(routine);
}

void LuaQProfiler::Update() {
    const OmbraEngine::Time& time = Engine::current().time;
    isRunning ? native.update(time.frameCount, time.deltaTime) : native.updatePeriod(time.frameCount);
}
