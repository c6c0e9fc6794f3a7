#pragma once

#include "net/NetClient.h"

namespace KORV {

// Measures how long a game server takes from the open connection to its first word.
class PingClient final : public NetClient {
public:
    using Callback = std::function<void(std::uint32_t ping)>; // 5 to 9999 ms; called on the network thread
    explicit PingClient(Callback callback, Network& network = Network::shared())
        : NetClient(network), m_callback(std::move(callback)) {}

    void Ping(const std::string& host, std::int32_t port) { ConnectTo(host, port); }

private:
    void OnAddSession() override;
    void OnRecvProtocol(const Ref<CommonData>& protocol) override;

    Callback m_callback;
    double m_opened = 0;
};

} // namespace KORV
