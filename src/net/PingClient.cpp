/*
 * Times the span from the opened connection to a challenge, reports it and closes the session.
 * Other protocols are ignored, and 2 milliseconds are reported as 5.
 */
#include "net/PingClient.h"

#include "host/KZTimeManager.h"

namespace KORV {

void PingClient::OnAddSession() { m_opened = KZTimeManager::GetMillisecondsFromStart(); }

void PingClient::OnRecvProtocol(const Ref<CommonData>& protocol) {
    if (protocol->getProtocolType() != PROTOCOL_CHALLENGE) return;
    const double ping = KZTimeManager::GetMillisecondsFromStart() - m_opened;
    m_callback({.ping = static_cast<std::uint32_t>(std::clamp(ping, 5.0, 9999.0))});
    m_session->Close();
}

} // namespace KORV
