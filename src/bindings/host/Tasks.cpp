/*
 * Lets Lua scripts hand work to the task queue and work with the Lua thread job. Script functions
 * are wrapped in native closures, or in a coroutine that asks the script after each step how long
 * to wait. How long a function must be kept depends on when the queue calls it, which is why the
 * wrappers hold it in different ways.
 */
#include "engine/Log.h"
#include "host/lua/Callback.h"
#include "host/lua/Class.h"
#include "host/lua/ThreadJobForLua.h"
#include "host/tasks/TaskQueue.h"

using namespace LuaInterface;

namespace Bindings {

namespace {

void scheduleAction(LuaFunction function, lua_State* L) {
    const auto priority =
        lua_isnoneornil(L, 2) ? TaskQueuePriority::Normal : LuaValue<TaskQueuePriority>::read(L, 2);
    // The closure outlives this call. Its copies share one registry reference, which goes with the
    // last of them.
    const auto kept = std::make_shared<LuaRegistryRef>(std::move(function));
    TaskQueue::Instance().ScheduleAction([kept] { callBack(*kept); }, priority);
}

void runAction(LuaFunction function) {
    // Captured by reference, so the action has to run before this function returns.
    TaskQueue::Instance().RunAction([&] { callBack(function); });
}

void addPressure(float seconds) { TaskQueue::Instance().AddPressure(seconds); }

// `step` returns when it wants to be called again, or nil at its end. `finish` hears whether all went well.
TaskRoutine stepThrough(LuaRegistryRef step, LuaRegistryRef finish) {
    // Both references are parameters by value and so live in the coroutine's frame across each
    // wait. A step that returns 0.5, 0.5 and then nil waits twice, and finish hears true.
    for (;;) {
        std::optional<float> wait;
        bool isDone = false;
        callBackAndRead(step, [&](lua_State* L) {
            // Three outcomes: nil ends well, a number (or a string that reads as one) sets the
            // wait, and anything else is logged and ends with false. If this reader isn't run at
            // all, finish hears false too.
            isDone = lua_isnil(L, 1);
            if (lua_isnumber(L, 1))
                wait = LuaValue<float>::read(L, 1);
            else if (!isDone)
                OmbraEngine::Log::error("ScheduleCoroutine coroutine function return value has wrong type");
        });
        if (!wait) {
            callBack(finish, isDone);
            co_return;
        }
        co_yield *wait;
    }
}

void scheduleCoroutine(LuaFunction step, LuaFunction finish) {
    TaskQueue::Instance().ScheduleCoroutine(stepThrough(std::move(step), std::move(finish)));
}

// Who has Lua is not for a script to say: two threads might run it, or none ever again.
void keepProcessing(bool) {}
void keepThreadId(ThreadJobForLua&, std::int32_t) {}

} // namespace

ClassTable taskQueueForLua() {
    return Class<TaskQueueForLua>()
        .staticField<&TaskQueueForLua::DisableQueue>("DisableQueue")
        .function<&scheduleAction>("ScheduleAction")
        .function<&runAction>("RunAction")
        .function<&addPressure>("AddPressure")
        .function<&scheduleCoroutine>("ScheduleCoroutine");
}

ClassTable threadJobForLua() {
    return Class<ThreadJobForLua>()
        .staticProperty<&ThreadJobForLua::Instance>("Instance")
        .staticProperty<&ThreadJobForLua::JobTimeLimitReached>("JobTimeLimitReached")
        .property<&ThreadJobForLua::ThreadId, &keepThreadId>("ThreadId")
        .staticProperty<&ThreadJobForLua::Processing, &keepProcessing>("Processing")
        .function<&ThreadJobForLua::SetHasPendingJob>("SetHasPendingJob")
        .function<&ThreadJobForLua::Init>("Init")
        .destroyer<&ThreadJobForLua::Destroy>("Destroy")
        .method<&ThreadJobForLua::StartJob>("StartJob")
        .method<&ThreadJobForLua::WaitForJobFinish>("WaitForJobFinish");
}

} // namespace Bindings
