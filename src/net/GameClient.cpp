/*
 * Carries commands to the game server, times its keep-alives, and unwraps nested protocols before
 * the listener sees them. Callers send through SendCommand and SendKeepAlive, while the overridden
 * handlers take in what happens on the session. The id maps stand apart from this and take no
 * lock.
 */
#include "net/GameClient.h"

#include "host/KZTimeManager.h"
#include "net/ProtocolRecords.h"
#include "util/Numbers.h"

namespace KORV {

void GameClient::Detach() {
    const std::lock_guard lock(m_lock);
    m_listener = nullptr;
}

bool GameClient::SendCommand(const Command& command) {
    GameDataSend carrier;
    EncodeCommand(command, carrier.data);
    return SendProtocol(carrier);
}

bool GameClient::SendKeepAlive() {
    {
        const std::lock_guard lock(m_lock);
        // A send later than the last answer is still open. Both times start at 0, so the first
        // keep-alive of a connection passes.
        if (m_lastsend > m_lastrecv) return false;
        m_lastsend = KZTimeManager::GetMillisecondsFromStart();
    }
    SendProtocol(KeepAlive());
    return true;
}

std::uint32_t GameClient::Ping() const {
    const std::lock_guard lock(m_lock);
    return m_ping;
}

void GameClient::AddIDMap(std::int32_t newId, std::int64_t oldId) {
    Old2NewIDMap[oldId] = newId;
    New2OldIDMap[newId] = oldId;
}

std::int64_t GameClient::GetOldID(std::int32_t newId) const {
    // 0 stands for an unknown id, so an id that is really 0 can't be told from a missing one.
    return New2OldIDMap.contains(newId) ? New2OldIDMap.at(newId) : 0;
}

std::int32_t GameClient::GetNewID(std::int64_t oldId) const {
    return Old2NewIDMap.contains(oldId) ? Old2NewIDMap.at(oldId) : 0;
}

void GameClient::ClearIDMap() {
    Old2NewIDMap.clear();
    New2OldIDMap.clear();
}

void GameClient::OnAddSession() {
    // Forgets the times of an earlier connection, whose unanswered keep-alive would otherwise
    // block the first one on this.
    m_lastsend = m_lastrecv = 0;
    if (m_listener) m_listener->onConnected();
}

void GameClient::OnDelSession() {
    if (m_listener) m_listener->onDisconnected();
}

void GameClient::OnRecvProtocol(const Ref<CommonData>& protocol) {
    if (protocol->getProtocolType() == PROTOCOL_KEEPALIVE) {
        m_lastrecv = KZTimeManager::GetMillisecondsFromStart();
        // Sent at 5000 and answered at 5080 gives a ping of 80.
        m_ping = toInteger<std::uint32_t>(m_lastrecv - m_lastsend);
        return;
    }
    Ref<CommonData> received = protocol;
    // One layer is unwrapped: a carrier inside of the carrier reaches the listener as it is.
    if (protocol->getProtocolType() == PROTOCOL_MARSHALDATA) {
        MarshalData carrier;
        carrier.unmarshal(*protocol->GetData());
        OctetsStream frame(carrier.data.bytes());
        received = Protocol::Decode(frame);
        if (!received) throw ProtocolException("a protocol inside of another one is cut off");
    }
    if (m_listener && !m_listener->onProtocol(received)) m_session->Close();
}

} // namespace KORV
