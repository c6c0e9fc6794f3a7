/*
 * Links the scripts to the game connection through a mailbox. The network thread puts protocols
 * and losses into it under m_lock; the scripts' side empties it with GetProtocols and
 * CheckConnection, while Tick watches the running wait and the keep-alives. A login starts with
 * ConnectToServer, which stores the credentials, then answers the challenge and after it the key
 * exchange, which relies on a flag and the password kept from before. Close ends it and drops what
 * is still waiting.
 */
#include "net/KZGameSession.h"

#include "engine/Engine.h"
#include "host/KZTimeManager.h"
#include "host/StopGameCleaner.h"
#include "host/lua/HostObjects.h"
#include "host/lua/LuaState.h"
#include "net/ProtocolRecords.h"

#include <fmt/format.h>
#include <openssl/crypto.h>

using namespace KORV;
using namespace LuaInterface;
using OmbraEngine::Log;

constinit TypeInfo KZGameSession::Type{describe<KZGameSession, Object>("KZGameSession")};
KZGameSession::Game KZGameSession::game;

namespace {

constexpr float connectSeconds = 5;

// What may wait for the scripts. A game that loads for a minute holds a few megabytes; a few packed bytes of
// a broken server can hold any number of protocols.
constexpr std::size_t maxReceivedSize = 64 << 20;

// Indexed by e_OT in checkOvertime, so the order must follow that enum.
constexpr const char* waitNames[] = {"OT_Invalid",     "OT_Challenge",    "OT_RoleList", "OT_SelectRole",
                                     "OT_SelfDefInfo", "OT_EnterGame",    "OT_Lag",      "OT_LagOffLine",
                                     "OT_SelfAllData", "OT_GetClientData"};

double gameTime() { return OmbraEngine::Engine::current().time.time; }

// The scripts decide; when they can't, the login goes on.
bool isAccepted(const Challenge& challenge) {
    lua_State* L = wLua::L->L();
    const StackGuard stack(L);
    wLua::L->pushRequired("OnChallengeCheckVersion");
    lua_pushnumber(L, challenge.version);
    LuaStatic::AddSceneNode2Lua(L, new Octets(challenge.res_version));
    if (wLua::L->PCall(2, 1)) return lua_toboolean(L, -1);
    Log::warning(fmt::format("OnChallengeCheckVersion failed: {}", textAt(L, -1)));
    return true;
}

// Makes the key as an HMAC-MD5 over the nonce, with the password as its secret. The nonce is a
// copy, so whatever Update does to it leaves the caller's, which is still to be sent, as it was.
Octets GenerateKey(std::string_view password, Octets nonce) {
    const std::unique_ptr<Security> hash = Security::Create("HMAC_MD5HASH");
    hash->SetParameter(bytesOf(password));
    hash->Update(nonce);
    Octets key;
    hash->Final(key);
    return key;
}

} // namespace

Ref<KZGameSession> KZGameSession::Instance() {
    static Ref<KZGameSession> gamesession;
    // Registered once, though the session may be made many times: after a cleanup the next call of
    // Instance finds null and makes a new one.
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register([] {
        if (gamesession) gamesession->Close();
        gamesession = nullptr;
        GameDataSendFilterList.clear();
    });
    if (!gamesession) gamesession = make<KZGameSession>();
    return gamesession;
}

// The cast is done here because Listener is a private base, which make_shared could not convert to
// from outside of the class.
KZGameSession::KZGameSession(Network& network)
    : m_client(std::make_shared<GameClient>(static_cast<GameClient::Listener&>(*this), network)) {}

KZGameSession::~KZGameSession() {
    // Comes first, since others may still hold the client and its network thread must not call a
    // listener that is being destroyed.
    m_client->Detach();
    forgetCredentials();
}

void KZGameSession::ConnectToServer(const std::string& address, std::int32_t port, std::string userName,
                                    std::string password) {
    forgetCredentials();
    m_userName = std::move(userName);
    m_password = std::move(password);
    // Replacing a live connection counts as a loss, which the scripts hear of at the next
    // CheckConnection unless the new connection opens before that and clears it.
    if (disconnect()) reportLoss(LinkBroken);
    DoOvertimeCheck(false, OT_Challenge);
    // A wait of another kind, such as OT_EnterGame, goes on undisturbed, and then the connection
    // attempt has no limit of its own.
    if (GetOvertimeCnt().Type == OT_Invalid) DoOvertimeCheck(true, OT_Challenge, connectSeconds);
    m_client->Connect(address, port);
}

void KZGameSession::Close() {
    disconnect();
    // After disconnect, so that a loss noted on the way is cleared too.
    reportLoss(NoLoss);
    DoOvertimeCheck(false, OT_Challenge);
    // Called for its side effect: the protocols that nobody fetched are thrown away.
    GetProtocols();
    forgetCredentials();
}

bool KZGameSession::disconnect() {
    const bool wasConnected = m_client->Disconnect();
    if (wasConnected) Log::info("EVENT_DISCONNECT_ACTIVE");
    return wasConnected;
}

void KZGameSession::forgetCredentials() {
    // An ordinary memset before clear could be optimised away. The wipe needs the old size, so it
    // precedes clear.
    OPENSSL_cleanse(m_password.data(), m_password.size());
    m_password.clear();
    m_userName.clear();
}

// Answers the server's challenge with the user name, device information and password, once the
// scripts accept the version. An exception on the way is logged and becomes false.
bool KZGameSession::OnPrtc_Challenge(const Ref<OctetsStream>& body) {
    try {
        Challenge challenge;
        challenge.unmarshal(*body);
        Log::info("On protocol using Quell: PROTOCOL_CHALLENGE");
        if (!isAccepted(challenge)) return false;

        Response response;
        response.identity.setString(m_userName);
        response.algo = challenge.algo;
        response.device_info.setString(game.GenerateDeviceInfo());
        response.response.replace(bytesOf(m_password)); // no copy of it that could not be wiped
        // Kept for OnPrtc_KeyExchange, which installs no decompression when this bit is set.
        m_noCompress = challenge.algo & Challenge::NoCompress;
        SendNetData(response); // should the link be lost, they hear of that by itself
        response.response.wipe();
        return true;
    } catch (const std::exception& failure) {
        Log::exception(failure, "in the login");
        return false;
    }
}

// Replaces the server's nonce with 16 random bytes, derives the key for decompression from them
// and sends them back. With m_noCompress the exchange returns as it came.
bool KZGameSession::OnPrtc_KeyExchange(const Ref<OctetsStream>& body) {
    KeyExchange exchange;
    exchange.unmarshal(*body);
    Log::info("On protocol using Quell: PROTOCOL_KEYEXCHANGE");
    if (!m_noCompress) {
        exchange.nonce.resize(16);
        Security::Create("RANDOM")->Update(exchange.nonce);
        // Installed before the nonce goes out, so that no reply to it can arrive ahead of the
        // decompression.
        if (const std::shared_ptr<Session> session = m_client->GetSession())
            session->SetISecurity("DECOMPRESSSECURITY", GenerateKey(m_password, exchange.nonce));
    }
    SendNetData(exchange);
    return true;
}

bool KZGameSession::SendNetData(const Protocol& protocol) {
    // The shared pointer keeps the session alive during Send, even if the connection is dropped
    // meanwhile.
    const std::shared_ptr<Session> session = m_client->GetSession();
    return !session || session->Send(protocol);
}

bool KZGameSession::SendGameData(const Command& command) {
    // While AutoConnectTTL is above 0, commands are dropped and still reported as sent.
    if (!m_client->GetSession() || game.AutoConnectTTL() > 0) return true;
    return m_client->SendCommand(command);
}

void KZGameSession::onConnected() {
    Log::info("EVENT_ADDSESSION");
    reportLoss(NoLoss); // or a script that reconnects on every loss would never stop
    // Ends the wait for the connection alone; a later step's wait keeps running.
    DoOvertimeCheck(false, OT_Challenge);
}

void KZGameSession::onDisconnected() {
    Log::info("EVENT_DISCONNECT");
    reportLoss(LinkBroken);
}

bool KZGameSession::onProtocol(const Ref<CommonData>& protocol) {
    protocol->Syncinfo.RecvTime = KZTimeManager::GetMillisecondsFromEpoch();
    m_protocolFlowMeter.AddEvent();
    const std::lock_guard lock(m_lock);
    // Counts the capacity, not the size, as that is what the memory holds. The two object sizes
    // make even empty protocols count towards the limit.
    m_receivedSize += sizeof(CommonData) + sizeof(OctetsStream) + protocol->GetData()->capacity();
    if (m_receivedSize > maxReceivedSize) {
        Log::error("the server sends more than the game can hold");
        // This protocol is not queued, and false makes GameClient close the session. Those queued
        // before can still be fetched.
        return false;
    }
    m_received.push_back(protocol);
    return true;
}

std::vector<Ref<CommonData>> KZGameSession::GetProtocols() {
    const std::lock_guard lock(m_lock);
    // The size is reset under the same lock that empties the queue, or a protocol arriving in
    // between would be counted wrongly.
    m_receivedSize = 0;
    return std::exchange(m_received, {});
}

std::int32_t KZGameSession::GetProtocolCount() const {
    const std::lock_guard lock(m_lock);
    return static_cast<std::int32_t>(m_received.size());
}

void KZGameSession::SetProtocolFlowMeterTimeWindow(float average, float peak) {
    m_protocolFlowMeter.setAvgTimeWindow(average);
    m_protocolFlowMeter.setPeakTimeWindow(peak);
}

void KZGameSession::Tick() {
    const double now = gameTime();
    // The first tick has no predecessor. Without the 0, a first tick at 100 seconds would count as
    // 100 seconds passed and go over the 30 of the keep-alive check at once.
    const double deltaTime = m_lastTick == 0 ? 0 : now - m_lastTick;
    m_lastTick = now;
    checkOvertime();
    checkKeepAlive(deltaTime);
}

void KZGameSession::checkKeepAlive(double deltaTime) {
    if (!m_client->GetSession()) return;
    m_sinceKeepAlive += deltaTime;
    if (m_sinceKeepAlive <= KeepAliveCheckInterval) return;
    m_sinceKeepAlive = 0;
    // Fails when the previous keep-alive is still open. One sent after 30 seconds without an
    // answer is thus reported as a loss at about 60.
    if (!m_client->SendKeepAlive()) reportLoss(LinkBroken);
}

void KZGameSession::DoOvertimeCheck(bool start, e_OT type, float seconds) {
    const double now = start ? gameTime() : 0;
    const std::lock_guard lock(m_lock);
    if (start)
        m_overtime = {type, now, seconds};
    else if (m_overtime.Type == type)
        m_overtime = {};
}

KZGameSession::OVERTIME KZGameSession::GetOvertimeCnt() const {
    const std::lock_guard lock(m_lock);
    return m_overtime;
}

// Works on a copy of the wait, as the calls below take m_lock themselves. A wait begun at 100 with
// a limit of 5 still runs at 104.9 and is over at 105. An overdue OT_RoleList ends silently, and
// OT_Lag is merely logged.
void KZGameSession::checkOvertime() {
    const OVERTIME wait = GetOvertimeCnt();
    if (wait.Type == OT_Invalid || gameTime() - wait.Start < wait.TTL) return;
    DoOvertimeCheck(false, wait.Type);
    if (wait.Type == OT_RoleList) return;
    Log::info(fmt::format("OnOvertimeHappen: {} ", waitNames[wait.Type]));
    // Before the report, so that NotConnected is what remains if closing the connection notes a
    // LinkBroken.
    if (wait.Type == OT_Challenge) disconnect();
    if (wait.Type != OT_Lag) reportLoss(wait.Type == OT_Challenge ? NotConnected : LinkBroken);
}

void KZGameSession::reportLoss(Loss loss) {
    const std::lock_guard lock(m_lock);
    // One loss is kept, the latest, so several between two checks reach the scripts as one.
    m_loss = loss;
}

void KZGameSession::CheckConnection() {
    Loss loss;
    {
        const std::lock_guard lock(m_lock);
        // Taken out under the lock, while the script is called without it: a handler that
        // reconnects gets back to reportLoss, which would otherwise wait for this same lock.
        loss = std::exchange(m_loss, NoLoss);
    }
    if (loss == NoLoss || !wLua::L) return;
    wLua::L->pushRequired("OnDisConnect");
    // The scripts get the number of the enum: 1 for a broken link, 2 for a connection that didn't
    // open in time.
    lua_pushinteger(wLua::L->L(), loss);
    wLua::L->Call(1);
}
