#pragma once

#include "net/Command.h"
#include "net/NetClient.h"

#include <map>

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

    void Connect(const std::string& host, std::int32_t port) { ConnectTo(m_peer = host, port); }
    const std::string& GetPeer() const { return m_peer; } // the host that it was last told
    bool Disconnect() { return leave(); }                 // true when it was connected

    bool SendCommand(const Command& command);
    bool SendKeepAlive();       // false when the one before was not answered: then it sends none
    std::uint32_t Ping() const; // the last round trip of a keep-alive, in milliseconds

    // Kept for the main thread. An id without a partner gives 0.
    void AddIDMap(std::int32_t newId, std::int64_t oldId);
    std::int64_t GetOldID(std::int32_t newId) const;
    std::int32_t GetNewID(std::int64_t oldId) const;
    void ClearIDMap();
    std::int32_t GetZoneID() const { return m_zoneid; }
    void SetZoneID(std::int32_t zoneid) { m_zoneid = zoneid; }

private:
    void OnAddSession() override;
    void OnDelSession() override;
    void OnRecvProtocol(const Ref<CommonData>& protocol) override;

    Listener* m_listener;
    double m_lastsend = 0, m_lastrecv = 0; // milliseconds since the start; 0: never
    std::uint32_t m_ping = 0;

    std::string m_peer;
    std::map<std::int64_t, std::int32_t> Old2NewIDMap;
    std::map<std::int32_t, std::int64_t> New2OldIDMap;
    std::int32_t m_zoneid = 0;
};

} // namespace KORV
