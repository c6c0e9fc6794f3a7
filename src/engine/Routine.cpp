#include "engine/Routine.h"

#include "engine/AsyncOperation.h"
#include "engine/Log.h"

#include <algorithm>

namespace OmbraEngine {

struct RoutineRunner::Task {
    RoutineId id;
    const Object* owner;
    Routine routine;                    // owns its frame, and with it those of the routines it waits for
    std::vector<Routine::Handle> stack; // from the routine itself to the innermost one that it waits for
    Wait wait;
    std::uint64_t waitsSince = 0; // the frame
    double due = 0;
    bool suspended = false;
    bool running = false;
    bool stopped = false;
};

namespace {
// The runner whose routine is running: what an awaiting routine talks to.
thread_local RoutineRunner* activeRunner = nullptr;
} // namespace

void Routine::await_suspend(Handle) const { activeRunner->m_current->stack.push_back(m_handle); }

void Routine::await_resume() const {
    if (m_handle && m_handle.promise().failure) std::rethrow_exception(m_handle.promise().failure);
}

bool Wait::isDone() const { return kind == Until ? (*done)() : kind == Operation && operation->isDone(); }

void Wait::await_suspend(Routine::Handle) const {
    RoutineRunner::Task& task = *activeRunner->m_current;
    task.wait = *this;
    task.waitsSince = activeRunner->m_frame;
    task.due = activeRunner->m_gameTime + seconds;
    task.suspended = true;
}

// While there is one, no task is taken off the list.
struct RoutineRunner::Walk {
    RoutineRunner& runner;
    explicit Walk(RoutineRunner& r) : runner(r) { ++runner.m_depth; }
    ~Walk() {
        if (--runner.m_depth == 0)
            std::erase_if(runner.m_tasks, [](const auto& task) { return task->stopped && !task->running; });
    }
};

// While a task runs, or is asked whether it is due. One that is stopped meanwhile is freed afterwards.
struct RoutineRunner::Run : Walk {
    Task& task;
    RoutineRunner* outerRunner = std::exchange(activeRunner, &runner);
    Task* outer = std::exchange(runner.m_current, &task);
    Run(RoutineRunner& r, Task& t) : Walk(r), task(t) { task.running = true; }
    ~Run() {
        activeRunner = outerRunner;
        runner.m_current = outer;
        task.running = false;
        if (!task.suspended) task.stopped = true;
        if (task.stopped) Routine(std::move(task.routine));
    }
};

RoutineRunner::RoutineRunner() = default;
RoutineRunner::~RoutineRunner() { StopAll(); }

RoutineId RoutineRunner::Start(const Object* owner, Routine routine) {
    auto task = std::make_unique<Task>();
    task->id = ++m_last;
    task->owner = owner;
    task->routine = std::move(routine);
    if (task->routine.m_handle) task->stack.push_back(task->routine.m_handle);
    Task& started = *task;
    const RoutineId id = started.id;
    m_tasks.push_back(std::move(task));
    const Run run(*this, started);
    resume(started);
    return id;
}

// Resumes the innermost routine. When it ends, the one that waits for it goes on, until one waits for a
// frame.
void RoutineRunner::resume(Task& task) {
    task.suspended = false;
    while (!task.stack.empty() && !task.suspended && !task.stopped) {
        const Routine::Handle innermost = task.stack.back();
        innermost.resume();
        if (!innermost.done()) continue;
        task.stack.pop_back();
        if (task.stack.empty() && innermost.promise().failure)
            guarded("in a routine", [&] { std::rethrow_exception(innermost.promise().failure); });
    }
}

template <class Which> void RoutineRunner::stopWhere(Which which) {
    const Walk walk(*this);
    for (std::size_t i = 0; i < m_tasks.size(); ++i) {
        Task& task = *m_tasks[i];
        if (task.stopped || !which(task)) continue;
        task.stopped = true;
        if (!task.running) Routine(std::move(task.routine));
    }
}

void RoutineRunner::Stop(RoutineId id) {
    stopWhere([id](const Task& task) { return task.id == id; });
}

void RoutineRunner::StopAll(const Object* owner) {
    stopWhere([owner](const Task& task) { return task.owner == owner; });
}

void RoutineRunner::StopAll() {
    stopWhere([](const Task&) { return true; });
}

bool RoutineRunner::running(RoutineId id) const {
    return std::any_of(m_tasks.begin(), m_tasks.end(),
                       [id](const auto& task) { return task->id == id && !task->stopped; });
}

void RoutineRunner::beginFrame(std::uint64_t frame, double gameTime) {
    m_frame = frame;
    m_gameTime = gameTime;
}

void RoutineRunner::runDue() {
    runWhere([this](const Task& task) {
        if (task.waitsSince == m_frame) return false;
        switch (task.wait.kind) {
        case Wait::NextFrame:
            return true;
        case Wait::Seconds:
            return task.due <= m_gameTime;
        case Wait::Until:
        case Wait::Operation:
            return task.wait.isDone();
        case Wait::EndOfFrame:
            break;
        }
        return false;
    });
}

void RoutineRunner::runEndOfFrame() {
    runWhere([](const Task& task) { return task.wait.kind == Wait::EndOfFrame; });
}

template <class Due> void RoutineRunner::runWhere(Due due) {
    const Walk walk(*this);
    for (std::size_t i = 0, n = m_tasks.size(); i < n; ++i) {
        Task& task = *m_tasks[i];
        if (task.stopped || task.running) continue;
        const Run run(*this, task);
        bool now = false;
        try {
            now = due(task);
        } catch (const std::exception& failure) { // what it waits for can't be asked any more
            Log::exception(failure, "in a routine");
            task.stopped = true;
        }
        if (now) resume(task);
    }
}

} // namespace OmbraEngine
