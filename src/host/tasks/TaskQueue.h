#pragma once

#include "host/EventMeters.h"
#include "host/tasks/TaskRoutine.h"
#include "util/object/Weak.h"

#include <array>
#include <functional>
#include <vector>

enum class TaskQueuePriority : std::int32_t {
    Begin = 0,
    Low = 0,
    Normal = 1,
    High = 2,
    RealTime = 3,
    End = 4
};

// Small pieces of work for the main thread, spread over the frames: each frame does as many as fit into its
// time budget, the highest priority first. A task that fails is logged and dropped. A stop of the game drops
// them all and sets the budget to 0, with which a frame runs hardly more than one, and a heavy one none.
class TaskQueue {
public:
    // The queue that all share. Any thread may ask for it; it runs from its first use on the main thread on.
    static TaskQueue& Instance();
    static void CheckPriority(TaskQueuePriority priority); // throws at one that can't be scheduled

    // Any thread may call these; the work is looked at in the next run.
    void ScheduleActionInSubThread(std::function<void()> action,
                                   TaskQueuePriority priority = TaskQueuePriority::Normal);
    void ScheduleCoroutine(TaskRoutine routine);

    // The rest is for the main thread. A RealTime action runs at once.
    void ScheduleAction(std::function<void()> action, TaskQueuePriority priority = TaskQueuePriority::Normal);
    void RunAction(const std::function<void()>& action); // at once; its time counts, its exceptions come out
    void AddPressure(float seconds);                     // counts as used, unless a task is running

    // The budget of a frame, in seconds. One that took longer than usual before the run gets less.
    float TaskTimeLimit() const { return m_taskTimeLimit; }
    void setTaskTimeLimit(float seconds) { m_taskTimeLimit = seconds; }

    explicit TaskQueue(const Clock& clock = Clock::system());
    void Update(double elapsed); // once in each frame, which has taken so many seconds so far
    void Clear();

private:
    using Action = std::function<void()>;
    struct NewAction {
        Action action;
        TaskQueuePriority priority;
    };
    struct Stepping {
        TaskRoutine routine;
        double due = 0;
        bool ended = false;
    };
    class Bracket;

    void CheckInit();
    double now() const;
    bool hasTime() const { return !m_fresh && static_cast<float>(m_taskUsedTime) < m_budget; }
    void runActions();
    void runCoroutines();
    template <class List> List take(List& list);

    const Clock& m_clock;
    std::mutex m_lock; // of the two lists that other threads add to
    std::vector<NewAction> m_newActions;
    std::vector<TaskRoutine> m_newCoroutines;

    std::array<std::deque<Action>, 4> m_actions; // by priority
    std::vector<Stepping> m_coroutines;
    Weak<Object> m_driver;
    AverageMeter m_timeBeforeRun; // in units of 0.1 ms
    float m_taskTimeLimit = 0;    // all times in seconds
    float m_budget = 0;           // of this frame
    double m_taskUsedTime = 0;
    double m_topTaskBeginTime = 0;
    int m_taskDepth = 0;
    bool m_fresh = true; // made or cleared since the last run: the next one does nothing
};

// The queue as scripts know it.
struct TaskQueueForLua {
    static TypeInfo Type;
    static inline bool DisableQueue = false; // while set, ScheduleAction runs everything at once
};
