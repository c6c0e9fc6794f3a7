/*
 * Checks the work that scripts hand over for later: queued actions and coroutines, the Lua job,
 * the log filter and the counter of scene objects. Most of it shows in the Lua global said, to
 * which callbacks made by say append their text while the fixture plays a few frames. The
 * resulting string therefore gives both what ran and in which order.
 */
#include "host/log/LogFilter.h"
#include "host/lua/ThreadJobForLua.h"
#include "host/scene/ObjectsCounter.h"
#include "host/tasks/TaskQueue.h"
#include "tests/support/JobsTest.h"

namespace {

struct ScriptTasks : JobsTest<> {
    ScriptTasks() {
        TaskQueue::Instance().setTaskTimeLimit(100);
        // say returns a callback that appends its text and then its first argument, unless that is
        // nil: say'end ' called with true adds "end true".
        run("Q, J, said = TaskQueueForLua, ThreadJobForLua, '' "
            "function say(text) return function(...) said = said .. text .. (... == nil and '' or "
            "tostring(...)) end end");
    }
    // The job is reached through statics, so it has to be destroyed here; the gate test relies on
    // starting with no instance.
    ~ScriptTasks() override { ThreadJobForLua::Destroy(); }

    // Empties said, runs the chunk and plays five frames before reading said back. The chunk must
    // return nothing, and work that waits longer than those frames leaves no trace in the result.
    std::string saidAfterFrames(const std::string& chunk) {
        EXPECT_EQ(run("said = '' " + chunk), "");
        for (int i = 0; i < 5; ++i) engine.Step(0.01f);
        return run("return said");
    }
};

TEST_F(ScriptTasks, TheQueueRunsFunctionsAndSteps) {
    // Higher priorities run first, and an action without one comes after 3 and before 0. The error
    // raised at priority 2 doesn't keep the others from running.
    EXPECT_EQ(saidAfterFrames(
                  "Q.ScheduleAction(say'low ', 0) Q.ScheduleAction(say'normal ') Q.ScheduleAction(error, 2) "
                  "Q.ScheduleAction(say'now ', 3) Q.RunAction(say'too ')"),
              "now too normal low ");
    // table.remove takes from the end, so the steps return '0', then -1, then nil, which ends the
    // coroutine: three dots and then the callback with true. The parentheses turn an empty result
    // into one nil.
    EXPECT_EQ(saidAfterFrames(
                  "local waits = {-1, '0'} "
                  "Q.ScheduleCoroutine(function() say'.'() return (table.remove(waits)) end, say'end ')"),
              "...end true");
    // The wait of 1000 outlasts the five frames, so there is one step and no end.
    EXPECT_EQ(saidAfterFrames("Q.ScheduleCoroutine(function() say'.'() return 1000 end, say'end ')"), ".");
    // A step that raises an error and one that returns a table both end their coroutine, and the
    // callback gets false.
    EXPECT_EQ(
        saidAfterFrames(
            "Q.ScheduleCoroutine(error, say'a ') Q.ScheduleCoroutine(function() return {} end, say' b ')"),
        "a false b false");
    EXPECT_TRUE(logged("ScheduleCoroutine coroutine function return value has wrong type"));
    check({
        {"Q.ScheduleAction(print, 4)", "invalid priority '4' (expect 0 <= priority < 4)", error},
        {"Q.ScheduleCoroutine(print)", "function expected", error},
    });
}

TEST_F(ScriptTasks, AScriptCannotUpsetTheGateOfTheJob) {
    check(
        {{"return J.get_Instance()", "nil"}, {"J.get_JobTimeLimitReached()", "there is no Lua job", error}});
    // The job asks to be started again from inside itself, yet the text expected below has it run
    // once.
    run("function DoThreadJob() say'job '() J.get_Instance():StartJob() end J.Init(false)");
    // None of the setters takes hold: Processing stays false and the thread id isn't -5. StartJob
    // doesn't run the job within the chunk either, as said is still empty at the assert; it runs
    // in the frames that follow.
    ASSERT_TRUE(LuaInterface::wLua::L->DoString("local job = J.get_Instance() J.set_Processing(true) "
                                                "job:set_ThreadId(-5) J.SetHasPendingJob() job:StartJob() "
                                                "assert(not J.get_Processing() and job:get_ThreadId() ~= -5 "
                                                "and not job:WaitForJobFinish() and said == '')"));
    EXPECT_EQ(saidAfterFrames(""), "job ");
    EXPECT_EQ(saidAfterFrames("J.Destroy() J.Init(true) J.SetHasPendingJob()"), "job ");
}

TEST_F(ScriptTasks, ANilPrefixSilencesNothing) {
    // A nil kept as an empty prefix would match all texts, since any string starts with it, and
    // would silence the whole log.
    EXPECT_EQ(run("KZOmbraHelper.AddIgoredLogStart(nil) KZOmbraHelper.AddIgoredLog(nil) "
                  "KZOmbraHelper.AddIgoredLogStart('Noise')"),
              "");
    const auto isKept = [](const char* text) {
        return KZOmbraHelper::PreprocessLog({OmbraEngine::LogType::Error, text});
    };
    EXPECT_TRUE(isKept("News") && isKept(""));
    EXPECT_FALSE(isKept("Noise again"));
}

TEST_F(ScriptTasks, TheCounterHasDetailsOnlyAfterACount) {
    give("counter", OmbraEngine::SceneNode::Create("counter")->AddComponent<ObjectsCounter>());
    // The details exist between UpdateCount and CleanUp; outside that span, reading them is an
    // error. set_details keeps the identity of its entries, so the one read back equals all[2].
    check({
        {"counter:get_details()", "nothing has been counted", error},
        {"counter:UpdateCount() all = counter:get_details() return #all == counter:get_sceneNodesInScene()",
         "true"},
        {"local most = all[1] return most:_Get_('sceneNode') ~= nil, "
         "most:_Get_('componentCount'):ToString(), "
         "most:_Get_('isInScene'):ToString()",
         "true, 2, True"},
        {"counter:set_details{all[2]} return #counter:get_details(), counter:get_details()[1] == all[2]",
         "1, true"},
        {"counter:set_details{counter}", "bad argument", error},
        {"counter:CleanUp() counter:get_details()", "nothing has been counted", error},
    });
}

} // namespace
