/*
 * Builds the Lua class tables for services of the script host: type lookup by name, code sampling,
 * profiling and events. The first three are bound as functions and need no object, while listeners
 * are added to and removed from a particular LuaEvent.
 */
#include "host/lua/Class.h"
#include "host/lua/LuaCodeSampler.h"
#include "host/lua/LuaEvent.h"
#include "host/lua/LuaOmbraEventHandler.h"
#include "host/lua/LuaQProfiler.h"
#include "host/lua/LuaStringToTypeMapper.h"

using namespace LuaInterface;

namespace Bindings {

// Offers both GetTypeByName and RequireTypeByName for lookup, and AddClassType with
// FinishAddingClassType for filling the map.
ClassTable luaStringToTypeMapper() {
    return Class<LuaStringToTypeMapper>()
        .function<&LuaStringToTypeMapper::GetTypeByName>("GetTypeByName")
        .function<&LuaStringToTypeMapper::IsValidTypeShortName>("IsValidTypeShortName")
        .function<&LuaStringToTypeMapper::RequireTypeByName>("RequireTypeByName")
        .function<&LuaStringToTypeMapper::AddClassType>("AddClassType")
        .function<&LuaStringToTypeMapper::FinishAddingClassType>("FinishAddingClassType")
        .function<&LuaStringToTypeMapper::Clear>("Clear");
}

// Recording and profiler sampling have separate start and stop functions, so a script must stop
// the one it started.
ClassTable luaCodeSampler() {
    return Class<LuaCodeSampler>()
        .function<&LuaCodeSampler::StartRecord>("StartRecord")
        .function<&LuaCodeSampler::StopRecord>("StopRecord")
        .function<&LuaCodeSampler::GetRecordedData>("GetRecordedData")
        .function<&LuaCodeSampler::StartOmbraProfilerSampling>("StartOmbraProfilerSampling")
        .function<&LuaCodeSampler::StopOmbraProfilerSampling>("StopOmbraProfilerSampling");
}

ClassTable luaQProfiler() {
    return Class<LuaQProfiler>()
        .function<&LuaQProfiler::Start>("Start")
        .function<&LuaQProfiler::Shutdown>("Shutdown")
        .function<&LuaQProfiler::Update>("Update");
}

// RemoveListener is overloaded, so its address alone is ambiguous; the cast picks the version that
// takes an int, and scripts can't reach the others through this table.
ClassTable luaEvent() {
    return Class<LuaEvent>()
        .method<&LuaEvent::AddListener>("AddListener")
        .method<overload<void (LuaEvent::*)(int)>(&LuaEvent::RemoveListener)>("RemoveListener");
}

ClassTable luaOmbraEventHandler() {
    // It must be static, because only an object with static storage has an address that can be a
    // template argument.
    static constexpr bool yes = true;
    // Scripts read this flag by its exact spelling, so the name must not be corrected.
    return Class<LuaOmbraEventHandler>().readOnlyStaticField<&yes>("verionFlag_RemoveHandlerUnrefFixed");
}

} // namespace Bindings
