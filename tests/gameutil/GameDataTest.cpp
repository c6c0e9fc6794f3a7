/*
 * Feeds hand-written game commands to GameUtil.OnPrtc_GameDataSend and checks which Lua handler
 * receives them and with what values. A command is hex text: a 16-bit number, low byte first, and
 * then its fields. The receive method wraps it in a protocol held by a Lua global, and decode
 * dispatches that and returns what the handlers noted in the global heard. Commands that aren't
 * decoded here go to ProcessGameDataSend with a reader.
 */
#include "bindings/net/module.h"
#include "gameutil/GameUtil.h"
#include "host/StartConfig.h"
#include "host/lua/HostObjects.h"
#include "net/KZGameSession.h"
#include "tests/net/Hex.h"
#include "tests/support/LuaTest.h"

#include <filesystem>
#include <fstream>

using namespace KORV;

namespace {

class GameDataTest : public LuaTest<Bindings::netModule> {
protected:
    GameDataTest() {
        GameUtil::Register(LuaInterface::wLua::L->L());
        // The show function sorts the keys, since pairs has no fixed order, and compares them as
        // text because Lua can't order a number against a string. The recording handlers are set
        // by name, so a test can replace or remove one. Object 9 is the one that
        // CanObjectPerformSkill refuses.
        EXPECT_EQ(run(R"(
            function show(...)
                local texts = {}
                for i = 1, select('#', ...) do
                    local v = select(i, ...)
                    if type(v) == 'table' then
                        local keys = {}
                        for k in pairs(v) do keys[#keys + 1] = k end
                        table.sort(keys, function(a, b) return tostring(a) < tostring(b) end)
                        for j, k in ipairs(keys) do keys[j] = k .. '=' .. show(v[k]) end
                        v = '{' .. table.concat(keys, ' ') .. '}'
                    end
                    texts[i] = tostring(v)
                end
                return table.concat(texts, ',')
            end
            heard = ''
            for _, name in ipairs{'OnObjectMove', 'OnObjectTurn', 'OnObjectNotifyPropDelta', 'OnObjectPerformSkill',
                                  'OnObjectStopSession', 'OnObjectBeHurt', 'OnObjectBeAttacked'} do
                _G[name] = function(...) heard = heard .. name .. '(' .. show(...) .. ')' end
            end
            function CanObjectPerformSkill(who) return who ~= 9 end
            function ProcessGameDataSend(command, reader)
                heard = heard .. 'other(' .. command .. ',' .. reader.position .. ',' .. reader.length .. ')'
            end
        )"),
                  "");
    }
    // The filter list is static, so a command filtered in one test would stay filtered in the
    // next.
    ~GameDataTest() override { KZGameSession::GameDataSendFilterList.clear(); }

    // A protocol with the command, as the Lua global `protocol`.
    void receive(const char* command) {
        const Ref<OctetsStream> body = make<OctetsStream>();
        body->marshal(Bytes(unhex(command)));
        const Ref<CommonData> protocol = make<CommonData>(34, body);
        // The test of the server's time expects this 5000 to arrive unchanged.
        protocol->Syncinfo.RecvTime = 5000;
        lua_State* L = LuaInterface::wLua::L->L();
        LuaInterface::LuaStatic::AddSceneNode2Lua(L, protocol.get());
        lua_setglobal(L, "protocol");
    }
    std::string decode(const char* command) {
        receive(command);
        return run("heard = '' GameUtil.OnPrtc_GameDataSend(protocol) return heard");
    }
};

// The order of the rows matters, because values outlive a command. A property change with fewer
// entries overwrites the start of the list and leaves the rest, and a hurt command that ends
// before its skill ID still shows the 5 of the row above. Optional parts of the skill and attack
// commands follow their flags: with a flag byte of 00 the skill command ends there, and with FF
// positions, targets and a duration come after it.
TEST_F(GameDataTest, EachCommandReachesItsHandler) {
    // In the first row 1A00 is command 26, 07000000 is object 7 and 0000803F is the float 1. FF07
    // is 2047 and is followed by three numbers; 0008 is 2048 and brings a fourth. Property changes
    // start with a signed count of entries, and an entry gives two numbers, its type and its
    // value: 03 makes 6 and FF, which is -1, makes -2. Type 01 has a value of one signed byte, so
    // FF reads as -1, and type 02 one of four bytes, so 00010000 reads as 256.
    for (const auto& [command, expected] : std::initializer_list<std::pair<const char*, const char*>>{
             {"1A00 07000000 0000803F 00000040 00004040 FF07 0200 0300 0400",
              "OnObjectMove(7,1,2,3,2047,2,3,4)"},
             {"1A00 07000000 0000803F 00000040 00004040 0008 0200 0300 0400 0500",
              "OnObjectMove(7,1,2,3,2048,2,3,4,5)"},
             {"1B00 07000000 0100 0200", "OnObjectTurn(7,1,2)"},
             {"2400 07000000 03 01 FF 02 00010000 01 05",
              "OnObjectNotifyPropDelta(7,6,{1=1 2=-1 3=2 4=256 5=1 6=5})"},
             {"2400 07000000 01 01 06",
              "OnObjectNotifyPropDelta(7,2,{1=1 2=6 3=2 4=256 5=1 6=5})"}, // the rest stays
             {"2400 07000000 FF", "OnObjectNotifyPropDelta(7,-2,{1=1 2=6 3=2 4=256 5=1 6=5})"},
             {"5600 09000000", ""}, // refused by the scripts
             {"5600 01000000 0200 03 04 00",
              "OnObjectPerformSkill({extra_flag=0 has_firstperformpos=false level=3 perform_target_id=0 "
              "persist_move=false selfdir_change=false selfpos_change=false show_skill_name=false skill=2 "
              "skillmove_dir=0 stage=4 target_count=0 target_ids={} thread=0 who=1})"},
             {"5600 01000000 0200 03 04 FF | 02 05000000 06000000 | 0000803F 00000040 00004040 | 0700 | "
              "0000803F 0000803F 0000803F 08000000 | 09 | 01 0A00",
              "OnObjectPerformSkill({duration_ms=10 extra_flag=255 extra_flag2=1 has_firstperformpos=true "
              "level=3 perform_pos_x=1 perform_pos_y=1 perform_pos_z=1 perform_target_id=8 persist_move=true "
              "self_pos_x=1 self_pos_y=2 self_pos_z=3 selfdir_change=true selfpos_change=true "
              "show_skill_name=true skill=2 skillmove_dir=7 stage=4 target_count=2 target_ids={1=5 2=6} "
              "thread=9 who=1})"},
             {"5B00 07000000 0100 0200 0300", "OnObjectStopSession(7,1,2,3)"},
             {"7400 4142434445464748 6162636465666768 0000003F 05000000",
              "OnObjectBeHurt({attacker=ABCDEFGH damage=0.5 skill_id=5 victim=abcdefgh})"},
             {"7400 4142434445464748 6162636465666768 0000803F",
              "OnObjectBeHurt({attacker=ABCDEFGH damage=1 skill_id=5 victim=abcdefgh})"},
             {"7500 01000000 02000000 0000803F 00000800 0300",
              "OnObjectBeAttacked({attacker_id=1 be_controled=false ctrl_time=0 ctrl_type=0 damage=1 dir=3 "
              "flags=524288 has_dir=true has_pos=false move_stamp=0 pre_ctrl_type=0 shield_damage=0 "
              "skill_id=0 target_id=2})"},
             {"7500 01000000 02000000 0000803F 04880100 | 0000803F 0000803F 0000803F | 0400 | 05 06 0700 08 "
              "| 09000000 | 0A00",
              "OnObjectBeAttacked({attacker_id=1 be_controled=true ctrl_time=7 ctrl_type=6 damage=1 dir=4 "
              "flags=100356 has_dir=true has_pos=true move_stamp=8 pos_x=1 pos_y=1 pos_z=1 pre_ctrl_type=5 "
              "shield_damage=9 skill_id=10 target_id=2})"},
             {"F401 AABBCC", "other(500,2,5)"},
         })
        EXPECT_EQ(decode(command), expected) << command;

    // Command 26 is 1A00. Once listed it goes to ProcessGameDataSend undecoded, with the reader
    // just past the number, at 2 of 3 bytes, so the missing fields do no harm. Command 27 isn't
    // listed and fails on its short body.
    KZGameSession::GameDataSendFilterList = {26};
    EXPECT_EQ(decode("1A00 AA"), "other(26,2,3)");
    EXPECT_TRUE(decode("1B00 07").starts_with("EndOfStreamException"));
}

TEST_F(GameDataTest, TheServersTimeGoesToTheGamesClock) {
    std::string stamp;
    KZGameSession::game.OnCmd_ServerTimeStamp = [&](double recvTime, std::int32_t time,
                                                    std::int32_t shutdown) {
        stamp = fmt::format("{} {} {}", recvTime, time, shutdown);
    };
    EXPECT_EQ(decode("1F00 07000000 08000000"), "");
    // The callback refers to the local stamp, so it must be gone before this test returns.
    KZGameSession::game = {};
    EXPECT_EQ(stamp, "5000 7 8");
}

TEST_F(GameDataTest, ACommandInsideAHandlerLeavesTheOuterOneWhole) {
    receive("F401 0101");
    // The next receive overwrites the global protocol, so the first command needs a second name.
    run("outer = protocol");
    receive("F501 0202");
    // Command 500 dispatches 501 before it reads its own body. The inner call stores 0x0202, or
    // 514, and the outer one then adds 0x0101, or 257: 514 * 1000 + 257 = 514257. A shared reader
    // would spoil the second number. The reader kept last is the inner one, and it refuses to read
    // once its handler has returned.
    const std::string result = run(R"(
        function ProcessGameDataSend(command, reader)
            kept = reader
            if command == 500 then GameUtil.OnPrtc_GameDataSend(protocol) end
            sum = (sum or 0) * 1000 + reader:ReadUInt16()
        end
        GameUtil.OnPrtc_GameDataSend(outer)
        return sum, pcall(kept.ReadByte, kept))");
    EXPECT_TRUE(result.starts_with("514257, false, InvalidOperationException")) << result;
}

TEST_F(GameDataTest, AFailingHandlerIsLogged) {
    receive("F401 00");
    // The protocol is saved as other because the calls to decode below replace the global.
    run("OnObjectTurn = function() error('oops') end OnObjectStopSession = nil other = protocol");
    EXPECT_EQ(decode("1B00 07000000 0100 0200"), "");
    // An error in a handler, or a handler that doesn't exist, ends up in the log and not with the
    // caller, even when the dispatch runs inside a coroutine.
    EXPECT_TRUE(logged("oops"));
    EXPECT_EQ(decode("5B00 07000000 0100 0200 0300"), "");
    EXPECT_TRUE(logged("'OnObjectStopSession'"));
    run("ProcessGameDataSend = nil coroutine.wrap(function() GameUtil.OnPrtc_GameDataSend(other) end)()");
    EXPECT_TRUE(logged("'ProcessGameDataSend'"));
    EXPECT_EQ(run("GameUtil.GetProtoStream(5)").substr(0, 14), "Lua traceback:");
}

TEST_F(GameDataTest, StatisticsAreWrittenToAFile) {
    EntryPointParam::AssetsPath = testing::TempDir();
    run("GameUtil.ProtocolStatistic(true)");
    decode("1B00 07000000 0100 0200");
    decode("1B00 07000000 0100 0200");
    run("GameUtil.ProtocolStatistic(false)");
    std::string line;
    std::getline(std::ifstream(testing::TempDir() + "/prot_static.csv"), line);
    // The line starts with the command, 0x1B or 27, and the number of times it came, 2.
    EXPECT_EQ(line.substr(0, 5), "27,2,");

    // Counting starts here in the middle of a command, which must not be counted itself, so the
    // file stays empty.
    run("function OnObjectTurn() GameUtil.ProtocolStatistic(true) end");
    decode("1B00 07000000 0100 0200");
    run("GameUtil.ProtocolStatistic(false)");
    EXPECT_TRUE(std::filesystem::is_empty(testing::TempDir() + "/prot_static.csv"));
}

} // namespace
