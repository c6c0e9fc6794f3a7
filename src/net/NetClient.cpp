/*
 * Ties a client to the one session that counts: ConnectTo drops the old session and passes a new
 * one to the network, and the session calls back here. m_lock guards m_session and m_isOpen.
 * Callbacks from a session other than m_session are ignored, so one that was left calls no hook.
 */
#include "net/NetClient.h"

#include "engine/Log.h"

namespace KORV {

using OmbraEngine::guarded;

NetClient::~NetClient() { leave(); }

std::shared_ptr<Session> NetClient::GetSession() const {
    const std::lock_guard lock(m_lock);
    return m_isOpen ? m_session : nullptr;
}

bool NetClient::SendProtocol(const Protocol& protocol) {
    const std::shared_ptr<Session> session = GetSession();
    return session && session->Send(protocol);
}

void NetClient::ConnectTo(const std::string& host, std::int32_t port) {
    leave();
    const auto session = std::make_shared<Session>(weak_from_this(), m_network.wakeup());
    {
        // The session must be stored before open: a callback that came earlier would find no match
        // and be dropped.
        const std::lock_guard lock(m_lock);
        m_session = session;
    }
    m_network.open(session, host, port);
}

bool NetClient::leave() {
    const std::lock_guard lock(m_lock);
    if (m_session) m_session->Close();
    m_session = nullptr;
    return std::exchange(m_isOpen, false);
}

void NetClient::sessionOpened(Session& session) {
    const std::lock_guard lock(m_lock);
    if (&session != m_session.get()) return;
    m_isOpen = true;
    guarded("a connection was opened", [&] { OnAddSession(); });
}

void NetClient::sessionClosed(Session& session) {
    const std::lock_guard lock(m_lock);
    if (&session != m_session.get()) return;
    // Cleared before the hook, so that a connection which OnDelSession starts isn't overwritten.
    m_session = nullptr;
    m_isOpen = false;
    guarded("a connection was closed", [&] { OnDelSession(); });
}

void NetClient::protocolReceived(Session& session, const Ref<CommonData>& protocol) {
    const std::lock_guard lock(m_lock);
    if (&session == m_session.get()) OnRecvProtocol(protocol);
}

} // namespace KORV
