/*
 * Gives scripts the loader settings, the loading and releasing of assets, and the pool of
 * instances. A load takes its path through checkAndUnifyPath, fills in the options that the script
 * left out and goes to ResourceManager. Manual loads also give the script a resource id, which the
 * manual release and duplicate functions take. An asynchronous load answers later through
 * tellScript, a synchronous one through its return values. The default options are state shared by
 * the setters and asyncLoad.
 */
#include "assets/FileLoader.h"
#include "assets/ResCacheMan.h"
#include "assets/ResourceManager.h"
#include "engine/Engine.h"
#include "files/AFileWrapper.h"
#include "gameutil/GameUtil.h"
#include "host/StopGameCleaner.h"
#include "host/lua/Callback.h"
#include "host/lua/EntryPoint.h"

#include <fmt/format.h>

using namespace AssetUtility;
using namespace LuaInterface;
using OmbraEngine::EngineObject;
using OmbraEngine::Log;

namespace GameUtil {

namespace {

// Turns a member of the one manager into a free function that the table can list. The argument
// types are written out there, since nothing at that place lets the compiler deduce them.
template <auto Member, class... A> auto ofManager(A... arguments) {
    return (ResourceManager::Instance().*Member)(arguments...);
}

// ---- Settings

ResLoadOptions defaults;
// The variable exists for its initialiser, which registers the reset at program start. Without it
// the defaults that one game's scripts have set would carry over into the next.
const bool registered = StopGameCleaner::Register([] { defaults = {}; });

// Takes effect for later asynchronous loads, and there only where the script passes no boolean of
// its own.
void SetDefaultSyncIO(bool on) { defaults.syncIO = on; }
void SetDefaultCreateImmidiate(bool on) { defaults.createImmediate = on; }
void SetLoadTimeLimit(Unchecked<float> seconds) { TaskQueue::Instance().setTaskTimeLimit(seconds); }
void SetCreateImmidiateThreshold(Unchecked<int> bytes) { ResourceLoader::CreateImmidiateThreshold = bytes; }

void SetSmallBundleLoadFromMemory(bool on, Unchecked<int> bytes) {
    ResourceLoader::SmallBundleLoadFromMemory = on;
    ResourceLoader::SmallBundleLoadFromMemorySize = bytes;
}

void SetFileLoaderLowPriority(bool low) {
    FileLoader::SetThreadPriority(low ? ThreadPool::Priority::BelowNormal : ThreadPool::Priority::Normal);
}

// ---- Loads

bool switchAt(lua_State* L, int index, bool otherwise) {
    // Only a real boolean counts. Lua would take 0 or a string for true, but here they give the
    // default, as nil does.
    return lua_isboolean(L, index) ? lua_toboolean(L, index) : otherwise;
}

void warn(lua_State* L, std::string_view text) { Log::warning(LuaStatic::GetTraceBack(L, text)); }

void checkExtension(lua_State* L, const std::string& path) {
    // This is a hint and stops nothing: "a.png" is warned about and then loaded like any other
    // path.
    if (!path.ends_with(".ombext")) warn(L, "Probably wrong resource path: " + path);
}

// Without an id the load was not a manual one.
void tellScript(LuaRegistryRef& callback, const std::string& path, std::optional<int> resId,
                EngineObject* asset) {
    // Without a callback the load ends silently, even if the asset is missing.
    if (!callback.hasValue()) return;
    wLua::L->protect([&](lua_State* L) {
        // The function has to be on the stack before its reference is given up, else it could be
        // collected before the call. Giving up the reference also means that a callback is called
        // once.
        callback.PushValue(L);
        callback.Unref();
        // An empty optional compares unequal to 0, so a load that is not manual always warns about
        // a missing asset. A manual load warns with an id of 5, say, but not with 0.
        if (!asset && resId != 0) {
            lua_pushvalue(L, -1);
            Log::warning(fmt::format("LuaAsyncLoadResource failed to load: {}, cb: {}", path,
                                     wLua::L->GetFunctionInfo()));
        }
        // The call consumes this copy together with its arguments, and the function itself stays
        // below it.
        lua_pushvalue(L, -1);
        // The id goes before the asset, and the count given to the call must match: 2 for a manual
        // load, 1 otherwise. A null asset is still pushed, to keep its place.
        if (resId) lua_pushinteger(L, *resId);
        LuaStatic::AddSceneNode2Lua(L, asset);
        if (!wLua::L->PCallWithFunctionInfo(resId ? 2 : 1, 0))
            Log::error(fmt::format("LuaError: {}", textAt(L, -1)));
    });
}

// (path, callback, clearBundle, syncIO, createImmediate, priority): the id of a manual load
template <bool manually> int asyncLoad(lua_State* L) {
    const std::string path = AFileWrapper::checkAndUnifyPath(L, 1);
    // The load goes on after this. An empty path gets a second warning from checkExtension.
    if (path.empty()) warn(L, "AsyncLoad path is empty");
    checkExtension(L, path);
    // The lambdas below are copied and const, while tellScript has to change the reference.
    // Sharing it by pointer gives all copies the same one, so it is released once.
    const auto callback = std::make_shared<LuaRegistryRef>(LuaValue<LuaFunction>::read(L, 2));
    // Cleaning up is the default, so a script has to pass false to keep the bundle.
    const bool clearBundle = switchAt(L, 3, true);
    // The defaults are read at the time of the call, and a later change doesn't touch a load that
    // is under way.
    const ResLoadOptions options{switchAt(L, 4, defaults.syncIO), switchAt(L, 5, defaults.createImmediate),
                                 lua_isnoneornil(L, 6) ? defaults.priority
                                                       : LuaValue<TaskQueuePriority>::read(L, 6)};

    ResourceManager& manager = ResourceManager::Instance();
    // The two kinds of load take callbacks of different signatures, so the unused branch must not
    // be compiled.
    if constexpr (manually) {
        const auto tell = [=](int resId, EngineObject* asset) { tellScript(*callback, path, resId, asset); };
        lua_pushinteger(L, clearBundle ? manager.AsyncLoadResourceManuallyAndCleanUp(path, options, tell)
                                       : manager.AsyncLoadResourceManually(path, options, tell));
    } else {
        const auto tell = [=](EngineObject* asset) { tellScript(*callback, path, std::nullopt, asset); };
        clearBundle ? manager.AsyncLoadResourceAndCleanUp(path, options, tell)
                    : manager.AsyncLoadResource(path, options, tell);
    }
    // Only the manual variant has pushed something, its id.
    return manually ? 1 : 0;
}

// (path, clearBundle): the id of a manual load, the asset, and whether the load has ended
template <bool manually> int syncLoad(lua_State* L) {
    const std::string path = AFileWrapper::checkAndUnifyPath(L, 1);
    checkExtension(L, path);
    // SyncLoad(path) takes LoadResourceAndCleanUp, while SyncLoadManually(path, false) takes
    // LoadResourceManually.
    const auto load = switchAt(L, 2, true) ? (manually ? &ResourceManager::LoadResourceManuallyAndCleanUp
                                                       : &ResourceManager::LoadResourceAndCleanUp)
                                           : (manually ? &ResourceManager::LoadResourceManually
                                                       : &ResourceManager::LoadResource);
    // The result owns the asset and stays in scope until the asset has been handed to Lua.
    const ResourceManager::Loaded loaded = (ResourceManager::Instance().*load)(path);
    // Only a finished load without an asset is a failure. One that has not finished gives no
    // warning, and the script sees false as its last result.
    if (loaded.finished && !loaded.asset) warn(L, "LuaSyncLoadResource failed to load: " + path);
    if (manually) lua_pushinteger(L, loaded.resId);
    LuaStatic::AddSceneNode2Lua(L, loaded.asset.get());
    lua_pushboolean(L, loaded.finished);
    return manually ? 3 : 2;
}

// ---- Releases

void AddDonotReleaseResPath(lua_State* L) {
    // The path is unified as in the loads, so that both name a resource in the same way.
    ResourceManager::Instance().AddDonotReleaseResPath(AFileWrapper::checkAndUnifyPath(L, 1));
}

void ReleaseAll() { entryPoint().SetReleaseAllFlag(); }

// The callback is taken by value because the coroutine lives on after its caller has returned, and
// it is called without arguments. The operation is held in a local across the wait for the same
// reason.
OmbraEngine::Routine sweep(LuaRegistryRef callback) {
    const Ref<OmbraEngine::AsyncOperation> sweeping =
        OmbraEngine::Engine::current().resources.UnloadUnusedAssets();
    co_await OmbraEngine::finished(*sweeping);
    callBack(callback);
}

void UnloadUnusedAssets(lua_State* L) { // the last argument, if it is a function, hears of the end
    // Index -1 is not valid on an empty stack, hence the test of the count first.
    const bool hasCallback = lua_gettop(L) > 0 && lua_isfunction(L, -1);
    // CreateRef gets no index, which is why the function must be the last argument, on top of the
    // stack.
    entryPoint().StartRoutine(sweep(hasCallback ? LuaRegistryRef::CreateRef(L) : LuaRegistryRef()));
}

// ---- The pool of instances

// (path): the object, its resource id and its extra data
int FindResCache(lua_State* L) {
    const std::string path = AFileWrapper::checkAndUnifyPath(L, 1);
    // A miss becomes an empty entry, so the script receives three values in either case and has to
    // look at the object.
    const ResCacheMan::Entry entry =
        ResCacheMan::Instance().FindResCache(path).value_or(ResCacheMan::Entry());
    LuaStatic::AddSceneNode2Lua(L, entry.res.get());
    lua_pushinteger(L, entry.resId);
    lua_pushinteger(L, entry.extraData);
    return 3;
}

// (path, object, resource id, extra data, destroy function)
int AddResCache(lua_State* L) {
    // Pads missing arguments with nil and drops surplus ones, so that the indices up to 5 can all
    // be read.
    lua_settop(L, 5);
    // Resource id and extra data may be left out and are then 0; any other value goes through the
    // usual reading.
    const auto numberAt = [L](int index) { return lua_isnil(L, index) ? 0 : LuaValue<int>::read(L, index); };
    ResCacheMan::Instance().AddResCache({AFileWrapper::checkAndUnifyPath(L, 1),
                                         LuaStatic::CheckObj<EngineObject>(L, 2), numberAt(3), numberAt(4),
                                         LuaValue<LuaRegistryRef>::read(L, 5)});
    return 0;
}

void RemoveAllResCache() { ResCacheMan::Instance().RemoveAll(); }
int GetResCacheCount() { return ResCacheMan::Instance().CacheCount(); }
void SetMaxResCacheCount(Unchecked<int> count) { ResCacheMan::Instance().max_cache_count = count; }
void SetMaxResCacheTime(Unchecked<float> seconds) { ResCacheMan::Instance().max_cache_time = seconds; }

} // namespace

Family resourceFunctions() {
    static constexpr Function all[]{
        // The names are the scripts' and need not be those of the code: ClearResourceCache runs
        // UnloadAllResources, and EnableIOLog runs FileLoader::EnableLog.
        entry<&SetDefaultSyncIO>("SetDefaultSyncIO"),
        entry<&SetDefaultCreateImmidiate>("SetDefaultCreateImmidiate"),
        entry<&SetLoadTimeLimit>("SetLoadTimeLimit"),
        entry<&SetCreateImmidiateThreshold>("SetCreateImmidiateThreshold"),
        entry<&SetSmallBundleLoadFromMemory>("SetSmallBundleLoadFromMemory"),
        entry<&SetFileLoaderLowPriority>("SetFileLoaderLowPriority"),
        entry<&FileLoader::EnableLog>("EnableIOLog"),
        entry<&FileLoader::GetLog>("GetIOLog"),

        {"AsyncLoad", LuaStatic::guarded<asyncLoad<false>>},
        {"AsyncLoadManually", LuaStatic::guarded<asyncLoad<true>>},
        {"SyncLoad", LuaStatic::guarded<syncLoad<false>>},
        {"SyncLoadManually", LuaStatic::guarded<syncLoad<true>>},

        entry<&ofManager<&ResourceManager::AsyncReleaseResourceManually, int>>("AsyncReleaseManually"),
        entry<&ofManager<&ResourceManager::ReleaseCopiableResourceManually, int>>(
            "ReleaseCopiableResourceManually"),
        entry<&ofManager<&ResourceManager::DuplicateResourceManually, int>>("DuplicateResourceManually"),
        entry<&ofManager<&ResourceManager::UnloadAllResources>>("ClearResourceCache"),
        entry<&AddDonotReleaseResPath>("AddDonotReleaseResPath"),
        entry<&ofManager<&ResourceManager::UnloadUsedAssetBundles>>("UnloadUsedAssetBundles"),
        entry<&ReleaseAll>("ReleaseAll"),
        entry<&UnloadUnusedAssets>("UnloadUnusedAssets"),

        {"FindResCache", LuaStatic::guarded<FindResCache>},
        {"AddResCache", LuaStatic::guarded<AddResCache>},
        entry<&RemoveAllResCache>("RemoveAllResCache"),
        entry<&GetResCacheCount>("GetResCacheCount"),
        entry<&SetMaxResCacheCount>("SetMaxResCacheCount"),
        entry<&SetMaxResCacheTime>("SetMaxResCacheTime"),
    };
    return all;
}

} // namespace GameUtil
