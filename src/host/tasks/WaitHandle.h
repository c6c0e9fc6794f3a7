#pragma once

#include "util/object/TypeInfo.h"

#include <vector>

// Tells one thread that another is done. The worker sets it; a wait that succeeds takes the signal away.
// Times are in milliseconds, and -1 is for ever.
class WaitHandle final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void Set();   // does nothing once the handle is closed
    void Close(); // waits fail from now on, and those that are going on

    using Handles = std::vector<WaitHandle*>; // at most 64
    static constexpr int WaitTimeout = 258;
    static int WaitAny(const Handles& handles, int milliseconds = -1); // the index of the first one set
    static bool WaitAll(const Handles& handles, int milliseconds = -1);
    bool WaitOne(int milliseconds = -1) { return WaitAll({this}, milliseconds); }
    static bool SignalAndWait(WaitHandle* toSignal, WaitHandle* toWaitOn, int milliseconds = -1);

    // What the signal itself is kept in. Handles may share it, and one may be left without.
    class Native final : public Object {
    public:
        static TypeInfo Type;
        TypeInfo& type() const override { return Type; }

    private:
        friend WaitHandle;
        bool m_set = false, m_closed = false;
    };
    Ref<Native> SafeWaitHandle() const;
    void setSafeWaitHandle(Ref<Native> native);

private:
    using Natives = std::vector<Ref<Native>>;
    static int wait(const Handles& handles, int milliseconds, int (*attempt)(const Natives&));
    static int takeAny(const Natives& natives); // what they found, or -1
    static int takeAll(const Natives& natives);

    Ref<Native> m_native = make<Native>();
};
