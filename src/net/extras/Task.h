#pragma once

#include "net/NetClient.h"
#include "net/extras/Timers.h"

namespace KORV {

// Hands a received protocol to its client later, on whatever thread runs it.
struct Task {
    std::shared_ptr<NetClient> manager;
    std::shared_ptr<Session> session;
    Ref<CommonData> protocol;
    std::int64_t time_start = WatchDog::GetTime();

    void run() const; // a protocol that can't be one is logged, and ends the connection
    static void Dispatch(NetClient& manager, Session& session, const Ref<CommonData>& protocol) {
        manager.protocolReceived(session, protocol);
    }
};

} // namespace KORV
