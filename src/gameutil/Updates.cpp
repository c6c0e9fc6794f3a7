/*
 * Tells scripts about paths, versions and the build, and lets them refresh the server directory,
 * run updates and set flags for the next start. Most functions ask the start configuration, the
 * shipped files or a manager and return at once. The directory refresh and the resource update
 * take longer, so they run as routines on KZRuntime and answer through the script's functions. The
 * directory texts are read from DirClient as it stands, so a script that needs fresh ones waits
 * for the refresh callback first.
 */
#include "files/StreamingAssetHelper.h"
#include "gameutil/GameUtil.h"
#include "host/PlatformConfig.h"
#include "host/lua/Callback.h"
#include "host/lua/EntryPoint.h"
#include "host/tasks/KZRuntime.h"
#include "net/DirClient.h"
#include "update/UpdateHelpers.h"
#include "update/flow/UpdateFlow.h"
#include "update/program/ProgramUpdateWRM.h"
#include "update/resources/Patcher.h"
#include "update/resources/ResourceUpdateViewLua.h"
#include "update/version/DirQuery.h"
#include "util/FixedText.h"

#include <fmt/format.h>
#include <random>

using LuaInterface::LuaFunction;
using LuaInterface::LuaRegistryRef;

namespace GameUtil {

namespace {

using ProgramUpdate::requiredText;
using ProgramUpdate::startConfig;

// ---- Paths, versions and the build

std::string GetAssetsPath() { return startConfig().AssetsPath; }
std::string GetAssetsPathEx(bool usePrologueRes, bool previewMode) {
    return startConfig().GetAssetPath(usePrologueRes, previewMode);
}

bool IsAutoStatPrologueRes() { return startConfig().IsFileFlagOn(StartConfig::Flag::PrologueResAutoStat); }
bool isEvaluationBuild() { return startConfig().IsEvaluation(); }
bool IsForceGuest() { return startConfig().ForceGuest; }
bool IsNoResourceUpdate() { return startConfig().IsNoResourceUpdate(); }
// The answer is fixed when the program is built; the table decides which question it answers.
template <bool Is> bool traitOfBuild() { return Is; }

std::string NewGUID() {
    // Static, so that the source of random numbers is opened once and not for each id.
    static std::random_device chance;
    const std::uint32_t a = chance(), b = chance(), c = chance(), d = chance();
    // Builds a version 4 GUID from 128 random bits. With b = 0x12345678 the second and third
    // groups are 1234 and 4678, the leading 4 being the version. The shift binds before the or: c
    // >> 18 leaves 14 bits, so the fourth group lies between 8000 and bfff, as the variant
    // demands. The last group joins 4 digits of c and 8 of d.
    return fmt::format("{:08x}-{:04x}-4{:03x}-{:04x}-{:04x}{:08x}", a, b >> 16, b & 0xFFF, 0x8000 | c >> 18,
                       c & 0xFFFF, d);
}

std::string GetBundleVersionInfo(LuaInterface::Out<std::int32_t>& code) {
    const std::string text = StreamingAssetHelper::ReadFileText("boundleversioninfo.xml").value_or("");
    // A file that is missing or empty is no error: the version is empty and the code is not set.
    if (text.empty()) return "";
    const Ref<XmlElement> root = XmlElement::Parse(text);
    // A code that is no number becomes 0. The spelling of the element names is that of the XML
    // file and has to stay.
    code.value = strToInt(requiredText(root->node, "boundle_version_code")).value_or(0);
    return requiredText(root->node, "boundle_version");
}

std::string GetProgramCurrentVersionInfo(LuaInterface::Out<std::string>& name,
                                         LuaInterface::Out<std::string>& content) {
    // The version's value is the return value, and name and content come from inside the
    // description element as further results.
    const Ref<XmlElement> root = ProgramUpdate::readShippedXml(ProgramUpdate::localVersionFile);
    const pugi::xml_node description = ProgramUpdate::requiredChild(root->node, "description");
    name.value = requiredText(description, "name");
    content.value = requiredText(description, "content");
    return requiredText(root->node, "value");
}

std::string GetBaseLocalResourceVersion() {
    return requiredText(ProgramUpdate::readShippedXml("res_base/res_base_version.xml")->node, "value");
}

std::int32_t GetLocalResourceVersion() { return PatcherSpace::Patcher::instance().loadLocalVersion().ver; }

int GetBuildSvnInfo(lua_State* L) {
    const BuildInfo& build = BuildInfo::Get();
    lua_newtable(L);
    for (const auto& [name, revision] : build.SvnVersionInfo) {
        lua_pushinteger(L, revision);
        // setfield takes the number off the stack, which leaves the table on top for the next
        // round. An entry "Res" with 1234 becomes ResSvnRevision = 1234.
        lua_setfield(L, -2, (name + "SvnRevision").c_str());
    }
    // Without a URL the field is left out, so the script reads nil and not an empty text.
    if (!build.SvnUrl.empty()) {
        LuaInterface::pushText(L, build.SvnUrl);
        lua_setfield(L, -2, "SvnUrl");
    }
    return 1;
}

// ---- The directory. This routine and the update's end with the game that has begun them.

OmbraEngine::Routine refreshDirectory(LuaRegistryRef callback) {
    co_await ProgramUpdate::GetDirInfoOnceCoroutine(false, {}, false);
    // Asked only after the wait, so the script learns whether there is directory information by
    // then.
    LuaInterface::callBack(callback, KORV::DirClient::GetInstance().HasGotInfo());
}

void RefreshDirInfo(lua_State* L) {
    // A script that passes no function still gets its refresh, with an empty reference in place of
    // the callback.
    KZRuntime::Instance()->StartRoutine(refreshDirectory(
        lua_isfunction(L, 1) ? LuaInterface::argument<LuaRegistryRef>(L, 1) : LuaRegistryRef()));
}

// One template serves the three directory texts; the member to call is fixed in the table.
template <auto Text> std::optional<std::string> directoryText() {
    return (KORV::DirClient::GetInstance().*Text)();
}

// ---- The update

void StartResourceUpdate(LuaFunction init, LuaFunction refresh, LuaFunction popMsgBox, LuaFunction allFinish,
                         bool skipUpdate) {
    // The view is shared because the routine goes on using it after this call has returned. It
    // takes over the script's four functions.
    const auto view = std::make_shared<ResourceUpdate::ResourceUpdateViewLua>(
        std::move(init), std::move(refresh), std::move(popMsgBox), std::move(allFinish));
    KZRuntime::Instance()->StartRoutine(UpdateFlow::updateResourcesForScript(skipUpdate, view));
}

OmbraEngine::SceneNode* GetGameUpdateBackgroundDialog() {
    return GameUpdateManager::Instance().GetBackgroundDialog();
}
void DestroyGameUpdateBackgroundDialog() { GameUpdateManager::Instance().DestroyBackgroundDialog(); }

void WRMCheckNeedUpdate() { ProgramUpdateWRM::CheckNeedUpdate(); }
void WRMPopup() { ProgramUpdateWRM::StartSaveUpdate(); }

// ---- Flags for the next start

bool flagArgument(lua_State* L, std::string_view function) {
    // Neither nil nor a number will do, so a forgotten argument raises an error instead of
    // silently clearing the flag.
    if (!lua_isboolean(L, 1)) raiseBare(L, fmt::format("{}: #1 param must be boolean", function));
    return lua_toboolean(L, 1);
}

// Name and flag are template arguments, so each flag gets a plain function of its own that needs
// no stored state.
template <FixedText Name, const std::string_view& Flag> void setFlag(lua_State* L) {
    startConfig().SetFileFlag(Flag, flagArgument(L, Name.view()));
}
// The name is given once and serves both the table and the error message, so the two can't drift
// apart. Its letters belong to a template argument, which lasts as long as the program.
template <FixedText Name, const std::string_view& Flag> constexpr Function flagSetter() {
    return entry<&setFlag<Name, Flag>>(Name.letters);
}

void SetRunAsNormalVersionOnVQGAFlag(lua_State* L) {
    // The argument is checked first, so a wrong one raises an error even where the flag would not
    // be set.
    const bool on = flagArgument(L, "SetRunNormalVersionOnVQGAFlag");
    const auto& isCustomised = startConfig().services.customisedAssistant;
    // The service may be unset, so it is tested before it is called. If it is unset or says no,
    // the call has no effect and the script isn't told.
    if (isCustomised && isCustomised())
        startConfig().SetFileFlag(StartConfig::Flag::RunAsNormalVersionOnVQGA, on);
}

} // namespace

Family updateFunctions() {
    using Flag = StartConfig::Flag;
    static constexpr Function all[]{
        // Scripts look the functions up by these texts, so odd spellings such as
        // get_verionFlag_AfterXCode10 have to stay.
        entry<&GetAssetsPath>("GetAssetsPath"),
        entry<&GetAssetsPathEx>("GetAssetsPathEx"),
        entry<&IsAutoStatPrologueRes>("IsAutoStatPrologueRes"),
        entry<&traitOfBuild<false>>("IsRunningInEditor"),
        entry<&NewGUID>("NewGUID"),
        entry<&GetBundleVersionInfo>("GetBundleVersionInfo"),
        entry<&GetProgramCurrentVersionInfo>("GetProgramCurrentVersionInfo"),
        entry<&GetBaseLocalResourceVersion>("GetBaseLocalResourceVersion"),
        entry<&GetLocalResourceVersion>("GetLocalResourceVersion"),
        entry<&traitOfBuild<true>>("get_verionFlag_ExtraceResBaseFixed"),
        entry<&traitOfBuild<true>>("get_verionFlag_AfterXCode10"),
        entry<&traitOfBuild<true>>("get_versionFlag_BeHurtMsgAddSkillId"),
        {"GetBuildSvnInfo", LuaInterface::LuaStatic::guarded<GetBuildSvnInfo>},
        entry<&PlatformConfig::GetSpecialRegion>("GetSpecialRegion"),
        entry<&isEvaluationBuild>("IsEvaluation"),
        entry<&IsForceGuest>("IsForceGuest"),
        entry<&IsNoResourceUpdate>("IsNoResourceUpdate"),

        entry<&RefreshDirInfo>("RefreshDirInfo"),
        entry<&directoryText<&KORV::DirClient::GetServerList>>("GetServerList"),
        entry<&directoryText<&KORV::DirClient::GetVersion>>("GetDirVersion"),
        entry<&directoryText<&KORV::DirClient::GetVersionList>>("GetDirVersionList"),

        entry<&StartResourceUpdate>("StartResourceUpdate"),
        entry<&GetGameUpdateBackgroundDialog>("GetGameUpdateBackgroundDialog"),
        entry<&DestroyGameUpdateBackgroundDialog>("DestroyGameUpdateBackgroundDialog"),
        entry<&WRMCheckNeedUpdate>("WRMCheckNeedUpdate"),
        entry<&WRMPopup>("WRMPopup"),

        flagSetter<"SetGameResReadyFlag", Flag::PrologueGameResReady>(),
        flagSetter<"SetForceShowPrologueFlag", Flag::ForceShowPrologue>(),
        flagSetter<"SetOrvelResLoadStatFlag", Flag::OrvelFileLoadStats>(),
        flagSetter<"SetPrologueDevModeFlag", Flag::PrologueDevMode>(),
        flagSetter<"SetGameRestartedFlag", Flag::GameRestarted>(),
        entry<&SetRunAsNormalVersionOnVQGAFlag>("SetRunAsNormalVersionOnVQGAFlag"),
    };
    return all;
}

} // namespace GameUtil
