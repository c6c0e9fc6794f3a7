#pragma once

#include "net/NetClient.h"

namespace KORV {

struct ServerStatus {
    struct Attr { // the ping client leaves it at 0
        struct Mix {
            std::uint8_t load, lambda, anything, doubleExp, doubleMoney, doubleObject, doubleSP, freeZone;
        };
        Mix mix() const { return {value, value, value, value, value, value, value, value}; }
        std::uint8_t value = 0;
    };
    std::uint32_t ping = 0; // 5 to 9999 milliseconds
    Attr attr;
};

// Measures how long a game server takes from the open connection to its first word.
class PingClient final : public NetClient {
public:
    using Callback = std::function<void(ServerStatus status)>; // called on the network thread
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
