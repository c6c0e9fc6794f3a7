#include "tests/app/objects/ObjectsGame.h"
#include "tests/net/GameServer.h"

#include <cstring>
#include <mutex>

using OmbraEngine::Vector3;

namespace {

// The server knows a move only as its bytes.
struct WireMove {
    enum Flag { Start = 1, Jump = 4, Jumping = 8, Land = 16, Stop = 64, Walk = 128, Aside = 2048 };
    Vector3 place;
    std::int32_t serverTime = 0;
    std::uint16_t flags = 0, heading = 0, milliseconds = 0, speed = 0, face = 0;
    std::uint8_t stamp = 0;

    static WireMove read(KORV::Bytes bytes) {
        const auto take = [&](auto&... fields) {
            const auto one = [&](auto& field) {
                ASSERT_GE(bytes.size(), sizeof field);
                std::memcpy(&field, bytes.data(), sizeof field);
                bytes = bytes.subspan(sizeof field);
            };
            (one(fields), ...);
        };
        WireMove m;
        std::uint16_t command = 0;
        take(command, m.place.x, m.place.y, m.place.z, m.serverTime, m.flags, m.heading, m.milliseconds,
             m.speed, m.stamp);
        if (m.flags & Aside) take(m.face);
        EXPECT_EQ(command, 1);
        EXPECT_TRUE(bytes.empty());
        return m;
    }

    static std::string bytesOf(auto... fields) {
        return (std::string(reinterpret_cast<const char*>(&fields), sizeof fields) + ...);
    }
    std::string forOthers() const {
        return bytesOf(std::uint16_t(26), std::int32_t(77), place.x, place.y, place.z, flags, heading,
                       milliseconds, speed) +
               (flags & Aside ? bytesOf(face) : "");
    }
};

class WireTest : public ObjectsGame {
protected:
    static constexpr std::int32_t serverTime = 1'000'000;
    ~WireTest() override { run("session:Close()"); }

    // Connects to a new server, which tells the time and sends these moves. No game time passes.
    void connect(const std::vector<WireMove>& moves = {}) {
        std::vector<std::string> commands{WireMove::bytesOf(std::uint16_t(31), serverTime, std::int32_t(0))};
        for (const WireMove& move : moves) commands.push_back(move.forOthers());
        m_server.emplace([this, commands](Peer& client) {
            for (const std::string& command : commands) {
                KORV::GameDataSend protocol;
                protocol.data = KORV::Octets(KORV::bytesOf(command));
                client.send(protocol);
            }
            while (const Ref<KORV::CommonData> protocol = client.receive()) {
                const std::lock_guard lock(m_lock);
                if (protocol->getProtocolType() == KORV::PROTOCOL_GAMEDATASEND)
                    m_reports.push_back(WireMove::read(protocol->GetData()->unmarshal_bytes()));
                else
                    m_hasAll = true;
            }
        });
        ASSERT_EQ(run(fmt::format("port, received = {}, 0", m_server->port) + R"(
            session = KZGameSession.Instance()
            session:ConnectToServer('127.0.0.1', port, 'ann', nil)
            function EarlyTickGame()
                local protocols = session:GetProtocols({})
                for i = 2, #protocols, 2 do GameUtil.OnPrtc_GameDataSend(protocols[i]) received = received + 1 end
            end)"),
                  "");
        waitFor([&] { return run("return received") == std::to_string(commands.size()); });
    }

    // All that the server has got since the last call.
    std::vector<WireMove> reports() {
        run("session:SendLuaProtocol(1001, OctetsStream.OctetsStream())");
        waitFor([&] { return m_hasAll.exchange(false); });
        const std::lock_guard lock(m_lock);
        return std::exchange(m_reports, {});
    }

private:
    void waitFor(const std::function<bool()>& isDone) {
        for (int i = 0; !isDone(); ++i) {
            ASSERT_LT(i, 20'000) << testing::PrintToString(log);
            engine.Step(0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    std::mutex m_lock;
    std::vector<WireMove> m_reports;
    std::atomic<bool> m_hasAll = false;
    std::optional<GameServer> m_server;
};

TEST_F(WireTest, WhenAReportGoesOutAndWhatItSays) {
    connect();
    run("function host() s = object(1, 0, 0, true).hostMoveSync s:Calibrate(v3(1, 0, 0)) end "
        "function step(frames) for _ = 1, frames do wait(1, 0.125) body.position = v3(1, 0, body.position.z "
        "+ 1) "
        "s:SyncMove(true, 3.5) end end");
    const Story cases[]{
        // flags heading milliseconds speed @z
        {"s = object(1, 0, 5).hostMoveSync s:SyncMove(true, 1)", "129 16384 999 0 @0"},
        {"host() wait(1, 0.125) step(3)", "129 16384 125 0 @0"},
        {"host() step(4) wait(1, 0.0004) s:SyncMove(false, 0) s:SyncMove(false, 0)",
         "129 16384 0 0 @0, 128 16384 500 896 @4, 64 16384 1 0 @4"},
        {"host() wait(10, 0.25) s:SyncMove(false, 0)", "64 16384 999 0 @0"},
        {"host() for _ = 1, 25 do wait(1, 1 / 60) s:SyncMove(true, 1) end",
         "129 16384 0 0 @0, 128 16384 400 256 @0"},
        {"host() wait(1, 0.125) s:Calibrate(v3()) s:SyncMove(true, 1)", "129 16384 0 0 @0"},
        {"host() for _, code in ipairs{16387, 16388} do wait(2, 0.25) s:SyncMoveEx(false, 0, 0, v3(), code) "
         "end "
         "o:SetLocalForward(v3(1, 0, -0.00015)) wait(2, 0.25) s:SyncMoveEx(false, 0, 0, v3(), 1)",
         "64 16387 500 0 @0, 2112 16388/16384 500 0 @0, 2112 1/65535 500 0 @0"},
        {"host() s:SyncMoveEx(false, 0, 1, v3(), 16384) wait(2, 0.25) s:SyncMove(false, 0) "
         "s:SyncMoveEx(false, 0, 2, v3(), 16384)",
         "76 16384 0 0 @0, 2120 0/16384 500 0 @0, 80 16384 0 0 @0"},
        {"host() step(1) o:ForceSyncMove() o:ForceSyncMove()", "129 16384 0 0 @0, 128 16384 125 896 @1"},
        {"host() step(2) wait(1, 0.125) body.position = v3() o:ForceSyncMove() o:ForceSyncMove()",
         "129 16384 0 0 @0, 128 16384 250 896 @2"},
        {"host() o.IsHost = false wait(1) o:ForceSyncMove()", ""},
        {"host() KZDebug.Instance.IsClientMove = true step(5) KZDebug.Instance.IsClientMove = false", ""},
        {"host() add('Fly'):SetData(v3(1, 0, 0.75), 4) wait(3, 0.125)",
         "129 16384 0 0 @0, 64 16384 250 1024 @0.75"},
    };
    for (const auto& [chunk, expected] : cases) {
        const std::string heard = tell(chunk);
        std::vector<std::string> texts;
        for (const WireMove& m : reports())
            texts.push_back(fmt::format("{} {}{} {} {} @{}", m.flags, m.heading,
                                        m.flags & m.Aside ? fmt::format("/{}", m.face) : "", m.milliseconds,
                                        m.speed, m.place.z));
        EXPECT_EQ(fmt::format("{}", fmt::join(texts, ", ")), expected) << chunk << "\n" << heard;
    }
}

TEST_F(WireTest, OthersSeeAWalkAsItWas) {
    constexpr float frameOfA = 1 / 60.0f, walkTime = 200 * frameOfA;
    const auto placeOfA = [&](float time) {
        time = std::fmin(time, walkTime);
        return Vector3{4 * std::sin(time), 0, 4 - 4 * std::cos(time)};
    };
    const auto codeOf = [](float radians) { return radians / (2 * std::numbers::pi) * 65536; };

    connect();
    EXPECT_EQ(tell(R"(
        GameUtil.SetMoveStampSn(9)
        local sender = object(0, 0, 0, true).hostMoveSync
        sender:Calibrate(v3())
        for frame = 1, 200 do -- it jumps in frame 90, lands in frame 126, and looks aside from frame 160 on
            wait(1, 1 / 60)
            local t, air = frame / 60, math.max(frame - 90, 0) / 60
            local look = frame < 160 and t or t + math.pi / 2
            o:SetLocalPos(v3(4 * math.sin(t), math.max(6 * air - 10 * air * air, 0), 4 - 4 * math.cos(t)))
            o:SetLocalForward(v3(math.cos(look), 0, math.sin(look)))
            local jump = frame == 90 and 1 or frame == 126 and 2 or 0
            sender:SyncMoveEx(frame < 200, 4, jump, body.localPosition, t / (2 * math.pi) * 65536)
        end)"),
              "");
    const std::vector<WireMove> moves = reports();

    using enum WireMove::Flag;
    std::vector<int> flags;
    int walked = 0;
    for (const WireMove& move : moves) {
        flags.push_back(move.flags);
        EXPECT_EQ(move.stamp, 9);
        EXPECT_NEAR(move.serverTime, serverTime + 30, 30);
        if (move.flags & Start) continue;
        walked += move.milliseconds;
        EXPECT_EQ(move.speed, 1024);
        EXPECT_NEAR(move.heading, codeOf(float(walked) / 1000), 150);
        if (move.flags & Aside) {
            EXPECT_NEAR(move.face - move.heading, 16384, 2);
        }
        if (!(move.flags & (Jump | Land | Stop))) {
            EXPECT_NEAR(move.milliseconds, 409, 9);
        }
    }
    ASSERT_EQ(flags, (std::vector<int>{Start | Walk, Walk, Walk, Walk, Walk | Jump | Jumping, Walk | Jumping,
                                       Walk | Land, Walk, Walk | Aside, Walk | Aside, Stop | Aside}));
    EXPECT_NEAR(walked, walkTime * 1000, double(moves.size()));

    for (const float dt : {1 / 60.0f, 1 / 24.0f}) {
        SCOPED_TRACE(dt);
        run("session:Close()");
        restart();
        prepare();
        run(R"(object(0, 0, 0) body.name = 'other'
               local playback = add('AvatarMove')
               playback.JumpSpeed, playback.Gravity, playback.TurnSpeed = 6, 20, 720
               function OnObjectMove(_, x, y, z, flags, heading, milliseconds, speed, face)
                   playback:expand_OnMove(x, y, z, flags, heading, milliseconds, speed / 256, face or 0)
               end)");
        connect(moves);
        const OmbraEngine::Transform& other = *OmbraEngine::SceneNode::Find("other")->transform();
        float waited = 0, time = 0, farthest = 0, highest = 0;
        for (int frame = 0; float(frame) * dt < 4.5f; ++frame) {
            engine.Step(dt);
            const Vector3 place = other.position();
            (place == Vector3() ? waited : time) += dt;
            farthest = std::fmax(farthest, KZUtility::DistH(place, placeOfA(time)).length());
            highest = std::fmax(highest, place.y);
        }
        EXPECT_NEAR(waited, 0.5f + dt / 2, dt / 2 + 0.001f);
        EXPECT_LE(farthest, 0.2f);
        EXPECT_NEAR(highest, 0.95f, 0.1f);
        EXPECT_LT(distanceBetween(other.position(), moves.back().place), 0.001f);
        EXPECT_LT(angleBetween(other.forward(), Vector3{-std::sin(walkTime), 0, std::cos(walkTime)}), 0.1f);
        EXPECT_EQ(run("return heard()"), "jumping true; jumping false; AvatarMove 1");
    }
}

} // namespace
