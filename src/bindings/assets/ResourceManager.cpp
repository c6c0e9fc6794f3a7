#include "assets/ResourceManager.h"

#include "assets/ResourceLog.h"
#include "bindings/Via.h"
#include "host/lua/Class.h"

using namespace AssetUtility;
using namespace LuaInterface;

namespace Bindings {

namespace {

using Manager = ResourceManager;
template <auto Member> constexpr auto ofManager = via<&Manager::Instance, Member>;
template <auto Member> constexpr auto ofLog = via<&ResourceLog::Instance, Member>;
template <auto Field> constexpr auto get = getterOf<Field, &Manager::Instance>;
template <auto Field> constexpr auto set = setterOf<Field, &Manager::Instance>;

template <auto Member> auto withPath(std::optional<std::string_view> path) {
    return (Manager::Instance().*Member)(path ? *path : throw ArgumentNullException("path"));
}

void SetLogLevel(int level) {
    ResourceLog::Instance().SetLogLevel(static_cast<ResourceLog::LogLevel>(level));
}
int GetAllManualResInfo(lua_State* L) { return Manager::Instance().GetAllManualResInfoForLua(L); }

} // namespace

ClassTable resourceManager() {
    return Class<Manager>()
        .staticProperty<get<&Manager::DoDeleteUnusedAssetCache>, set<&Manager::DoDeleteUnusedAssetCache>>(
            "DoDeleteUnusedAssetCache")
        .staticProperty<get<&Manager::LargePrefabBundleSize>, set<&Manager::LargePrefabBundleSize>>(
            "LargePrefabBundleSize")
        .staticProperty<get<&Manager::LargeMergedPrefabBundleFileSize>,
                        set<&Manager::LargeMergedPrefabBundleFileSize>>("LargeMergedPrefabBundleFileSize")
        .staticField<&ResourceLog::LogBeforeLoadAssetsEnabled>("LogBeforeLoadAssetsEnabled")
        .staticField<&ResourceLog::LogAfterLoadAssetsEnabled>("LogAfterLoadAssetsEnabled")
        .staticField<&ResourceLog::LogBeforeUnloadAssetsEnabled>("LogBeforeUnloadAssetsEnabled")
        .staticField<&ResourceLog::LogAfterUnloadAssetsEnabled>("LogAfterUnloadAssetsEnabled")
        .staticField<&ResourceLog::LogAfterFxLoadEnabled>("LogAfterFxLoadEnabled")
        .function<&withPath<&Manager::AddDonotReleaseResPath>>("AddDonotReleaseResPath")
        .function<&withPath<&Manager::AddDonotReleaseBundlePath>>("AddDonotReleaseBundlePath")
        .function<ofManager<&Manager::AddPathOverride>>("AddPathOverride")
        .function<&SetLogLevel>("SetLogLevel")
        .function<ofLog<&ResourceLog::EnableLogPrint>>("EnableLogPrint")
        .function<ofLog<&ResourceLog::GetLog>>("GetLog")
        .function<ofManager<&Manager::GetAllLoadingResources>>("GetAllLoadingResources")
        .function<&withPath<&Manager::GetUseGCDependencies>>("GetUseGCDependencies")
        .function<ofManager<&Manager::GetResInfoById>>("GetResInfoById")
        .function<ofManager<&Manager::GetAllCachedBundles>>("GetAllCachedBundles")
        .function<ofManager<&Manager::GetAllCachedAssets>>("GetAllCachedAssets")
        .function<ofManager<&Manager::GetAllResources>>("GetAllResources")
        .function<ofManager<&Manager::GetAllManualResources>>("GetAllManualResources")
        .function<ofManager<&Manager::GetAllUseGCResources>>("GetAllUseGCResources")
        .function<ofManager<&Manager::ForceUseGC>>("ForceUseGC")
        .function<ofManager<&Manager::SearchInstanceID>>("SearchInstanceID")
        .function<&withPath<&Manager::LoadAssetBundleRaw>>("LoadAssetBundleRaw")
        .function<&withPath<&Manager::RemoveAssetCache>>("RemoveAssetCache")
        .function<ofManager<&Manager::ReleaseCopiableAssets>>("ReleaseCopiableAssets")
        .raw<&GetAllManualResInfo>("GetAllManualResInfo", true);
}

} // namespace Bindings
