/*
 * Tells scripts whether there is a microphone and, if so, the names of the devices.
 */
#include "engine/Engine.h"
#include "engine/audio/Microphone.h"
#include "gameutil/GameUtil.h"

namespace GameUtil {

static int CheckAndGetMicPhoneDevices(lua_State* L) {
    const std::vector<std::string> names = OmbraEngine::enginePart<OmbraEngine::Microphone>().devices();
    // Without a device the script gets false and an empty value, so there are two results either
    // way.
    if (names.empty()) return LuaInterface::pushAll(L, false, LuaInterface::AnyValue());
    return LuaInterface::pushAll(L, true, names);
}

Family microphoneFunctions() {
    static constexpr Function all[]{
        {"CheckAndGetMicPhoneDevices", LuaInterface::LuaStatic::guarded<CheckAndGetMicPhoneDevices>},
    };
    return all;
}

} // namespace GameUtil
