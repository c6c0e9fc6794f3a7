/*
 * Exposes two static service facades to Lua, one for screen recording and one for event reporting.
 * Most entries bind a facade function directly, while video generation and the four handler
 * setters go through adapters that read the Lua stack themselves. Those adapters check argument
 * types first and then build C++ values for the facade. Calls back into Lua take the other path:
 * the facade keeps a C++ handler that owns a registry reference to the script's function.
 */
#include "host/lua/ByHand.h"
#include "host/lua/Callback.h"
#include "host/lua/Class.h"
#include "services/DovraScreenSDK.h"
#include "services/ToskelWrapper.h"
#include "util/FixedText.h"

#include <fmt/format.h>

using namespace LuaInterface;

namespace Bindings {

namespace {

// The scripts' function serves one call, though the facade keeps the handler.
template <auto Set, FixedText Name> void setRecorderHandler(lua_State* L) {
    // The check comes before the reference is taken, so a wrong argument leaves the handler set
    // earlier in place.
    if (!lua_isfunction(L, 1)) raiseBare(L, fmt::format("{}: param#1 must be a function.", Name.view()));
    // The reference sits behind a shared pointer, so copies of the handler share one script
    // function and don't hold one each. The generic parameter list lets the same adapter fit
    // handlers with different arguments.
    Set([function = std::make_shared<LuaRegistryRef>(argument<LuaRegistryRef>(L, 1))](auto... arguments) {
        callBack(LuaRegistryRef(std::move(*function)), arguments...);
    });
}

// Reads its three arguments by stack index: a table of moments, a text and an optional table of
// extra pairs.
void generateMomentsVideo(lua_State* L) {
    // The count is exact, so an absent third argument must be written as nil: (moments, "title")
    // counts 2 and raises, while (moments, "title", nil) counts 3 and goes on.
    if (const int count = lua_gettop(L); count != 3)
        raiseBare(L, fmt::format(
                         "GenerateMomentsVideo need totally 3 parameters, but here has {} parameter(s) now.",
                         count));
    // A nil first argument sends three empty values at once, and the second and third are then not
    // looked at.
    if (lua_isnil(L, 1)) return DovraScreenSDK::GenerateMomentsVideo({}, {}, {});

    if (!lua_istable(L, 1)) raiseBare(L, "GenerateMomentsVideo: param#1 must be a table.");
    std::vector<std::int64_t> moments;
    // lua_next needs the previous key on top of the stack, so only the value is popped after each
    // round. Keys are ignored, and since the traversal order is unspecified, {10, 20} isn't
    // promised to arrive as 10, 20.
    for (lua_pushnil(L); lua_next(L, 1); lua_pop(L, 1)) moments.push_back(argument<std::int64_t>(L, -1));

    // lua_isstring also accepts numbers, so 5 passes here as text.
    if (!lua_isstring(L, 2)) raiseBare(L, "GenerateMomentsVideo: param#2 must be a string.");
    if (!lua_isnil(L, 3) && !lua_istable(L, 3))
        raiseBare(L, "GenerateMomentsVideo: param#3 must be a table.");
    std::map<std::string, std::string> extraInfo;
    if (lua_istable(L, 3))
        eachPair(L, 3, [&](std::string key) {
            // During the walk the original key lies at -2 and its value at -1. A key that is
            // neither string nor number, such as true, ends the call with an exception.
            if (!lua_isstring(L, -2)) throw ArgumentNullException("key");
            // emplace keeps the first value and reports false for a repeat, which could happen
            // when the number 1 and the string "1" come out as the same text.
            if (!extraInfo.emplace(key, textAt(L, -1)).second)
                throw ArgumentException(fmt::format("the key \"{}\" is there twice", key));
        });
    DovraScreenSDK::GenerateMomentsVideo(moments, textAt(L, 2), extraInfo);
}

// Names the signature shared by the two SetEvent overloads. Only the first parameter differs, so
// Tag alone picks the overload.
template <class Tag> using SetEvent = void (*)(Tag, bool, std::string_view, bool, bool);

} // namespace

ClassTable dovraScreenSDK() {
    using SDK = DovraScreenSDK;
    // Handler setters carry their name twice: the template argument goes into the error text and
    // the string is what scripts call, so a rename must change both.
    return Class<SDK>()
        .readOnlyStaticField<&SDK::versionFlag_FixApacheHttpOnAndroid9>("versionFlag_FixApacheHttpOnAndroid9")
        .function<&SDK::SetEnableLog>("SetEnableLog")
        .function<&SDK::Init>("Init")
        .function<&SDK::CheckSDKFeature>("CheckSDKFeature")
        .function<&SDK::CheckSDKPermission>("CheckSDKPermission")
        .function<&SDK::RefreshVarnelTicket>("RefreshVarnelTicket")
        .function<&SDK::SetVideoQuality>("SetVideoQuality")
        .function<&SDK::GetSystemCurrentTimeMillis>("GetSystemCurrentTimeMillis")
        .function<&SDK::IsRecordingMoments>("IsRecordingMoments")
        .function<&SDK::StartMomentsRecording>("StartMomentsRecording")
        .function<&SDK::StopMomentsRecording>("StopMomentsRecording")
        .function<&SDK::ShowVideoListDialog>("ShowVideoListDialog")
        .function<&SDK::CloseVideoListDialog>("CloseVideoListDialog")
        .function<&SDK::SetDefaultUploadShareDialogPosition>("SetDefaultUploadShareDialogPosition")
        .function<&SDK::StartManualRecorder>("StartManualRecorder")
        .function<&SDK::StopManualRecorder>("StopManualRecorder")
        .function<&SDK::IsManualRecording>("IsManualRecording")
        .function<&SDK::IsShowed>("IsShowed")
        .function<&SDK::SetManualRecorderPosition>("SetManualRecorderPosition")
        .function<&SDK::GetManualRecorderPosition>("GetManualRecorderPosition")
        .function<&SDK::LockManualRecorderPosition>("LockManualRecorderPosition")
        .function<&SDK::UnLockManualRecorderPosition>("UnLockManualRecorderPosition")
        .function<&generateMomentsVideo>("GenerateMomentsVideo")
        .function<&setRecorderHandler<&SDK::SetCheckSDKFeatureHandler, "SetCheckSDKFeatureHandler">>(
            "SetCheckSDKFeatureHandler")
        .function<&setRecorderHandler<&SDK::SetCheckSDKPermissionHandler, "SetCheckSDKPermissionHandler">>(
            "SetCheckSDKPermissionHandler")
        .function<
            &setRecorderHandler<&SDK::SetStartMomentsRecordingHandler, "SetStartMomentsRecordingHandler">>(
            "SetStartMomentsRecordingHandler")
        .function<
            &setRecorderHandler<&SDK::SetStopMomentsRecordingHandler, "SetStopMomentsRecordingHandler">>(
            "SetStopMomentsRecordingHandler");
}

ClassTable toskelWrapper() {
    // Lua has one value per name, so the integer overload of SetEvent keeps the plain name and the
    // enum overload gets the suffix _2.
    return Class<ToskelWrapper>()
        .function<&ToskelWrapper::Init>("Init")
        .function<&ToskelWrapper::SetUserName>("SetUserName")
        .function<overload<SetEvent<int>>(&ToskelWrapper::SetEvent)>("SetEvent")
        .function<overload<SetEvent<ToskelWrapper::ToskelEventItem>>(&ToskelWrapper::SetEvent)>("SetEvent_2")
        .function<&ToskelWrapper::Start>("Start")
        .function<&ToskelWrapper::End>("End")
        .function<&ToskelWrapper::GetCpuList>("GetCpuList")
        .function<&ToskelWrapper::GetMemList>("GetMemList")
        .function<&ToskelWrapper::GetFpsInfo>("GetFpsInfo")
        .function<&ToskelWrapper::GetUdpList>("GetUdpList")
        .function<&ToskelWrapper::ReportEvent>("ReportEvent");
}

} // namespace Bindings
