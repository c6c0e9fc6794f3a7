/*
 * Checks waits on one or several WaitHandles: a wait that succeeds uses the signal up, closing a
 * handle ends the waits on it, and unusable arguments are refused with an exception.
 */
#include "host/tasks/WaitHandle.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

TEST(WaitHandleThreads, AWaitTakesTheSignalThatAWorkerSets) {
    const Ref<WaitHandle> a = make<WaitHandle>(), b = make<WaitHandle>();
    EXPECT_FALSE(a->WaitOne(0));
    EXPECT_EQ(WaitHandle::WaitAny({a.get(), b.get()}, 1), WaitHandle::WaitTimeout);
    std::jthread worker([b] { b->Set(); });
    EXPECT_EQ(WaitHandle::WaitAny({a.get(), b.get()}), 1);
    EXPECT_FALSE(b->WaitOne(0));

    b->Set();
    EXPECT_FALSE(WaitHandle::WaitAll({a.get(), b.get()}, 0)); // takes nothing as long as one is missing
    std::jthread other([a] { a->Set(); });
    EXPECT_TRUE(WaitHandle::WaitAll({a.get(), b.get()}));
    EXPECT_FALSE(b->WaitOne(0));
    // Works with a single handle and no time to wait because the signal is set before the wait
    // begins.
    EXPECT_TRUE(WaitHandle::SignalAndWait(a.get(), a.get(), 0));
}

TEST(WaitHandleThreads, ClosingEndsAWaitAndALaterSignalDoesNothing) {
    const Ref<WaitHandle> handle = make<WaitHandle>();
    std::jthread closer([handle] {
        handle->Close();
        handle->Set();
    });
    // The second handle is not signalled by anyone, so closing the first is what ends this. The
    // close may come before the wait or in the middle of it, and both must throw.
    EXPECT_THROW(WaitHandle::WaitAll({handle.get(), make<WaitHandle>().get()}), InvalidOperationException);
    closer.join();
    EXPECT_THROW(handle->WaitOne(0), InvalidOperationException);
}

TEST(WaitHandleThreads, RefusesWhatCannotBeWaitedFor) {
    const Ref<WaitHandle> handle = make<WaitHandle>();
    EXPECT_THROW(WaitHandle::WaitAll({handle.get(), nullptr}), ArgumentException);
    EXPECT_THROW(WaitHandle::WaitAll(WaitHandle::Handles(65, handle.get())), ArgumentException);
    EXPECT_THROW(WaitHandle::WaitAny({}), ArgumentException);
    EXPECT_THROW(handle->WaitOne(-2), ArgumentOutOfRangeException);
    handle->setSafeWaitHandle(nullptr);
    EXPECT_THROW(handle->WaitOne(0), ArgumentException);
    // With no handle behind it, setting must do nothing rather than throw.
    handle->Set();
}

} // namespace
