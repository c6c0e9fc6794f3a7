/*
 * Runs a real game session against a scripted server on the loopback address. A frame helper plays
 * the game's part: it moves the clock on, lets the session work, gathers the losses told to the
 * scripts and answers the login, while the server's script runs beside it on a thread of its own.
 * Tests therefore wait by playing frames until a condition holds. What a server's script writes
 * into a test's variables is read after the farewell count, or a message, shows that it has got
 * that far.
 */
#include "engine/Engine.h"
#include "host/lua/HostObjects.h"
#include "host/lua/LuaState.h"
#include "net/KZGameSession.h"
#include "net/StreamCompression.h"
#include "tests/net/GameServer.h"
#include "tests/net/Hex.h"

#include <filesystem>
#include <future>
#include <gtest/gtest.h>
#include <latch>

using namespace KORV;
using namespace LuaInterface;
using OmbraEngine::Log, OmbraEngine::LogEntry;
using namespace std::chrono_literals;

namespace {

// A game that logs in by itself and writes down what it hears.
class GameSessionThreads : public testing::Test {
protected:
    // Three script answers steer the login: version 0 raises an error, 13 is refused, and other
    // numbers pass. Losses are strung together, so "11" means that loss 1 was reported twice.
    GameSessionThreads() {
        LuaStatic::MakeObjectReferenceTable(lua->L());
        lua->DoString(R"(
            losses = ''
            function OnDisConnect(loss) losses = losses .. loss end
            function OnChallengeCheckVersion(version)
                if version == 0 then error('no version') end
                return version ~= 13
            end)");
        KZGameSession::game = {[] { return "a phone"; }, [this] { return grace; }};
        // Some tests let 31 seconds pass in one frame, which a smaller limit would cut short.
        engine.time.maximumDeltaTime = 100;
    }
    // The game's hooks and the log listener hold this fixture's address, so they go before its
    // members do. The member lua and wLua::L point to the same state, which is deleted once,
    // through the latter.
    ~GameSessionThreads() override {
        KZGameSession::game = {};
        Log::received().remove(logging);
        lua->Close();
        LuaStatic::Clear();
        delete std::exchange(wLua::L, nullptr);
    }

    // The text is copied before it leaves the Lua stack, because resetting the global afterwards
    // lets Lua collect the string.
    std::string reportedLosses() { // since the last call
        lua_State* L = lua->L();
        lua_getglobal(L, "losses");
        const std::string text(textAt(L, -1));
        lua_pop(L, 1);
        lua->DoString("losses = ''");
        return text;
    }

    void connect(const GameServer& server) {
        session->ConnectToServer("127.0.0.1", server.port, "ann", "secret");
    }

    // Losses are gathered before the protocols are handled, so a frame can bring both a loss and
    // the messages that came before it. Challenges and key exchanges are answered here, as the
    // game would do it, and the rest is kept as text.
    void frame(float seconds = 0.01f) {
        engine.Step(seconds);
        session->Tick();
        session->CheckConnection();
        losses += reportedLosses();
        for (const Ref<CommonData>& protocol : session->GetProtocols()) {
            const Ref<OctetsStream>& body = protocol->GetData();
            if (protocol->getProtocolType() == PROTOCOL_CHALLENGE)
                loginSteps += session->OnPrtc_Challenge(body) ? "yes " : "no ";
            else if (protocol->getProtocolType() == PROTOCOL_KEYEXCHANGE)
                session->OnPrtc_KeyExchange(body);
            else
                received.push_back(body->getString());
        }
    }
    // Plays frames until it holds. Game time hardly moves meanwhile.
    template <class Condition> bool until(Condition condition) {
        // A frame is played before each check. With a pause of 1 ms, at most some 20,000 frames
        // fit into the 20 seconds, and these add up to 2 seconds of game time. That stays below
        // the 5 seconds a connect may take and the 30 or so between keep-alives, so waiting sets
        // off neither.
        for (const auto end = std::chrono::steady_clock::now() + 20s;
             std::chrono::steady_clock::now() < end;) {
            frame(0.0001f);
            if (condition()) return true;
            std::this_thread::sleep_for(1ms);
        }
        return false;
    }

    OmbraEngine::Engine engine;
    LuaState* const lua = wLua::L = new LuaState;
    Network network;
    // Declared after the network it refers to, so it is destroyed before it.
    Ref<KZGameSession> session = make<KZGameSession>(network);
    std::string log, loginSteps, losses;
    // Has to follow log, which the listener appends to.
    const Signal<const LogEntry&>::Id logging =
        Log::received().add([this](const LogEntry& entry) { log += entry.text; });
    std::vector<std::string> received;
    // The session asks for this through the hook set in the constructor. Above zero it keeps game
    // commands from being sent.
    float grace = 0;
};

// Type 500 has no branch in frame(), so such a message ends up in received.
CommonData text(std::string_view text) { return CommonData(500, make<OctetsStream>(text)); }

TEST_F(GameSessionThreads, LogsInAndReadsTheCompressedStream) {
    Response response;
    KeyExchange exchange;
    std::string sent;
    GameServer server([&](Peer& client) {
        Challenge challenge;
        // Neither 0 nor 13, so the scripts accept it and the login step is noted as "yes ".
        challenge.version = 7;
        OctetsStream first;
        challenge.Encode(first);
        // Byte by byte, so that the session has to put a frame together from many reads.
        client.sendBytewise(first);
        response = client.receive<Response>();
        // The nonce is left empty here, and the client answers with one of 16 bytes that it made
        // itself.
        client.send(KeyExchange());
        exchange = client.receive<KeyExchange>();

        OctetsStream frames;
        for (int i = 0; i < 100; ++i) text("message " + std::to_string(i)).Encode(frames);
        // Nothing in the challenge forbids compression, so the stream to the client is a
        // compressed one after the key exchange.
        client.sendBytewise(Compress().Update(frames));
        sent = client.receive()->GetData()->getString();
        sent += hex(client.receive<GameDataSend>().data);
    });
    connect(server);
    // Must stop the test on failure, because back() needs at least one message.
    ASSERT_TRUE(until([&] { return received.size() == 100; }));
    EXPECT_EQ(received.back(), "message 99");
    EXPECT_TRUE(session->SendNetData(text("thanks ")));
    grace = 1; // no command is sent while the scripts reconnect
    // This reports success although nothing goes out. Had the move been sent, it would be the
    // first command the server reads, and its bytes would stand in sent.
    EXPECT_TRUE(session->SendGameData(player_move()));
    grace = 0;
    EXPECT_TRUE(session->SendGameData(cmd_task_notify()));

    // The server hangs up when its script returns. The farewell shows that its variables are
    // complete, and the loss has to reach the scripts as well.
    EXPECT_TRUE(until([&] { return server.farewells == 1 && !losses.empty(); }));
    EXPECT_EQ(losses, "1");
    EXPECT_EQ(loginSteps, "yes ");
    EXPECT_EQ(response.identity.getString() + "|" + response.response.getString() + "|" +
                  response.device_info.getString(),
              "ann|secret|a phone");
    EXPECT_EQ(exchange.nonce.size(), 16);
    EXPECT_EQ(sent, "thanks 16 00 00 00 00 00");
    // Sending after the loss isn't reported as a failure either.
    EXPECT_TRUE(session->SendNetData(text("offline")));
    // The log names the protocols it sees but must not contain the password given in connect().
    EXPECT_NE(log.find("PROTOCOL_CHALLENGE"), std::string::npos);
    EXPECT_EQ(log.find("secret"), std::string::npos);
}

TEST_F(GameSessionThreads, TheServerMayForgoCompression) {
    KeyExchange exchange;
    GameServer server([&](Peer& client) {
        Challenge challenge; // without a version the scripts' check fails, and the login goes on
        challenge.algo = Challenge::NoCompress;
        client.send(challenge);
        client.receive();
        KeyExchange plain;
        // A nonce the server does fill in comes back unchanged, unlike the empty one in the test
        // above.
        plain.nonce.setString("server's");
        client.send(plain);
        exchange = client.receive<KeyExchange>();
        // A whole encoded protocol travels as the data of another. The session unwraps it and
        // hands out the inner one.
        MarshalData carrier;
        OctetsStream inner;
        text("carried").Encode(inner);
        carrier.data = inner;
        client.send(carrier);
        client.receive();
    });
    connect(server);
    EXPECT_TRUE(until([&] { return !received.empty(); }));
    EXPECT_EQ(received, std::vector<std::string>{"carried"});
    // The client ends this link itself, so the scripts hear of no loss.
    session->Close();
    EXPECT_TRUE(until([&] { return server.farewells == 1; }));
    EXPECT_EQ(exchange.nonce.getString(), "server's");
    EXPECT_EQ(losses, "");
}

TEST_F(GameSessionThreads, ALoginThatFailsSaysSo) {
    OctetsStream refused;
    Challenge challenge;
    challenge.version = 13;
    // Writes the body alone, which is what the handler takes. Encode would put the type and size
    // in front.
    challenge.marshal(refused);
    EXPECT_FALSE(session->OnPrtc_Challenge(make<OctetsStream>(refused.bytes())));
    EXPECT_FALSE(session->OnPrtc_Challenge(make<OctetsStream>("short")));
    EXPECT_FALSE(session->OnPrtc_Challenge(nullptr));
}

// The scripts take a failed login for a refused version. They hear of the lost link by itself.
TEST_F(GameSessionThreads, ALinkLostDuringTheLoginIsNoRefusal) {
    // The sink below captures nothing, so its flags have to be static. They are reset because a
    // repeated run would find the old values.
    static std::atomic<bool> isLost, goesOn;
    isLost = goesOn = false;
    std::latch isSent(1);
    GameServer server([&](Peer& client) {
        client.send(Challenge());
        isSent.wait(); // leaving this unread resets the connection
    });
    connect(server);
    // Fetched straight from the session, since frame() would answer the challenge before the link
    // is lost.
    std::vector<Ref<CommonData>> protocols;
    while (protocols.empty()) protocols = session->GetProtocols();
    // Order of events: the server closes, the network thread logs the exception and stops in here,
    // and the test answers the login meanwhile. The session then still believes in a link that is
    // gone.
    Log::setSink([](const LogEntry& entry) { // holds the network thread up where it has noticed
        if (!entry.text.starts_with("IOException")) return;
        isLost = true;
        isLost.notify_all();
        goesOn.wait(false);
    });
    // Must go out before the server is released, or nothing would lie unread when it closes.
    session->SendNetData(text("unread"));
    isSent.count_down();
    isLost.wait(false);
    EXPECT_TRUE(session->OnPrtc_Challenge(protocols.front()->GetData()));
    EXPECT_TRUE(session->OnPrtc_KeyExchange(make<OctetsStream>(unhex("00"))));
    // Without this the network thread would stay in the sink and the loss would not be reported.
    // The flag remains set, so later exceptions pass through without a stop.
    goesOn = true;
    goesOn.notify_all();
    EXPECT_TRUE(until([&] { return !losses.empty(); }));
    Log::setSink(nullptr);
}

// The system would hold the second one back until the server has acknowledged the first, for 40 ms or so.
TEST_F(GameSessionThreads, TheSecondOfTwoMessagesLeavesAtOnce) {
    using Clock = std::chrono::steady_clock;
    // The minimum is enough: if the second message were held back, even the best round would take
    // about 40 ms. An average would also suffer from a busy machine.
    auto shortest = Clock::duration::max();
    GameServer server([&](Peer& client) {
        for (int i = 0; i < 30; ++i) {
            client.send(text("go on"));
            client.receive();
            // The clock starts when "one" has arrived, so the time measured is the gap between the
            // two messages.
            const auto first = Clock::now();
            client.receive();
            if (i >= 20) shortest = std::min(shortest, Clock::now() - first); // the first are always quick
        }
    });
    connect(server);
    // The condition does the client's work: each "go on" is taken out and answered with two
    // separate sends. Thirty rounds later the server leaves.
    EXPECT_TRUE(until([&] {
        for (; !received.empty(); received.pop_back())
            for (const char* message : {"one", "two"}) session->SendNetData(text(message));
        return server.farewells == 1;
    }));
    EXPECT_LT(shortest, 20ms);
}

// While the server doesn't read, everything waits in order; then it all arrives.
TEST_F(GameSessionThreads, AFullSocketLosesNothing) {
    // Keeps the server from reading until the client has handed over everything.
    std::latch isFull(1);
    std::vector<std::string> arrived;
    GameServer server([&](Peer& client) {
        client.send(text("hello"));
        isFull.wait();
        while (arrived.empty() || arrived.back() != "end")
            arrived.push_back(client.receive()->GetData()->getString());
    });
    connect(server);
    ASSERT_TRUE(until([&] { return !received.empty(); }));
    std::vector<std::string> sent;
    // Messages 0, 100 and 200 have three million bytes each, the others 50 times their index, so
    // from 50 to 14,950. Together they come to about 11 million bytes, with large and small ones
    // mixed, and a changing letter shows a swap.
    for (std::size_t i = 0; i < 300; ++i)
        sent.emplace_back(i % 100 ? i * 50 : 3'000'000, static_cast<char>('a' + i % 26));
    sent.push_back("end");
    // No frame is played in between, so each call has to accept its message without waiting for
    // room in the socket.
    for (const std::string& body : sent) ASSERT_TRUE(session->SendNetData(text(body)));
    isFull.count_down();
    EXPECT_TRUE(until([&] { return server.farewells == 1; }));
    // Compared as a bool, because a failed EXPECT_EQ would print megabytes.
    EXPECT_TRUE(arrived == sent);
}

TEST_F(GameSessionThreads, ABrokenServerOnlyCostsTheConnection) {
    // Type 500 as 81 F4 (0x8000 + 0x1F4), a size of 1, and the letter A.
    const std::string hello = "81 F4 01 41 ";
    std::vector<std::uint8_t> damaged = Compress().Update(unhex(hello));
    // Twenty-four one bits ask for a copy from 63 bytes back, when four bytes have been unpacked.
    damaged.insert(damaged.end(), {0xFF, 0xFF, 0xFF});
    struct Case {
        const char* what;
        std::vector<std::uint8_t> bytes;
        bool closes = false;
        bool compresses = false;
    };
    // The first case promises five bytes and brings one. The second has type 0 and size 0. In the
    // third, E0 announces a size of four bytes, here 0xFFFFFFFF. In each case the sound message in
    // front must still be handed out.
    for (const auto& [what, bytes, closes, compresses] : std::vector<Case>{
             {"closes within a frame", unhex(hello + "81 F4 05 42"), true},
             {"sends what is no protocol", unhex(hello + "00 00")},
             {"lies about a size", unhex(hello + "81 F4 E0 FF FF FF FF")},
             {"damages the compressed stream", damaged, false, true},
         }) {
        GameServer server([&](Peer& client) {
            // The key exchange is what switches the client to unpacking, so it has to be complete
            // before packed bytes are sent.
            if (compresses) {
                client.send(KeyExchange());
                client.receive();
            }
            client.send(bytes);
            // The server stays here, so that it is the client that has to end the connection.
            if (!closes) client.receive();
        });
        connect(server);
        EXPECT_TRUE(until([&] { return !losses.empty(); })) << what;
        // One more frame would bring a second report, if there were one. Taking the strings out
        // below readies them for the next case.
        frame();
        EXPECT_EQ(std::exchange(losses, {}), "1") << what;
        EXPECT_EQ(std::exchange(received, {}), std::vector<std::string>{"A"}) << what;
    }
}

// A few kilobytes unpack to ten million protocols, while the game is busy elsewhere.
TEST_F(GameSessionThreads, AFloodEndsTheConnectionBeforeTheMemory) {
    std::atomic<bool> floods = false;
    GameServer server([&](Peer& client) {
        client.send(KeyExchange());
        client.receive();
        std::vector<std::uint8_t> frames(20'000'000);
        // Pairs of 34 and 0, each a protocol of type 34 with an empty body.
        for (std::size_t i = 0; i < frames.size(); i += 2) frames[i] = 34;
        const std::vector<std::uint8_t> packed = Compress().Update(frames);
        // Set after the packing, which may take a while, so that the wait below starts with the
        // sending.
        floods = true;
        client.send(packed);
        client.receive();
    });
    connect(server);
    ASSERT_TRUE(until([&] { return floods.load(); }));
    // No frames are played, so nothing takes protocols out of the session and they pile up until
    // it gives up by itself.
    for (int i = 0; i < 20000 && server.farewells == 0; ++i) std::this_thread::sleep_for(1ms);
    EXPECT_EQ(server.farewells, 1);
    EXPECT_LT(session->GetProtocolCount(), 1'000'000);
    EXPECT_TRUE(until([&] { return !losses.empty(); }));
    EXPECT_EQ(losses, "1");
}

// Fifty kilobytes unpack to as many megabytes. The network thread is busy with them; the game goes on.
TEST_F(GameSessionThreads, NobodyWaitsForTheUnpacking) {
    using Clock = std::chrono::steady_clock;
    GameServer server([&](Peer& client) {
        client.send(KeyExchange());
        // The client sends "go on" all the while, so those messages are skipped up to its key
        // exchange.
        while (client.receive()->getProtocolType() != PROTOCOL_KEYEXCHANGE) {
        }
        OctetsStream start; // of a protocol that fills 1280 histories
        // The body has 1280 * MPPC_HIST_LEN - 6 bytes: MPPC_HIST_LEN - 6 follow here, and 1279
        // full blocks of zeros make up the rest.
        start.compact_uint32(PROTOCOL_KEEPALIVE).compact_sint32(1280 * MPPC_HIST_LEN - 6);
        start.append(std::vector<std::uint8_t>(MPPC_HIST_LEN - 6));
        std::vector<std::uint8_t> packed = Compress().Update(start);
        // Packed once and repeated, which works because its copies reach back no further than its
        // own start. Each block has to meet a fresh history, since a copy running past the end is
        // refused.
        const auto zeros = Compress().Update(std::vector<std::uint8_t>(MPPC_HIST_LEN));
        for (int i = 1; i < 1280; ++i) packed.insert(packed.end(), zeros.begin(), zeros.end());
        // The session keeps keep-alives to itself, so received stays empty until "end" is through.
        for (int i = 0; i < 5; ++i) client.send(packed);
        OctetsStream end;
        text("end").Encode(end);
        client.send(Compress().Update(end));
        client.receive();
    });
    connect(server);
    Clock::duration longest{};
    const auto start = Clock::now();
    EXPECT_TRUE(until([&] {
        const auto before = Clock::now();
        session->SendNetData(text("go on"));
        longest = std::max(longest, Clock::now() - before);
        return !received.empty();
    }));
    // Measured against the whole wait and not a fixed time, so that a slow machine passes too. One
    // send that waited for most of the unpacking would fail.
    EXPECT_LT(longest, (Clock::now() - start) / 4);
    session->Close();
}

TEST_F(GameSessionThreads, AServerThatNoLongerAnswersIsReported) {
    int keepAlives = 0;
    GameServer server([&](Peer& client) {
        client.send(text("hello"));
        while (client.receive()) {
            // The first keep-alive gets a real answer, the second doesn't. "heard" tells the test
            // that one has arrived, but doesn't count as an answer.
            if (++keepAlives == 1) client.send(KeepAlive());
            client.send(text("heard"));
        }
    });
    connect(server);
    const auto hears = [&](std::size_t count) { return until([&] { return received.size() == count; }); };
    ASSERT_TRUE(hears(1));
    // After 29 seconds no keep-alive is due; 2 more make it 31 and the first one leaves. The next
    // 31 bring the second, which stays unanswered, so the two frames after that report a loss
    // each.
    frame(29);
    frame(2);
    ASSERT_TRUE(hears(2));
    frame(31);
    ASSERT_TRUE(hears(3));
    EXPECT_EQ(losses, "");
    frame(31);
    frame(31);
    EXPECT_EQ(losses, "11"); // once for each check, and the link stays as it is
    session->Close();
    EXPECT_TRUE(until([&] { return server.farewells == 1; }));
    // While an answer is outstanding, no further keep-alive is sent.
    EXPECT_EQ(keepAlives, 2);
}

// The count includes the descriptor that reads the folder. That does no harm, since two such
// counts are compared.
std::size_t openFiles() {
    const auto folder = std::filesystem::directory_iterator("/proc/self/fd");
    return std::distance(begin(folder), end(folder));
}

TEST_F(GameSessionThreads, ConnectsAreGivenUpAtAnyMoment) {
    GameServer server([&](Peer& client) {
        client.send(text(std::to_string(server.visits)));
        client.receive();
    });
    // Taken when the server already listens, so its own socket is part of the number.
    const std::size_t before = openFiles();
    for (int i = 0; i < 100; ++i) {
        connect(server);
        // The pause grows from 10 to 980 microseconds, and every third round has none, so the
        // connect is interrupted at different stages. Odd rounds close it, even ones leave it to
        // be replaced by the next.
        if (i % 3) std::this_thread::sleep_for(std::chrono::microseconds(i * 10));
        if (i % 2) session->Close();
        frame();
    }
    session->Close();
    frame();
    losses.clear();
    received.clear();
    // Descriptors are closed on other threads, hence the wait. A single one left over from a
    // hundred rounds would make this fail.
    EXPECT_TRUE(until([&] { return openFiles() == before; }));

    connect(server);
    EXPECT_TRUE(until([&] { return !received.empty(); }));
    // The visit's number proves that the message belongs to the newest connection.
    EXPECT_EQ(received, std::vector<std::string>{std::to_string(server.visits)});
    EXPECT_EQ(losses, "");
    session->Close();
}

TEST_F(GameSessionThreads, TheLossOfAnOldConnectionIsForgottenOnceANewOneOpens) {
    GameServer server([&](Peer& client) {
        client.send(text("hello"));
        client.receive();
    });
    connect(server);
    ASSERT_TRUE(until([&] { return received.size() == 1; }));
    connect(server);
    // Waits without frames, so that the end of the old link and the new message are both there
    // when the next frame looks.
    for (int i = 0; i < 20000 && session->GetProtocolCount() == 0; ++i) std::this_thread::sleep_for(1ms);
    frame();
    EXPECT_EQ(received.size(), 2u);
    EXPECT_EQ(losses, "");

    // The temporary server is gone at the end of this statement and leaves a port where nobody
    // listens. The new link can't open, so this time the loss of the old one is reported.
    const int nobody = GameServer([](Peer&) {}).port;
    session->ConnectToServer("127.0.0.1", nobody, "ann", "secret");
    frame();
    EXPECT_EQ(losses, "1");
    session->Close();
}

TEST_F(GameSessionThreads, AClosedSessionReportsNothing) {
    GameServer server([](Peer& client) { client.send(text("good-bye")); });
    connect(server);
    // Steps the engine but not the session, so the loss is known and logged while the scripts
    // haven't been told.
    for (int i = 0; i < 20000 && log.find("EVENT_DISCONNECT") == std::string::npos; ++i) {
        engine.Step(0.0001f);
        std::this_thread::sleep_for(1ms);
    }
    session->Close(); // before the scripts could hear of the loss
    frame();
    EXPECT_EQ(losses, "");
    // Closing also drops the message that had arrived but wasn't fetched.
    EXPECT_TRUE(received.empty());
}

TEST_F(GameSessionThreads, NobodyListeningIsReportedAfterFiveSeconds) {
    int port;
    {
        // Lives just long enough to find a free port.
        GameServer server([](Peer&) {});
        port = server.port;
    }
    session->ConnectToServer("127.0.0.1", port, "ann", "secret");
    // 4.9 seconds are too few and 5.1 are enough. The long frame after them must not report again.
    // Loss 2 stands for a link that didn't come about, 1 for one that broke.
    frame(4.9f);
    EXPECT_EQ(losses, "");
    frame(0.2f);
    frame(10);
    EXPECT_EQ(losses, "2");

    lua->DoString("OnDisConnect = nil");
    session->ConnectToServer("127.0.0.1", port, "ann", "secret");
    frame(6);
    EXPECT_NE(log.find("'OnDisConnect' (a nil value): the scripts must define"), std::string::npos) << log;
}

TEST_F(GameSessionThreads, NobodyWaitsForASlowResolver) {
    GameServer server([](Peer&) {});
    std::promise<void> answer;
    std::atomic<int> answers = 0;
    // The future is shared because several lookups wait for the one promise. Until it is kept,
    // each of them blocks the thread it runs on.
    const auto resolve = [&, ready = answer.get_future().share()](const std::string&, int port) {
        ready.wait();
        sockaddr_in loopback{};
        loopback.sin_family = AF_INET;
        loopback.sin_port = htons(static_cast<std::uint16_t>(port));
        loopback.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        Address address;
        std::memcpy(&address.socket, &loopback, address.length = sizeof loopback);
        ++answers;
        return address;
    };
    Network slow(resolve);
    session = make<KZGameSession>(slow);
    session->ConnectToServer("game.example", server.port, "ann", "secret");
    // The time runs out in the game although the lookup still hasn't returned.
    frame(6);
    EXPECT_EQ(losses, "2");
    session->ConnectToServer("game.example", server.port, "ann", "secret");
    session->Close();
    const auto findNothing = [&](const std::string& host, int port) {
        resolve(host, port);
        return std::optional<Address>();
    };
    {
        // Destroyed while its lookup is blocked. If the destructor waited for the thread, the test
        // would hang here, before the promise is kept.
        Network ending(findNothing);
        const Ref<KZGameSession> other = make<KZGameSession>(ending);
        other->ConnectToServer("game.example", server.port, "ann", "secret");
    }
    EXPECT_EQ(answers, 0);
    answer.set_value(); // now they all come, too late
    // Two lookups from the slow network and one from the network that ended.
    EXPECT_TRUE(until([&] { return answers == 3; }));
    // Gives a late answer time to cause a visit, which would be wrong, as those connects were
    // given up.
    std::this_thread::sleep_for(20ms);
    frame();
    EXPECT_EQ(server.visits, 0);
    EXPECT_EQ(log.find("isn't known"), std::string::npos); // the process may be ending

    // The promise is kept by now, so this lookup fails at once, and with the network still alive
    // the failure is logged.
    Network nameless(findNothing);
    session = make<KZGameSession>(nameless);
    session->ConnectToServer("game.example", server.port, "ann", "secret");
    EXPECT_TRUE(until([&] { return log.find("isn't known") != std::string::npos; }));
}

} // namespace
