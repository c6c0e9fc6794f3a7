/*
 * Takes a server message from the scripts, reads its command number and either decodes the fields
 * here or hands the open reader to the script function ProcessGameDataSend. OnPrtc_GameDataSend
 * drives this: it makes the reader, calls dispatch and closes the reader on the way out. The
 * decoders must read fields in exactly the order of the message, since an omitted or extra read
 * shifts all that follow. ProtocolStatistic switches on counting and timing, which is kept in two
 * variables shared with OnPrtc_GameDataSend and written out when it is switched off.
 */
#include "engine/Engine.h"
#include "gameutil/GameUtil.h"
#include "host/KZTimeManager.h"
#include "host/StartConfig.h"
#include "host/StopGameCleaner.h"
#include "host/lua/BaseFunctions.h"
#include "host/lua/HostObjects.h"
#include "host/lua/LuaState.h"
#include "net/BinaryIO.h"
#include "net/KZGameSession.h"

#include <algorithm>
#include <fmt/format.h>
#include <fstream>

// The server's game commands. Those that come often are decoded here and reach the scripts as plain values or
// in a table; the scripts read all others themselves.

using namespace LuaInterface;
using KORV::CommonData;
using OmbraEngine::Log;

namespace {

// The reader of one command. It ends with the call that decodes the command, though a script may have kept
// it.
struct CommandReader final : BinaryReader {
    using BinaryReader::BinaryReader;
};

// ---- Passing values to the scripts

// Reads fields in this order, and leaves them on the stack.
template <class... Fields> int pushFields(lua_State* L, BinaryReader& br) {
    (lua_pushnumber(L, static_cast<lua_Number>(br.Read<Fields>())), ...);
    // The number of values pushed, which callers use as the argument count of the Lua call.
    return sizeof...(Fields);
}

// A table for all commands of a kind. Each command sets its own keys in it, and leaves the others as they
// are.
void pushReusedTable(lua_State* L, const char* name) {
    // Both paths leave exactly one table on the stack. The registry keeps it alive between
    // commands, so a script that stores the table sees it change with the next command of that
    // kind.
    lua_getfield(L, LUA_REGISTRYINDEX, name);
    if (!lua_isnil(L, -1)) return;
    lua_pop(L, 1);
    lua_newtable(L);
    // lua_setfield pops the value that it stores, so a second reference is pushed to stay behind
    // for the caller.
    lua_pushvalue(L, -1);
    lua_setfield(L, LUA_REGISTRYINDEX, name);
}

// These set keys of the table on top of the stack.
template <class Field> void read(lua_State* L, BinaryReader& br, std::initializer_list<const char*> keys) {
    // The order of the keys is the order of the fields in the message, one Field for each key.
    for (const char* key : keys) setKey(L, key, br.Read<Field>());
}
// Overwrites with 0 what an earlier command may have left under these keys in a reused table.
void clear(lua_State* L, std::initializer_list<const char*> keys) {
    for (const char* key : keys) setKey(L, key, 0);
}

// ---- The commands

void objectMove(lua_State* L, BinaryReader& br, const CommonData&) {
    LuaState::pushRequired(L, "OnObjectMove");
    int fields = pushFields<std::int32_t, float, float, float>(L, br);
    const auto flags = br.Read<std::uint16_t>();
    lua_pushnumber(L, flags);
    // The 1 stands for the flags, pushed by hand above because they are also needed here. That
    // makes 4 + 1 + 3 = 8 arguments, or 9 when GP_MOVE_DIR_DIFF announces one more field.
    fields += 1 + pushFields<std::uint16_t, std::uint16_t, std::uint16_t>(L, br);
    if (flags & KORV::GP_MOVE_DIR_DIFF) fields += pushFields<std::uint16_t>(L, br);
    LuaState::Call(L, fields, 0);
}

void objectTurn(lua_State* L, BinaryReader& br, const CommonData&) {
    LuaState::pushRequired(L, "OnObjectTurn");
    LuaState::Call(L, pushFields<std::int32_t, std::uint16_t, std::uint16_t>(L, br), 0);
}

void serverTime(lua_State*, BinaryReader& br, const CommonData& protocol) {
    // Read in statements of their own, because C++ doesn't fix the order in which the arguments of
    // a call are evaluated.
    const auto time = br.Read<std::int32_t>();
    const auto shutdown = br.Read<std::int32_t>();
    KZGameSession::game.OnCmd_ServerTimeStamp(protocol.Syncinfo.RecvTime, time, shutdown);
}

// The script gets an id, the number of used slots and a flat table in which keys and values
// alternate.
void propertyDeltas(lua_State* L, BinaryReader& br, const CommonData&) {
    LuaState::pushRequired(L, "OnObjectNotifyPropDelta");
    pushFields<std::int32_t>(L, br);
    const int count = br.Read<std::int8_t>();
    // The length is passed because the reused table may still hold entries of a longer command.
    // With a count of 2 the script gets 4 and slots 1 to 4 are new, while slots 5 and 6 may be
    // left from a command with 3.
    lua_pushnumber(L, 2 * count);
    pushReusedTable(L, "ct36");
    for (int i = 0; i < count; ++i) {
        const auto key = br.Read<std::int8_t>();
        lua_pushnumber(L, key);
        lua_rawseti(L, -2, 2 * i + 1);
        // The key decides the width of its value: 32 bits above 1, otherwise 8. Reading the wrong
        // width would misplace every later pair.
        key > 1 ? pushFields<std::int32_t>(L, br) : pushFields<std::int8_t>(L, br);
        lua_rawseti(L, -2, 2 * i + 2);
    }
    LuaState::Call(L, 3, 0);
}

void skillPerformed(lua_State* L, BinaryReader& br, const CommonData&) {
    const auto who = br.Read<std::int32_t>();
    LuaState::pushRequired(L, "CanObjectPerformSkill");
    lua_pushnumber(L, who);
    // The script is asked before the other fields are read. Returning early leaves them unread,
    // which does no harm to the next command, as each has its own reader.
    if (!LuaState::Call(L, 1, 1)) return;
    const bool canPerform = lua_toboolean(L, -1);
    lua_pop(L, 1);
    if (!canPerform) return;

    LuaState::pushRequired(L, "OnObjectPerformSkill");
    pushReusedTable(L, "ct86");
    setKey(L, "who", who);
    read<std::uint16_t>(L, br, {"skill"});
    read<std::uint8_t>(L, br, {"level", "stage"});
    const auto flags = br.Read<std::uint8_t>();
    setKey(L, "extra_flag", flags);

    // The count is in the message only when bit 0x01 is set. Otherwise nothing is read and the
    // script gets 0.
    const int targets = flags & 0x01 ? br.Read<std::uint8_t>() : 0;
    setKey(L, "target_count", targets);
    // The ids have a reused table of their own. After five targets and then two, slots 3 to 5
    // still hold old ids, so target_count gives the valid length.
    pushReusedTable(L, "ct86_target_ids");
    for (int i = 1; i <= targets; ++i) {
        pushFields<std::int32_t>(L, br);
        lua_rawseti(L, -2, i);
    }
    // This also pops the table of ids, so that the command's table is on top again for the keys
    // below.
    lua_setfield(L, -2, "target_ids");

    // Optional fields follow in the order of the reads below, not in the order of the bits. Flags
    // of 0x46, for example, bring three floats for the own position, a 16-bit direction, three
    // floats for the perform position and a 32-bit target id, but neither thread nor second flags.
    const bool changesPosition = flags & 0x02, changesDirection = flags & 0x04,
               hasPerformPosition = flags & 0x40;
    setKey(L, "selfpos_change", changesPosition);
    // Without the bit the three coordinates keep the values of an earlier command, so
    // selfpos_change tells whether they apply.
    if (changesPosition) read<float>(L, br, {"self_pos_x", "self_pos_y", "self_pos_z"});
    setKey(L, "selfdir_change", changesDirection);
    // The 0 replaces the direction of an earlier command when this one has none.
    setKey(L, "skillmove_dir", changesDirection ? br.Read<std::uint16_t>() : 0);
    setKey(L, "persist_move", (flags & 0x08) != 0);
    setKey(L, "has_firstperformpos", hasPerformPosition);
    if (hasPerformPosition) read<float>(L, br, {"perform_pos_x", "perform_pos_y", "perform_pos_z"});
    setKey(L, "perform_target_id", hasPerformPosition ? br.Read<std::int32_t>() : 0);
    setKey(L, "thread", flags & 0x20 ? br.Read<std::uint8_t>() : 0);
    setKey(L, "show_skill_name", (flags & 0x10) != 0);
    if (flags & 0x80) {
        const auto moreFlags = br.Read<std::uint8_t>();
        setKey(L, "extra_flag2", moreFlags);
        if (moreFlags & 0x01) read<std::uint16_t>(L, br, {"duration_ms"});
    }
    LuaState::Call(L, 1, 0);
}

void sessionStopped(lua_State* L, BinaryReader& br, const CommonData&) {
    LuaState::pushRequired(L, "OnObjectStopSession");
    LuaState::Call(L, pushFields<std::int32_t, std::uint16_t, std::uint16_t, std::uint16_t>(L, br), 0);
}

void hurt(lua_State* L, BinaryReader& br, const CommonData&) {
    LuaState::pushRequired(L, "OnObjectBeHurt");
    pushReusedTable(L, "ct116");
    // Each id takes eight bytes and reaches the script as text, not as a number.
    for (const char* id : {"attacker", "victim"}) setKey(L, id, KORV::textOf(br.ReadAll(8)));
    read<float>(L, br, {"damage"});
    if (br.position() < br.length()) read<std::int32_t>(L, br, {"skill_id"}); // older servers don't send it
    LuaState::Call(L, 1, 0);
}

void attacked(lua_State* L, BinaryReader& br, const CommonData&) {
    LuaState::pushRequired(L, "OnObjectBeAttacked");
    pushReusedTable(L, "ct117");
    read<std::int32_t>(L, br, {"attacker_id", "target_id"});
    read<float>(L, br, {"damage"});
    const auto flags = br.Read<std::uint32_t>();
    setKey(L, "flags", flags);

    // Either bit of 0x48000 announces a position, and a direction always comes with it. Bit
    // 0x80000 announces a direction alone. So 0x8000 reads three floats and dir, while 0x80000
    // reads only dir.
    const bool hasPosition = flags & 0x48000, hasDirection = hasPosition || flags & 0x80000;
    setKey(L, "has_pos", hasPosition);
    if (hasPosition) read<float>(L, br, {"pos_x", "pos_y", "pos_z"});
    setKey(L, "has_dir", hasDirection);
    if (hasDirection) read<std::uint16_t>(L, br, {"dir"});

    const bool isControlled = flags & 0x10000;
    setKey(L, "be_controled", isControlled);
    if (isControlled) {
        read<std::uint8_t>(L, br, {"pre_ctrl_type", "ctrl_type"});
        read<std::uint16_t>(L, br, {"ctrl_time"});
        read<std::uint8_t>(L, br, {"move_stamp"});
    } else {
        clear(L, {"pre_ctrl_type", "ctrl_type", "ctrl_time", "move_stamp"});
    }
    // Any one of the four bits in this mask announces the field, and it is read once however many
    // of them are set.
    setKey(L, "shield_damage", flags & 0x0C001800 ? br.Read<std::int32_t>() : 0);
    setKey(L, "skill_id", flags & 0x04 ? br.Read<std::uint16_t>() : 0);
    LuaState::Call(L, 1, 0);
}

// Maps command numbers to their decoders, which start reading just behind the number. A command
// that isn't listed goes to the scripts undecoded.
constexpr struct {
    std::int32_t command;
    void (*decode)(lua_State* L, BinaryReader& br, const CommonData& protocol);
} decoders[] = {{26, objectMove},     {27, objectTurn},     {31, serverTime}, {36, propertyDeltas},
                {86, skillPerformed}, {91, sessionStopped}, {116, hurt},      {117, attacked}};

void dispatch(lua_State* L, std::int32_t command, CommandReader& br, const CommonData& protocol) {
    const auto* const decoder =
        std::ranges::find(decoders, command, [](const auto& entry) { return entry.command; });
    // A command in GameDataSendFilterList goes to the scripts even if it has a decoder here.
    if (decoder != std::end(decoders) && !KZGameSession::GameDataSendFilterList.contains(command))
        return decoder->decode(L, br, protocol);
    LuaState::pushRequired(L, "ProcessGameDataSend");
    lua_pushnumber(L, command);
    // The script gets the reader itself, already past the command number, and must read from it
    // before this call ends.
    LuaStatic::AddSceneNode2Lua(L, &br);
    LuaState::Call(L, 2, 0);
}

// ---- Statistics

struct CommandStatistic {
    std::int32_t command;
    std::int32_t count;
    // The sum over the timed calls; report turns it into a mean.
    double seconds;
};
bool countsCommands = false;
std::vector<CommandStatistic> statistics; // in the order in which the commands were first seen

double now() { return OmbraEngine::Engine::current().time.realtimeSinceStartup(); }

// Makes the entry on first sight. The reference holds only until the vector grows or is cleared,
// so use it at once and don't keep it across a dispatch.
CommandStatistic& statisticOf(std::int32_t command) {
    const auto found = std::ranges::find(statistics, command, &CommandStatistic::command);
    return found != statistics.end() ? *found : statistics.emplace_back(command, 0, 0.0);
}

void report() {
    std::string lines;
    // Each line holds the command, its count and the mean milliseconds: 4 calls in 0.002 seconds
    // give 0.5. The count can't be 0 here, since an entry is counted as soon as it is made.
    for (const auto& [command, count, seconds] : statistics)
        lines += fmt::format("{},{},{:.15g}\n", command, count, seconds / count * 1000);
    const std::string path = EntryPointParam::AssetsPath + "/prot_static.csv";
    std::ofstream file(path, std::ios::binary);
    file << lines;
    // Closing flushes the buffer, so a failed write shows in the test that follows.
    file.close();
    if (!file) throw IOException(fmt::format("{} cannot be written", path));
    Log::info("======= Protocol Statistic Start=======\n" + lines + "======= Protocol Statistic End=======");
}

// ---- The functions

int OnPrtc_GameDataSend(lua_State* L) {
    const Ref<CommonData> protocol = &GameUtil::boundArgument<CommonData>(L);
    const Ref<KORV::OctetsStream> body = protocol->GetData();
    const KORV::Bytes bytes = body->unmarshal_bytes();
    const Ref<CommandReader> br = make<CommandReader>(body->sharedBuffer(), bytes);
    // A destructor closes the reader also when dispatch throws.
    struct Closing {
        CommandReader& reader;
        ~Closing() { reader.Close(); }
    } closing{*br};

    const std::int32_t command = br->Read<std::uint16_t>();
    // Taken once, because a handler may switch counting on or off meanwhile. Reading the flag
    // again afterwards could pair the end time with a start of 0.
    const bool counts = countsCommands;
    const double start = counts ? now() : 0;
    if (counts) ++statisticOf(command).count;
    dispatch(L, command, *br, *protocol);
    if (!counts) return 0;
    // A handler that begins the statistics anew is left out of them.
    const auto statistic = std::ranges::find(statistics, command, &CommandStatistic::command);
    // The time covers the decoding and the script's handler. If dispatch throws, the command stays
    // counted but no time is added.
    if (statistic != statistics.end()) statistic->seconds += now() - start;
    return 0;
}

int GetProtoStream(lua_State* L) {
    return LuaStatic::AddSceneNode2Lua(L, GameUtil::boundArgument<CommonData>(L).GetData().get());
}

int ReleaseProtoToCache(lua_State* L) { // a second time it changes nothing
    LuaStatic::CheckObj<CommonData>(L, 1)->ClearData();
    return 0;
}

int TryResetBinaryReader(lua_State* L) {
    // Other kinds of BinaryReader are left open. OnPrtc_GameDataSend closes its reader again
    // later, so Close has to bear a second call.
    if (auto* reader = dynamic_cast<CommandReader*>(&GameUtil::boundArgument<BinaryReader>(L)))
        reader->Close();
    return 0;
}

int SetMoveStampSn(lua_State* L) {
    // Only the low eight bits are kept, so 256 becomes 0.
    KZTimeManager::MoveStampSn = static_cast<std::uint8_t>(lua_tointeger(L, 1));
    return 0;
}

int ProtocolStatistic(lua_State* L) {
    // The static makes the first call, and no later one, register the cleanup.
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register([] {
        countsCommands = false;
        statistics.clear();
    });
    const bool on = lua_toboolean(L, 1);
    // Switching on starts from empty figures. Switching off writes the report but keeps them, so
    // doing it twice reports the same figures again.
    on ? statistics.clear() : report();
    countsCommands = on;
    return 0;
}

} // namespace

namespace GameUtil {

Family gameDataFunctions() {
    static constexpr Function functions[] = {
        {"OnPrtc_GameDataSend", LuaStatic::guarded<OnPrtc_GameDataSend>},
        {"ReleaseProtoToCache", LuaStatic::guarded<ReleaseProtoToCache>},
        {"GetProtoStream", LuaStatic::guarded<GetProtoStream>},
        {"TryResetBinaryReader", LuaStatic::guarded<TryResetBinaryReader>},
        {"SetMoveStampSn", LuaStatic::guarded<SetMoveStampSn>},
        {"ProtocolStatistic", LuaStatic::guarded<ProtocolStatistic>},
    };
    return functions;
}

} // namespace GameUtil
