#pragma once

#include "net/Session.h"

namespace KORV {

// The client of one server. It has one connection at a time, and hears of no other: a connection that it gave
// up is closed whenever it opens.
//
// Locks are taken in this order: that of the client, that of who listens to the client, that of the session.
class NetClient : public std::enable_shared_from_this<NetClient> {
public:
    explicit NetClient(Network& network = Network::shared()) : m_network(network) {}
    virtual ~NetClient();

    std::shared_ptr<Session> GetSession() const; // null until it has opened
    bool SendProtocol(const Protocol& protocol);

    // From the session, on the network thread.
    void sessionOpened(Session& session);
    void sessionClosed(Session& session);
    void protocolReceived(Session& session, const Ref<CommonData>& protocol);

protected:
    void ConnectTo(const std::string& host, std::int32_t port);
    bool leave(); // gives the connection up; true when it was open

    // Called with the lock held. They may send.
    virtual void OnAddSession() {}
    virtual void OnDelSession() {}
    virtual void OnRecvProtocol(const Ref<CommonData>& protocol) = 0;

    mutable std::recursive_mutex m_lock;
    std::shared_ptr<Session> m_session; // the connection that counts, whether it has opened or not
    bool m_isOpen = false;

private:
    Network& m_network;
};

} // namespace KORV
