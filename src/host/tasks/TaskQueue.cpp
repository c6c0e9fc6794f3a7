/*
 * Runs queued actions and stepwise routines on the main thread within a budget that is worked out
 * anew each frame. Other threads add to two locked lists; Update moves these into lists of the
 * main thread, runs the actions first and then gives the routines what time is left. Bracket adds
 * up the time that tasks take, and hasTime compares it with the budget. Clear sets m_fresh, which
 * also ends a run in progress.
 */
#include "host/tasks/TaskQueue.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/ScriptBehaviour.h"
#include "host/StopGameCleaner.h"
#include "host/tasks/MainThreadTask.h"
#include "util/Numbers.h"

#include <fmt/format.h>

#include <cmath>

constinit TypeInfo TaskQueueForLua::Type{describeStatic("TaskQueueForLua")};

namespace {

// Lets the engine drive the shared queue.
struct TaskQueueBehaviour final : OmbraEngine::ScriptBehaviour {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static constexpr FrameOrder frameOrder = FrameOrder::First;

    void LateUpdate() override {
        const OmbraEngine::Time& time = OmbraEngine::Engine::current().time;
        TaskQueue::Instance().Update(time.realtimeSinceStartup() - time.realtimeOfFrame);
    }
};
constinit TypeInfo TaskQueueBehaviour::Type{
    describe<TaskQueueBehaviour, OmbraEngine::ScriptBehaviour>("TaskQueueBehaviour")};

} // namespace

void TaskQueue::CheckPriority(TaskQueuePriority priority) {
    if (priority < TaskQueuePriority::Begin || priority >= TaskQueuePriority::End)
        throw ArgumentException(fmt::format(
            "invalid priority '{}' (expect {} <= priority < {})", static_cast<int>(priority),
            static_cast<int>(TaskQueuePriority::Begin), static_cast<int>(TaskQueuePriority::End)));
}

// Around a running task. Of nested ones only the outermost counts.
class TaskQueue::Bracket {
public:
    explicit Bracket(TaskQueue& queue) : m_queue(queue) {
        // If a task of 5 ms calls RunAction for 2 ms of that time, 5 ms are counted, not 7.
        if (m_queue.m_taskDepth++ == 0) m_queue.m_topTaskBeginTime = m_queue.now();
    }
    // This also happens when the action throws, so the depth finds its way back to 0.
    ~Bracket() {
        if (--m_queue.m_taskDepth == 0) m_queue.m_taskUsedTime += m_queue.now() - m_queue.m_topTaskBeginTime;
    }

private:
    TaskQueue& m_queue;
};

TaskQueue::TaskQueue(const Clock& clock) : m_clock(clock), m_timeBeforeRun(4, clock) {}

TaskQueue& TaskQueue::Instance() {
    static TaskQueue queue;
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register([] { queue.Clear(); });
    // Making the driver creates a scene node, which is left to the main thread. Others can fill
    // the queue before there is a driver.
    if (MainThreadTask::IsMainThread()) queue.CheckInit();
    return queue;
}

void TaskQueue::CheckInit() {
    if (m_driver) return;
    auto* node = OmbraEngine::SceneNode::Create("TaskQueue");
    OmbraEngine::EngineObject::DontDestroyOnLoad(node);
    m_driver = node->AddComponent<TaskQueueBehaviour>();
}

double TaskQueue::now() const {
    return std::chrono::duration<double>(m_clock.monotonicNow().time_since_epoch()).count();
}

// Empties a list under the lock and hands over its contents, so that tasks are moved, run and
// freed without it.
template <class List> List TaskQueue::take(List& list) {
    const std::lock_guard guard(m_lock);
    return std::exchange(list, {});
}

void TaskQueue::ScheduleActionInSubThread(Action action, TaskQueuePriority priority) {
    CheckPriority(priority);
    const std::lock_guard guard(m_lock);
    m_newActions.push_back({std::move(action), priority});
}

void TaskQueue::ScheduleCoroutine(TaskRoutine routine) {
    const std::lock_guard guard(m_lock);
    m_newCoroutines.push_back(std::move(routine));
}

void TaskQueue::ScheduleAction(Action action, TaskQueuePriority priority) {
    CheckPriority(priority);
    // With the queue disabled there is no bracket, so the time of the action is not counted.
    if (TaskQueueForLua::DisableQueue)
        action();
    else if (priority == TaskQueuePriority::RealTime)
        RunAction(action);
    else
        m_actions[static_cast<std::size_t>(priority)].push_back(std::move(action));
}

void TaskQueue::RunAction(const Action& action) {
    const Bracket bracket(*this);
    action();
}

void TaskQueue::AddPressure(float seconds) {
    // The time of a running task is measured as a whole, so pressure added within it would count
    // twice.
    if (m_taskDepth == 0) m_taskUsedTime += seconds;
}

void TaskQueue::Update(double elapsed) {
    // Rounded up, so that steady frames leave some time even without a limit.
    m_timeBeforeRun.AddEvents(toInteger<std::int32_t>(std::ceil(elapsed * 10000)));
    // With a limit of 0.005 s, 0.012 s elapsed and an average of 100 units, which is 0.010 s, the
    // budget is 0.003 s. The average already includes this frame.
    m_budget = m_taskTimeLimit - static_cast<float>(elapsed - m_timeBeforeRun.GetAverage() / 10000);
    if (std::exchange(m_fresh, false)) return;
    runActions();
    if (!m_fresh) runCoroutines(); // an action may have stopped the game
    // Reset after the run and not before it, so that RealTime actions and pressure between two
    // runs use up time of the next one.
    m_taskUsedTime = 0;
}

void TaskQueue::runActions() {
    // A RealTime action from another thread lands in the last list and so is among the first to
    // run.
    for (NewAction& added : take(m_newActions))
        m_actions[static_cast<std::size_t>(added.priority)].push_back(std::move(added.action));
    for (std::size_t priority = m_actions.size(); priority-- > 0;) {
        std::deque<Action>& queue = m_actions[priority];
        while (!queue.empty()) {
            if (!hasTime()) return;
            // Taken out before it runs, because the action may add to this very list or clear the
            // queue.
            const Action action = std::move(queue.front());
            queue.pop_front();
            const Bracket bracket(*this);
            OmbraEngine::guarded("in a queued action", action);
        }
    }
}

void TaskQueue::runCoroutines() {
    for (TaskRoutine& added : take(m_newCoroutines)) m_coroutines.push_back({std::move(added)});
    std::vector<Stepping> coroutines = std::exchange(m_coroutines, {}); // out of the reach of Clear
    const double passStart = now();
    for (Stepping& current : coroutines) {
        if (current.due > passStart) continue;
        for (bool again = true; again && hasTime();) {
            const Bracket bracket(*this);
            std::optional<float> wait;
            OmbraEngine::guarded("in a queued routine", [&] { wait = current.routine.step(); });
            // The routines were moved to the local list, so returning without putting them back
            // drops them.
            if (m_fresh) return; // it stopped the game, and with it all of them
            current.ended = !wait;
            // No value means that the routine ended or failed. A negative one asks for another
            // step at once, while time remains. From 0 on it is a wait in seconds: 0.5 in a pass
            // that began at 10.0 makes it due at 10.5, and 0 leaves it to the next pass.
            again = wait && !(*wait >= 0);
            if (!again) current.due = passStart + wait.value_or(0);
        }
    }
    std::erase_if(coroutines, [](const Stepping& stepping) { return stepping.ended; });
    m_coroutines = std::move(coroutines);
}

void TaskQueue::Clear() {
    // The old contents live until the return. By then the queue is reset and the lock is free, so
    // a task may schedule new work while it is being freed.
    const auto newActions = take(m_newActions);
    const auto newCoroutines = take(m_newCoroutines);
    const auto actions = std::exchange(m_actions, {});
    const auto coroutines = std::exchange(m_coroutines, {});
    m_taskTimeLimit = 0;
    m_taskUsedTime = 0;
    m_fresh = true;
}
