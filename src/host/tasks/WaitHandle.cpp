/*
 * Every handle keeps its signal in a Native, and one mutex and one condition variable serve all of
 * them. Set and Close change a flag under the lock and then wake every waiter, and each waiter
 * looks at its own signals again. WaitAny, WaitAll and through it WaitOne go through wait(), which
 * differs for them only in the attempt it is given: takeAny or takeAll. An attempt tests and
 * clears under the same lock, so one signal ends one wait.
 */
#include "host/tasks/WaitHandle.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <mutex>

constinit TypeInfo WaitHandle::Type{describe<WaitHandle, Object>("System.Threading.WaitHandle")};
constinit TypeInfo WaitHandle::Native::Type{describe<Native, Object>("System.Threading.SafeWaitHandle")};

namespace {

// Of all handles, so that waiting for several of them is one look at all.
std::mutex lock;
std::condition_variable changed;

} // namespace

void WaitHandle::Set() {
    {
        const std::lock_guard guard(lock);
        if (m_native.get()) m_native->m_set = true;
    }
    // Everybody has to wake, as the condition variable is shared: a single wake-up could go to a
    // thread that waits for another handle.
    changed.notify_all();
}

void WaitHandle::Close() {
    {
        const std::lock_guard guard(lock);
        if (m_native.get()) m_native->m_closed = true;
    }
    changed.notify_all();
}

Ref<WaitHandle::Native> WaitHandle::SafeWaitHandle() const {
    const std::lock_guard guard(lock);
    return m_native;
}

void WaitHandle::setSafeWaitHandle(Ref<Native> native) {
    const std::lock_guard guard(lock);
    // The swap leaves the old Native in the parameter, which outlives the guard, so it is released
    // after the lock. Waits already going on keep the Native they began with.
    std::swap(m_native, native);
}

int WaitHandle::takeAny(const Natives& natives) {
    // The lowest index wins when several are set, and only that one is cleared. With the second
    // and third set, the result is 1 and the third stays set.
    const auto found = std::ranges::find_if(natives, [](const Ref<Native>& native) { return native->m_set; });
    if (found == natives.end()) return -1;
    (*found)->m_set = false;
    return static_cast<int>(found - natives.begin());
}

int WaitHandle::takeAll(const Natives& natives) {
    // Nothing is cleared until all are set, so a wait that times out uses up no signal. An empty
    // list counts as all set, and WaitAll then returns true at once.
    if (!std::ranges::all_of(natives, [](const Ref<Native>& native) { return native->m_set; })) return -1;
    for (const Ref<Native>& native : natives) native->m_set = false;
    return 0;
}

int WaitHandle::wait(const Handles& handles, int milliseconds, int (*attempt)(const Natives&)) {
    if (milliseconds < -1) throw ArgumentOutOfRangeException("millisecondsTimeout");
    if (handles.size() > 64) throw ArgumentException("Too many handles");
    if (std::ranges::count(handles, nullptr)) throw ArgumentException("null handle");

    std::unique_lock guard(lock);
    Natives natives;
    // The Refs keep the signals alive during the wait, even if a handle is given another one
    // meanwhile.
    for (const WaitHandle* handle : handles) natives.push_back(handle->m_native);
    if (std::ranges::count(natives, nullptr)) throw ArgumentException("null element found");

    int found = -1;
    const auto isDone = [&] {
        // Closed is looked at before set, so a closed handle ends the wait with an exception even
        // when its signal is there.
        for (const Ref<Native>& native : natives)
            if (native->m_closed) throw InvalidOperationException("the wait handle is closed");
        return (found = attempt(natives)) >= 0;
    };
    if (milliseconds < 0)
        changed.wait(guard, isDone);
    else
        changed.wait_for(guard, std::chrono::milliseconds(milliseconds), isDone);
    return found;
}

int WaitHandle::WaitAny(const Handles& handles, int milliseconds) {
    if (handles.empty()) throw ArgumentException("there is no handle to wait for");
    const int found = wait(handles, milliseconds, takeAny);
    return found < 0 ? WaitTimeout : found;
}

bool WaitHandle::WaitAll(const Handles& handles, int milliseconds) {
    return wait(handles, milliseconds, takeAll) >= 0;
}

bool WaitHandle::SignalAndWait(WaitHandle* toSignal, WaitHandle* toWaitOn, int milliseconds) {
    if (!toSignal) throw ArgumentNullException("toSignal");
    if (!toWaitOn) throw ArgumentNullException("toWaitOn");
    // Both pointers are checked before this, so a call that is refused signals nothing.
    toSignal->Set();
    return toWaitOn->WaitOne(milliseconds);
}
