#include "host/StopGameCleaner.h"
#include "net/Command.h"
#include "net/ProtocolRecords.h"
#include "net/extras/ByteOrder.h"
#include "net/extras/State.h"
#include "net/extras/Task.h"
#include "net/extras/Timers.h"
#include "net/extras/ValueVector.h"
#include "tests/net/GameServer.h"
#include "tests/net/Hex.h"

#include <future>

#include <gtest/gtest.h>

using namespace KORV;

namespace {

template <class Value> std::string written(const Value& value) {
    OctetsStream os;
    value.marshal(os);
    return hex(os);
}
template <class Vector> std::string appended(Vector vector, const std::string& bytes) {
    OctetsStream os(unhex(bytes));
    vector.unmarshal(os);
    return written(vector);
}

TEST(Extras, EachGivesWhatItShouldOrNamesItsFailure) {
    using std::to_string;
    const std::pair<std::function<std::string()>, std::string> cases[]{
        {[] { return hex(Octets("a中", "GBK")); }, "61 D6 D0"},
        {[] { return Octets(unhex("61 D6 D0")).getString(1, 2, "GBK"); }, "中"},
        {[] { return to_string(Octets(std::string(3000, 'a'), "UTF-16LE").size()); }, "6000"},
        {[] { return Octets(unhex("D6")).getString("GBK"); }, "FormatException"},
        {[] { return hex(Octets("中", "ASCII")); }, "FormatException"},
        {[] { return Octets::setDefaultCharset("Elvish"), ""; }, "ArgumentException"},
        {[] {
             Octets::setDefaultCharset("UTF-16LE");
             const std::string both = hex(Octets("a")) + OctetsStream(unhex("02 62 00")).unmarshal_String();
             Octets::setDefaultCharset("UTF-8");
             return both;
         },
         "61 00b"},
        {[] { return appended(ShortVector{1}, "02 FF FE 00 03"); }, "03 00 01 FF FE 00 03"},
        {[] { return appended(OctetsVector(), "02 01 AA 00"); }, "02 01 AA 00"},
        {[] { return appended(LongVector(), "E0 FF FF FF FF 00"); }, "MarshalException"},
        {[] { return hex(numberToBytes<std::endian::native>(ByteOrder::byteorder_32(0x01020304))); },
         "01 02 03 04"},
        {[] { return written(GetClientData()); }, "00 00 00 00 00 00 00 00 00 00 00 00"},
        {[] { return to_string(!DecodeCommand(Octets(unhex("01 00"))) && !DecodeCommand(Octets())); }, "1"},
        {[] {
             Protocol::Register(5, make<CommonData>(5));
             Protocol::Register(5, make<ProtocolDefault>());
             State::Import({{"LOGIN", {.timeout = 3, .set = {1}}}});
             State::Import({{"OTHER", {}}});
             const State& login = *State::Get("Login");
             return to_string(Protocol::GetStub(5)->getProtocolType()) + to_string(login.TypePolicy(1)) +
                    to_string(login.TimePolicy(3)) + to_string(!State::Get("other"));
         },
         "5101"},
        {[] { return StopGameCleaner::ClearAll(), to_string(!Protocol::GetStub(5) && !State::Get("login")); },
         "1"},
    };
    for (const auto& [gives, expected] : cases) {
        try {
            EXPECT_EQ(gives(), expected);
        } catch (const HostException& failure) {
            EXPECT_TRUE(std::string_view(failure.what()).starts_with(expected)) << failure.what();
        }
    }
}

TEST(TimerThreads, TasksRunInTheirSecondAndInTheirOrder) {
    struct Clock : Observable {
        using Observable::setChanged;
    } clock;
    std::string order;
    std::promise<void> second, real;
    const auto timer = std::make_shared<TimerTask>();
    timer->AddTask([&] { order += 'z'; }, 3);
    timer->AddTask([&] { order += 'c', second.set_value(); }, 2);
    timer->AddTask([&] { order += 'a'; }, 1);
    timer->AddTask([&] { order += 'b'; }, 1);
    clock.addObserver(timer);
    clock.addObserver(timer);
    for (int tick = 0; tick < 2; ++tick) {
        clock.setChanged();
        clock.notifyObservers();
        clock.notifyObservers(); // nothing has changed since
    }
    second.get_future().wait();
    EXPECT_EQ(order, "abc");

    TimerTask::AddTimerTask([&] { real.set_value(); }, 1);
    EXPECT_EQ(real.get_future().wait_for(std::chrono::seconds(30)), std::future_status::ready);
}

TEST(TaskThreads, HandsAProtocolToItsClientAndClosesAfterABadOne) {
    struct Client final : NetClient {
        using NetClient::ConnectTo, NetClient::NetClient;
        void OnAddSession() override { opened.set_value(m_session); }
        void OnRecvProtocol(const Ref<CommonData>& protocol) override {
            heard += std::to_string(protocol->getProtocolType());
            if (protocol->getProtocolType() == 8) throw ProtocolException("no such protocol");
        }
        std::promise<std::shared_ptr<Session>> opened;
        std::string heard;
    };
    std::promise<void> left;
    GameServer server([&](Peer& peer) {
        peer.receive();
        left.set_value();
    });
    Network network;
    const auto client = std::make_shared<Client>(network);
    client->ConnectTo("127.0.0.1", server.port);
    const std::shared_ptr<Session> session = client->opened.get_future().get();
    for (const int type : {7, 8}) Task{client, session, make<CommonData>(type)}.run();
    EXPECT_EQ(client->heard, "78");
    EXPECT_EQ(left.get_future().wait_for(std::chrono::seconds(20)), std::future_status::ready);
}

} // namespace
