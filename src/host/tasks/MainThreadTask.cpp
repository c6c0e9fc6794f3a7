/*
 * Routines from any thread go into one locked queue, and the component's Update takes them out and
 * starts them. A caller that waits sleeps on the shared condition variable until its routine is
 * gone, its cancel flag is set or the component is disabled. Init has to come first, on the main
 * thread, because it records that thread and makes the component.
 */
#include "host/tasks/MainThreadTask.h"

#include "engine/SceneNode.h"
#include "host/StopGameCleaner.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

using OmbraEngine::Routine;

constinit TypeInfo MainThreadTask::Type{
    describe<MainThreadTask, OmbraEngine::ScriptBehaviour>("MainThreadTask")};

namespace {

struct Shared {
    std::mutex lock; // never held while a task runs or is freed
    std::condition_variable changed;
    std::deque<Routine> posted;
    bool stopped = false;
    std::atomic<std::thread::id> mainThread;

    Shared() { StopGameCleaner::Register(&MainThreadTask::ClearStaticState); }
};

Shared& shared() {
    static Shared instance;
    return instance;
}

Routine callOnce(std::function<void()> action) {
    action();
    co_return;
}

// `end` lives as long as this routine, however that ends.
Routine runWith([[maybe_unused]] std::shared_ptr<void> end, Routine routine) { co_await routine; }

void setStopped(bool stopped) {
    {
        const std::lock_guard guard(shared().lock);
        shared().stopped = stopped;
    }
    shared().changed.notify_all();
}

} // namespace

void MainThreadTask::Flag::Set() {
    {
        // A waiter tests the flag while it holds this lock. Without the lock here, the flag could
        // change between that test and the sleep, and the wake-up would be lost.
        const std::lock_guard guard(shared().lock);
        m_set = true;
    }
    shared().changed.notify_all();
}

void MainThreadTask::Init() {
    shared().mainThread = std::this_thread::get_id();
    auto* node = OmbraEngine::SceneNode::Create("MainThreadTask");
    DontDestroyOnLoad(node);
    node->AddComponent<MainThreadTask>();
}

bool MainThreadTask::IsMainThread() { return std::this_thread::get_id() == shared().mainThread.load(); }

void MainThreadTask::RunAsync(std::function<void()> action) { RunAsync(callOnce(std::move(action))); }

void MainThreadTask::RunAsync(Routine routine) {
    const std::lock_guard guard(shared().lock);
    shared().posted.push_back(std::move(routine));
}

void MainThreadTask::RunUntilFinish(std::function<void()> action, const Flag* cancelFlag) {
    if (IsMainThread())
        action();
    else
        RunUntilFinish(callOnce(std::move(action)), cancelFlag);
}

void MainThreadTask::RunUntilFinish(Routine routine, const Flag* cancelFlag) {
    if (IsMainThread())
        throw InvalidOperationException("can not call this method in main thread, will cause deadlock");
    // Shared, because a cancelled caller may return while the routine still has to set the flag.
    const auto finished = std::make_shared<Flag>();
    // The pointer is null and serves only for its deleter, which sets the flag when the routine is
    // freed, whether it ended, failed or was dropped.
    RunAsync(runWith({nullptr, [finished](void*) { finished->Set(); }}, std::move(routine)));
    std::unique_lock guard(shared().lock);
    shared().changed.wait(
        guard, [&] { return finished->IsSet() || shared().stopped || (cancelFlag && cancelFlag->IsSet()); });
}

void MainThreadTask::ClearStaticState() {
    // Declared before the guard, so it is freed after the unlock. Freeing a routine can call
    // Flag::Set, which takes the same lock and would deadlock.
    std::deque<Routine> dropped;
    const std::lock_guard guard(shared().lock);
    dropped.swap(shared().posted);
}

void MainThreadTask::OnEnable() { setStopped(false); }
void MainThreadTask::OnDisable() { setStopped(true); }

void MainThreadTask::Update() {
    for (;;) {
        Routine next;
        {
            // The lock covers only the removal, so a task can post others while it runs. Those are
            // started in the same frame, as the loop goes on until the queue is empty.
            const std::lock_guard guard(shared().lock);
            if (shared().posted.empty()) return;
            next = std::move(shared().posted.front());
            shared().posted.pop_front();
        }
        StartRoutine(std::move(next));
    }
}
