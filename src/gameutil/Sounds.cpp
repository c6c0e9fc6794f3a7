/*
 * Lets scripts request sounds and set mutes and count limits by sound type. Each function checks
 * its arguments, so that the script gets a message naming the wrong one, and passes them to the
 * one SoundCacheMan.
 */
#include "gameutil/GameUtil.h"

#include "audio/clips/SoundCacheMan.h"

using namespace LuaInterface;

namespace GameUtil {

namespace {

SoundOne* RequestSound(lua_State* L) {
    const std::string_view name = testedText(L, 1, "RequestSound: param 1 must be string");
    const std::string_view type = testedText(L, 2, "RequestSound: param 2 must be string");
    // Lua also accepts a string that converts to a number here, such as "12".
    if (!lua_isnumber(L, 3)) raiseBare(L, "RequestSound: param 3 must be number [0-255]");
    return SoundCacheMan::Instance().RequestSound(name, type, argument<std::int32_t>(L, 3));
}

bool GetSoundMute(lua_State* L) {
    const std::string_view type = testedText(L, 1, "GetSoundMute: param 1 must be string");
    return SoundCacheMan::Instance().GetMute(type);
}

void SetSoundMute(lua_State* L) {
    const std::string_view type = testedText(L, 1, "SetSoundMute: param 1 must be string");
    if (!lua_isboolean(L, 2)) raiseBare(L, "SetSoundMute: param 2 must be boolean");
    // The third argument counts as true when it is left out, but an explicit nil is an argument
    // and counts as false.
    SoundCacheMan::Instance().SetMute(type, lua_toboolean(L, 2), lua_gettop(L) < 3 || lua_toboolean(L, 3));
}

void SetSoundMaxCount(lua_State* L) {
    const std::string_view type = testedText(L, 1, "SetSoundMaxCount: param 1 must be string");
    // The check comes before the conversion, so a wrong type gets this function's own message.
    if (!lua_isnumber(L, 2)) raiseBare(L, "SetSoundMaxCount: param 2 must be number");
    SoundCacheMan::Instance().SetVolumeMaxCount(type, argument<std::int32_t>(L, 2));
}

} // namespace

Family soundFunctions() {
    static constexpr Function all[]{
        entry<&RequestSound>("RequestSound"),
        entry<&GetSoundMute>("GetSoundMute"),
        entry<&SetSoundMute>("SetSoundMute"),
        entry<&SetSoundMaxCount>("SetSoundMaxCount"),
    };
    return all;
}

} // namespace GameUtil
