#include "net/DirClient.h"
#include "net/PingClient.h"
#include "tests/net/GameServer.h"
#include "util/ZlibWrapper.h"

#include <future>
#include <gtest/gtest.h>

using namespace KORV;
using namespace std::chrono_literals;

namespace {

TEST(DirClientThreads, UnpacksTheAnswer) {
    GameServer server([](Peer& client) {
        const auto pack = [](const std::string& text, Octets& packed, std::uint32_t& length) {
            packed.setString(*ZlibWrapper::compress(text, 200));
            length = static_cast<std::uint32_t>(text.size());
        };
        DirInfo info;
        pack("<version/>", info.version, info.versionLength);
        pack("a list", info.versionList, info.versionListLength);
        pack("servers", info.serverList, info.serverListLength);
        info.serverListLength = 0xFFFFFFFF; // a lie
        client.send(info);
        client.receive();
    });
    Network network;
    const auto client = std::make_shared<DirClient>(network);
    client->OverrideInfo("a", "b", "c");
    EXPECT_TRUE(client->HasGotInfo());
    client->RequestInfo("127.0.0.1", server.port);
    client->OverrideInfo({}, "handed in", {});
    for (int i = 0; i < 10000 && !client->HasGotInfo(); ++i) std::this_thread::sleep_for(1ms);
    ASSERT_TRUE(client->HasGotInfo());
    EXPECT_EQ(client->GetVersion(), "<version/>");
    EXPECT_EQ(client->GetVersionList(), "handed in");
    EXPECT_EQ(client->GetServerList(), std::nullopt);

    GameServer silent([](Peer& client) { client.receive(); });
    client->AbortRequest(client->RequestInfo("127.0.0.1", silent.port));
    EXPECT_FALSE(client->HasGotInfo());
    client->ClearInfo();
    EXPECT_EQ(client->GetVersion(), std::nullopt);
}

TEST(PingClientThreads, MeasuresUntilTheServersFirstWord) {
    GameServer server([](Peer& client) {
        client.send(KeepAlive()); // that isn't it
        std::this_thread::sleep_for(60ms);
        client.send(Challenge());
        client.receive();
    });
    Network network;
    std::promise<std::uint32_t> ping;
    const auto client =
        std::make_shared<PingClient>([&](ServerStatus status) { ping.set_value(status.ping); }, network);
    client->Ping("127.0.0.1", server.port);
    EXPECT_GE(ping.get_future().get(), 30u); // the server may be the first to see the connection
}

} // namespace
