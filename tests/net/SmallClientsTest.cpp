/*
 * Tries the small clients against scripted servers on the loopback address: one that fetches
 * packed texts from a directory, one that measures a server's delay, and a bare one that answers
 * from its own callback. The clients work on network threads, so the tests poll for a result or
 * block on a promise that a callback or the server's script fulfils.
 */
#include "engine/Log.h"
#include "net/DirClient.h"
#include "net/PingClient.h"
#include "tests/net/GameServer.h"
#include "util/ZlibWrapper.h"

#include <future>
#include <gtest/gtest.h>

using namespace KORV;
using namespace std::chrono_literals;

namespace {

// The length is that of the text before packing, which the client compares with what it unpacks.
void pack(const std::string& text, Octets& packed, std::uint32_t& length) {
    packed.setString(*ZlibWrapper::compress(text, 200 + text.size() / 100));
    length = static_cast<std::uint32_t>(text.size());
}

// Gives up silently after about ten seconds, so callers check the outcome themselves.
void ask(const std::shared_ptr<DirClient>& client, const GameServer& server) {
    client->RequestInfo("127.0.0.1", server.port);
    for (int i = 0; i < 10000 && !client->HasGotInfo(); ++i) std::this_thread::sleep_for(1ms);
}

TEST(DirClientThreads, UnpacksTheAnswer) {
    GameServer server([](Peer& client) {
        DirInfo info;
        pack("<version/>", info.version, info.versionLength);
        pack("a list", info.versionList, info.versionListLength);
        pack("servers", info.serverList, info.serverListLength);
        // The packed text is sound, but it doesn't have the length announced, so the client treats
        // it as absent.
        info.serverListLength = 0xFFFFFFFF; // a lie
        client.send(info);
        client.receive();
    });
    Network network;
    const auto client = std::make_shared<DirClient>(network);
    // Three texts handed in count as a full answer without any request.
    client->OverrideInfo("a", "b", "c");
    EXPECT_TRUE(client->HasGotInfo());
    // With two texts missing, a request is needed again. The one handed in outlasts the answer,
    // which brings "a list" in its place.
    client->OverrideInfo({}, "handed in", {});
    ask(client, server);
    ASSERT_TRUE(client->HasGotInfo());
    EXPECT_EQ(client->GetVersion(), "<version/>");
    EXPECT_EQ(client->GetVersionList(), "handed in");
    EXPECT_EQ(client->GetServerList(), std::nullopt);

    GameServer silent([](Peer& client) { client.receive(); });
    // The earlier answer doesn't survive a new request, so after the abort there is nothing to
    // show.
    client->AbortRequest(client->RequestInfo("127.0.0.1", silent.port));
    EXPECT_FALSE(client->HasGotInfo());
    client->ClearInfo();
    EXPECT_EQ(client->GetVersion(), std::nullopt);
}

TEST(DirClientThreads, SaysSoWhenATextIsDamagedOrLongerThanAny) {
    // A description of 1 MiB and a version list of 16 MiB are just accepted. In the second round
    // both are one byte longer and refused.
    constexpr std::size_t mebi = 1 << 20;
    // Atomic because the server's thread reads it while the test counts it up.
    std::atomic<std::size_t> more = 0;
    GameServer server([&](Peer& client) {
        DirInfo info; // without a list of servers
        pack(std::string(mebi + more, 'd'), info.version, info.versionLength);
        pack(std::string(16 * mebi + more, 'l'), info.versionList, info.versionListLength);
        client.send(info);
        client.receive();
    });
    // The sink captures nothing, so it can reach only a static string.
    static std::string log;
    OmbraEngine::Log::setSink([](const OmbraEngine::LogEntry& entry) { log += entry.text + '\n'; });
    Network network;
    const auto client = std::make_shared<DirClient>(network);
    for (; more < 2; ++more) {
        ask(client, server);
        EXPECT_EQ(client->GetVersion().has_value(), more == 0);
        EXPECT_EQ(client->GetVersionList().has_value(), more == 0);
        // The missing list of servers is no damage: it gives no text, but no line in the log
        // either.
        EXPECT_EQ(client->GetServerList(), std::nullopt);
        EXPECT_EQ(std::exchange(log, ""), more == 0
                                              ? ""
                                              : "the directory's description is damaged or too long\n"
                                                "the directory's version list is damaged or too long\n");
    }
    OmbraEngine::Log::setSink(nullptr);
}

TEST(PingClientThreads, MeasuresUntilTheServersFirstWord) {
    GameServer server([](Peer& client) {
        client.send(KeepAlive()); // that isn't it
        // The pause separates the two words. A client that took the keep-alive for the answer
        // would measure almost nothing.
        std::this_thread::sleep_for(60ms);
        client.send(Challenge());
        client.receive();
    });
    Network network;
    // A second call of the callback would throw here, since a promise takes one value.
    std::promise<std::uint32_t> ping;
    const auto client =
        std::make_shared<PingClient>([&](ServerStatus status) { ping.set_value(status.ping); }, network);
    client->Ping("127.0.0.1", server.port);
    EXPECT_GE(ping.get_future().get(), 30u); // the server may be the first to see the connection
}

TEST(NetClientThreads, AnswersWhereItHears) {
    // The using line makes the connect and the constructors available to the test.
    struct Echo : NetClient {
        using NetClient::ConnectTo, NetClient::NetClient;
        // Sends from within the callback, so a client that held a lock around it would block
        // itself here.
        void OnRecvProtocol(const Ref<CommonData>& protocol) override { SendProtocol(*protocol); }
    };
    std::promise<std::string> answer;
    GameServer server([&](Peer& client) {
        client.send(CommonData(500, make<OctetsStream>("hello")));
        answer.set_value(client.receive()->GetData()->getString());
    });
    Network network;
    const auto client = std::make_shared<Echo>(network);
    client->ConnectTo("127.0.0.1", server.port);
    EXPECT_EQ(answer.get_future().get(), "hello");
}

} // namespace
