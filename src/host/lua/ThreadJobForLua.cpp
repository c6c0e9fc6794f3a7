#include "host/lua/ThreadJobForLua.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"
#include "engine/ScriptBehaviour.h"
#include "host/lua/LuaState.h"

#include <condition_variable>
#include <mutex>
#include <thread>

#include <unistd.h>

using LuaInterface::LuaState;
using LuaInterface::wLua;
using OmbraEngine::Routine;

constinit TypeInfo ThreadJobForLua::Type{describe<ThreadJobForLua, Object>("ThreadJobForLua")};

namespace {

// Hands Lua over in the late update, after everybody else's, and takes it back when the frame ends.
class ThreadJobForLuaStart final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static constexpr FrameOrder frameOrder = FrameOrder::Last;

    void Start() override { StartRoutine(collect()); }
    void LateUpdate() override {
        if (ThreadJobForLua* job = ThreadJobForLua::Instance()) job->StartJob();
    }
    void OnApplicationQuit() override { ThreadJobForLua::Destroy(); }

private:
    static Routine collect() {
        for (;;) {
            co_await OmbraEngine::endOfFrame();
            if (ThreadJobForLua* job = ThreadJobForLua::Instance()) job->WaitForJobFinish();
        }
    }
};
constinit TypeInfo ThreadJobForLuaStart::Type{
    describe<ThreadJobForLuaStart, OmbraEngine::ScriptBehaviour>("ThreadJobForLuaStart")};

// Outlives the job object, since any thread may be waiting when that goes.
std::mutex lock;
std::condition_variable_any changed;
bool working = false; // under the lock: from the hand-over until the worker is through
std::atomic<bool> pending = false, timeLimitReached = false, runsInMainThread = false;
std::atomic<std::int32_t> threadId = 0;
thread_local bool isWorker = false;

Ref<ThreadJobForLua> instance;
Weak<OmbraEngine::SceneNode> holder;
std::jthread worker;

void doJob() {
    OmbraEngine::guarded("in the Lua job", [] {
        if (!wLua::L) return;
        wLua::L->pushRequired("DoThreadJob");
        wLua::L->Call(0);
    });
}

void work(std::stop_token stop) {
    isWorker = true;
    threadId = gettid();
    std::unique_lock guard(lock);
    while (changed.wait(guard, stop, [] { return working; })) {
        guard.unlock();
        doJob();
        guard.lock();
        working = false;
        changed.notify_all();
    }
}

} // namespace

ThreadJobForLua* ThreadJobForLua::Instance() { return instance.get(); }

void ThreadJobForLua::Init(bool runInMainThread) {
    if (instance) return;
    instance = make<ThreadJobForLua>();
    pending = false;
    threadId = 0;
    runsInMainThread = runInMainThread;
    if (!runInMainThread) worker = std::jthread(work);

    holder = OmbraEngine::SceneNode::Create("ThreadJobForLua");
    OmbraEngine::EngineObject::DontDestroyOnLoad(holder.get());
    holder->AddComponent<ThreadJobForLuaStart>();
}

void ThreadJobForLua::Destroy() {
    if (!instance) return;
    instance->WaitForJobFinish();
    worker = {}; // stops and joins
    instance = nullptr;
    OmbraEngine::EngineObject::DestroyImmediate(holder.get());
}

void ThreadJobForLua::SetHasPendingJob() { pending = instance.get() != nullptr; }

void ThreadJobForLua::ClearRequest() {
    waitForLua();
    pending = false;
}

bool ThreadJobForLua::JobTimeLimitReached() {
    return instance ? timeLimitReached.load() : throw NullReferenceException("there is no Lua job");
}

std::int32_t ThreadJobForLua::ThreadId() const { return threadId; }

void ThreadJobForLua::StartJob() {
    if (!pending) return;
    if (runsInMainThread) {
        if (timeLimitReached.exchange(true)) return; // the job itself asks
        doJob();
        timeLimitReached = pending = false;
    } else if (!s_processing && !LuaState::isCalling()) {
        const std::lock_guard guard(lock);
        working = s_processing = true;
        changed.notify_all();
    }
}

bool ThreadJobForLua::WaitForJobFinish() { return runsInMainThread || collect(); }

bool ThreadJobForLua::collect() {
    if (isWorker) throw InvalidOperationException("the Lua job can not wait for itself");
    std::unique_lock guard(lock);
    if (!s_processing) return false;
    timeLimitReached = true;
    changed.wait(guard, [] { return !working; });
    if (s_processing) pending = timeLimitReached = s_processing = false; // unless another waiter did so
    return true;
}

void ThreadJobForLua::waitUnlessJob() {
    if (!isWorker) collect();
}
