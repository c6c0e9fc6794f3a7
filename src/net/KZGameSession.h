#pragma once

#include "host/EventMeters.h"
#include "net/GameClient.h"

#include <unordered_set>

// The waits that have a limit.
enum e_OT : std::int32_t {
    OT_Invalid,
    OT_Challenge, // for the connection to open
    OT_RoleList,
    OT_SelectRole,
    OT_SelfDefInfo,
    OT_EnterGame,
    OT_Lag,
    OT_LagOffLine,
    OT_SelfAllData,
    OT_GetClientData
};

// The session with the game server, as the scripts drive it: they connect, tick it in every frame, fetch what
// was received, log in and send. A lost connection is reported to them, and they decide what follows.
class KZGameSession final : public Object, private KORV::GameClient::Listener {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    // What it needs of the game root, which fills it in.
    struct Game {
        std::function<std::string()> GenerateDeviceInfo = [] { return "<unknown>"; };
        std::function<float()> AutoConnectTTL = [] { return 0.0f; }; // seconds without game commands
        std::function<void(double recvTime, std::int32_t time, std::int32_t shutdownTime)>
            OnCmd_ServerTimeStamp = [](double, std::int32_t, std::int32_t) {};
        std::function<std::int32_t()> GetSeverTimeStampDelta = [] { return 0; }; // for the reports of moves
    };
    static Game game;

    static Ref<KZGameSession> Instance();
    static inline float KeepAliveCheckInterval = 30;                       // seconds
    static inline std::unordered_set<std::int32_t> GameDataSendFilterList; // commands that the scripts decode

    explicit KZGameSession(KORV::Network& network = KORV::Network::shared());
    ~KZGameSession() override;

    void ConnectToServer(const std::string& address, std::int32_t port, std::string userName,
                         std::string password);
    void Close(); // no report follows
    void Tick();
    void CheckConnection(); // reports a lost connection

    // The two steps of the login. False: the scripts refuse the server's version, or the step failed.
    bool OnPrtc_Challenge(const Ref<KORV::OctetsStream>& body);
    bool OnPrtc_KeyExchange(const Ref<KORV::OctetsStream>& body);

    // Without a connection these do nothing, and say true.
    bool SendNetData(const KORV::Protocol& protocol);
    bool SendGameData(const KORV::Command& command);

    std::vector<Ref<KORV::CommonData>> GetProtocols(); // all that came since the last call
    std::int32_t GetProtocolCount() const;

    void SetProtocolFlowMeterTimeWindow(float average, float peak);
    float GetProtocolAvgFlow() { return m_protocolFlowMeter.GetAvgFlow(); }
    float GetProtocolPeakFlow() { return m_protocolFlowMeter.GetPeakFlow(); }
    void AddProtocolFlowEvent(std::int32_t count) { m_protocolFlowMeter.AddEvents(count); }

    // One wait at a time: starting one replaces another, and only the running one can be ended.
    struct OVERTIME {
        e_OT Type = OT_Invalid; // no wait is running
        double Start = 0;       // game time
        float TTL = 0;          // seconds
    };
    void DoOvertimeCheck(bool start, e_OT type, float seconds = 0);
    OVERTIME GetOvertimeCnt() const;

private:
    void onConnected() override;
    void onDisconnected() override;
    bool onProtocol(const Ref<KORV::CommonData>& protocol) override;

    enum Loss { NoLoss, LinkBroken, NotConnected };
    void reportLoss(Loss loss);
    bool disconnect(); // true when it was connected
    void checkOvertime();
    void checkKeepAlive(double deltaTime);
    void forgetCredentials();

    std::shared_ptr<KORV::GameClient> m_client;
    std::string m_userName, m_password;
    bool m_noCompress = false;
    double m_lastTick = 0, m_sinceKeepAlive = 0;
    FlowMeter m_protocolFlowMeter{0.5f, 5};

    mutable std::mutex m_lock; // guards the rest, which the network thread changes too
    std::vector<Ref<KORV::CommonData>> m_received;
    std::size_t m_receivedSize = 0; // in memory, about
    Loss m_loss = NoLoss;           // that the scripts haven't heard of
    OVERTIME m_overtime;
};
