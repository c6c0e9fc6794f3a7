/*
 * Checks how quest data reaches a native quest library, or is kept when none is set, and how Lua
 * scripts change the mall and ask about ids. QuestThreads puts recording functions in the
 * library's place: Lua calls feed lists into them, and the callbacks they receive are then called
 * from C++, up to a message that arrives at a local server. Scripts within a test share Lua
 * globals, so later checks build on earlier ones.
 */
#include "tests/support/QuietGameTest.h"

#include "game/QuestLibrary.h"
#include "net/KZGameSession.h"
#include "tests/net/GameServer.h"
#include "tests/net/Hex.h"

#include <future>

namespace {

// Three lists, each led by its length in four bytes, lowest first, and then a number: 'abc', an
// empty list, 'xy' and 7.
constexpr const char* questScript = R"(
    function reader(hex) return BinaryReader.CreateFromLuaString(unhex(hex)) end
    state = '03000000616263' .. '00000000' .. '020000007879' .. '07000000')";

// The recording functions capture nothing, so what they write to has to be static. The destructor
// puts the earlier library back, or later tests would go on with this one.
struct QuestThreads : QuietGameTest {
    ~QuestThreads() override { QuestLibrary::native = before; }
    const QuestLibrary before = QuestLibrary::native;
    static inline QuestLibrary::Kept given;
    static inline std::string heard;

    // An empty list is expected as a null pointer and gets a word of its own, so that it shows in
    // the text.
    static void hear(const std::uint8_t* data, std::uint32_t size) {
        heard += data ? std::string(data, data + size) + " " : "null ";
    }
};

TEST_F(QuestThreads, ALibraryGetsTheListsTheClockAndAWayToTheServer) {
    QuestLibrary::native = {
        [](auto* a, auto aSize, auto* b, auto bSize, auto* c, auto cSize, auto time) {
            hear(a, aSize), hear(b, bSize), hear(c, cSize), heard += std::to_string(time) + " ";
            return true;
        },
        &hear,
        [](auto callback) { given.getCurTime = callback; },
        [](auto callback) { given.getTimeZoneBias = callback; },
        [](auto callback) { given.notifyServer = callback; },
    };
    std::promise<std::string> arrived;
    const GameServer server([&](Peer& peer) {
        peer.send(KORV::GameDataSend());
        arrived.set_value(hex(peer.receive<KORV::GameDataSend>().data));
    });
    begin(questScript);
    // In 010075 a two-byte length of 1 precedes the letter u. state:sub(1, -3) drops two hex
    // digits, so the last number lacks a byte; neither failing call may add to what was heard.
    check({
        {"TaskInterface.Init() TaskInterface.OnCmd_TaskData(reader(state)) GameUtil.SetTimeZoneBias(60)", ""},
        {"TaskInterface.OnCmd_HostTaskData(reader('0000')) "
         "TaskInterface.OnCmd_HostTaskData(reader('010075'))",
         ""},
        {"TaskInterface.OnCmd_TaskData(reader(state:sub(1, -3)))", "EndOfStreamException", error},
        {"TaskInterface.OnCmd_HostTaskData(nil)", "NullReferenceException", error},
    });
    EXPECT_EQ(heard, "abc null xy 7 null u ");
    EXPECT_EQ(given.getTimeZoneBias(), 60);

    restart();
    // TaskInterface.Init() is not run again, so callbacks handed out before the restart must find
    // the new values.
    run("GameUtil.SetTimeZoneBias(-120) KZGameSession.Instance():ConnectToServer('127.0.0.1', " +
        std::to_string(server.port) + ", 'me', 'secret')");
    EXPECT_EQ(given.getTimeZoneBias(), -120);
    EXPECT_NEAR(given.getCurTime(), std::stod(run("return GameUtil.GetServerGMTTime()")), 1);
    // The server speaks first; its message, once counted, shows that the connection stands before
    // anything is sent back.
    ASSERT_TRUE(playUntil([] { return KZGameSession::Instance()->GetProtocolCount() == 1; }));
    given.notifyServer(unhex("AA BB").data(), 2);
    // The length 2 takes four bytes, lowest first, right before the payload.
    EXPECT_EQ(arrived.get_future().get(), "16 00 02 00 00 00 AA BB");
    end();
}

using QuestsAndMallTest = QuietGameTest;

TEST_F(QuestsAndMallTest, WithoutALibraryQuestDataIsKeptAndTheLogSaysSoOnce) {
    begin(questScript);
    run("TaskInterface.Init() TaskInterface.Init() TaskInterface.OnCmd_TaskData(reader(state))");
    EXPECT_EQ(std::ranges::count(log, "There is no quest library: quest data is kept, and no rule runs"), 1);
    EXPECT_EQ(KORV::textOf(QuestLibrary::kept.state.finished_time_list), "xy");
}

TEST_F(QuestsAndMallTest, TheMallIsChangedInPlaceAndItsItemsOutliveALoad) {
    write("assets/Configs/malldata.xml", R"(<mall>
        <item_list><item id="7"><name value="A sword"/><templ_id value="70"/></item></item_list>
        <mall_tree><page name="Arms"><entry id="7"/><entry id="99"/></page></mall_tree></mall>)");
    begin();
    // Entry 99 names no item, yet it stays in the page with ItemTID 0. IsHot becomes true because
    // 0 is true in Lua, and 2 ^ 32 is held at the largest 32-bit number. The rejected list must
    // leave the swapped one as it was, and the second load must replace the page, not add one.
    check({
        {"mall = KZMall.Create() return #mall:GetCatalogList(), mall:Init(), mall:GetItem(8)",
         "0, true, nil"},
        {"sword = mall:GetItem(7) sword.IsHot, sword.RestrictProf = 0, 2 ^ 32 "
         "local found = mall:FindItemByTid(70) return found.Name, found.IsHot, found.RestrictProf",
         "A sword, true, 4294967295"},
        {"page = mall:GetCatalogList()[1] entries = page.ItemList page.ItemList = {entries[2], entries[1]} "
         "return page.ItemList[1].ItemTID, page.ItemList[2] == entries[1]",
         "0, true"},
        {"page.ItemList = {entries[1], sword}", "expected", error},
        {"return #page.ItemList, page.ItemList[1].ID", "2, 99"},
        {"page.ItemList = nil return #page.ItemList", "0"},
        {"mall:LoadMallData() collectgarbage() return #mall:GetCatalogList(), sword.IsHot, "
         "mall:GetItem(7).IsHot",
         "1, true, false"},
    });
}

TEST_F(QuestsAndMallTest, ScriptsAskWhatKindOfThingAnIdIs) {
    begin();
    check({{"return ID_FILTER.ISPLAYERID(0), ID_FILTER.ISPLAYERID(5), ID_FILTER.ISNPCID(2 ^ -1000)",
            "true, false, true"}});
}

} // namespace
