#pragma once

#include "net/Command.h"
#include "net/NetClient.h"

namespace KORV {

// The connection to the game server. It keeps the answers to keep-alives to itself.
class GameClient final : public NetClient {
public:
    // Hears on the network thread what happens, except for what is done here.
    struct Listener {
        virtual void onConnected() = 0;
        virtual void onDisconnected() = 0;
        virtual bool onProtocol(const Ref<CommonData>& protocol) = 0; // false ends the connection

    protected:
        ~Listener() = default;
    };
    explicit GameClient(Listener& listener, Network& network = Network::shared())
        : NetClient(network), m_listener(&listener) {}
    void Detach(); // the listener hears nothing after this

    void Connect(const std::string& host, std::int32_t port) { ConnectTo(host, port); }
    bool Disconnect() { return leave(); } // true when it was connected

    bool SendCommand(const Command& command);
    bool SendKeepAlive();       // false when the one before was not answered: then it sends none
    std::uint32_t Ping() const; // the last round trip of a keep-alive, in milliseconds

private:
    void OnAddSession() override;
    void OnDelSession() override;
    void OnRecvProtocol(const Ref<CommonData>& protocol) override;

    Listener* m_listener;
    double m_lastsend = 0, m_lastrecv = 0; // milliseconds since the start; 0: never
    std::uint32_t m_ping = 0;
};

} // namespace KORV
