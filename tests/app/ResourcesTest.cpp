/*
 * Loads, pools and releases asset bundles through Lua and checks what the scripts get to see of
 * it. The tests write a lamp bundle and the wood bundle it depends on, start a game whose
 * callbacks do next to nothing, and then send it chunks through run, await and check. An
 * asynchronous load answers by calling the Lua function keep, which stores its arguments in the
 * global got, where the next chunk reads them. Globals such as template, clone, id and gone carry
 * over from chunk to chunk, so the order of the chunks matters.
 */
#include "tests/support/GameTest.h"

#include "app/Lists.h"
#include "assets/BundlePacking.h"
#include "assets/ResourceManager.h"
#include "engine/TextAsset.h"
#include "engine/graphics/Material.h"
#include "native/Package.h"
#include "tests/support/Pairs.h"

#include <thread>

namespace {

// The lamp refers to the material by its alias bark, while scripts see its name, Bark. The bytes
// attribute names a file that has to be written next to the bundle.
constexpr std::string_view wood = R"(<bundle name="wood">
  <asset class="Material" as="bark" name="Bark" shaderName="Default/Surface"/>
  <asset class="TextAsset" name="notes" bytes="notes.txt"/>
</bundle>)";

// The prefix in wood/bark is the name given in the depends element, not a path. The bone refers to
// the alias bulb, which is declared only further down, in the child, so a loader has to resolve
// references after it has read the whole node. Layer 12, height 2 and sorting order 7 are read
// back from the clone.
constexpr std::string_view lamp = R"(<bundle name="lamps">
  <depends name="wood" path="Models/wood.ombext"/>
  <asset class="SceneNode" name="Lamp" layer="12">
    <component class="Transform" localPosition="0 2 0"/>
    <component class="SkinnedMeshRenderer" sharedMaterial="wood/bark" sortingOrder="7">
      <bones><item value="bulb"/></bones>
    </component>
    <child name="Bulb"><component class="Transform" as="bulb"/></child>
  </asset>
</bundle>)";

// keep counts its arguments with select, because the length of a table doesn't tell trailing nils:
// a callback given a single nil yields n = 1. The text from FormatFunctionInfo turns up in logged
// messages, where the tests look for it.
constexpr const char* resourceScript = R"(
    local function nothing() end
    EarlyTickGame, TickGame, LateTickGame, ReleaseGame, OnApplicationQuit = nothing, nothing, nothing, nothing, nothing
    function GetGameDataSendFilter() return {} end
    function FormatFunctionInfo() return 'the callback' end
    function StartGame() GameUtil.SetLoadTimeLimit(1000) end
    function keep(...) got = {n = select('#', ...), ...} end
    function node(name) return SceneNode.SceneNode(name) end
    return function() return true end)";

class ResourcesTest : public GameTest {
protected:
    void startWithLooseBundles() {
        write("assets/Models/lamp.ombext", lamp);
        write("assets/Models/wood.ombext", wood);
        write("assets/Models/notes.txt", "Oil it.");
        start({{"preload", resourceScript}});
    }
    // Runs the chunk, and plays until `keep` has been called.
    void await(const std::string& chunk) {
        // got is cleared before the chunk and not after it, since the callback may already run
        // inside the call, and its answer would be lost.
        ASSERT_EQ(run("got = nil " + chunk), "");
        // The deadline keeps a callback that never comes from hanging the test. Running into it
        // isn't a failure here: got is then still nil, and the caller's next check has to notice.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (run("return got") == "nil" && std::chrono::steady_clock::now() < end)
            frame(), std::this_thread::yield();
    }
};

TEST_F(ResourcesTest, ABundleIsLoadedClonedPooledAndReleased) {
    write("shipped/entrypoint/standard.xml",
          "<entry SkipMovie='True' SkipPrologue='True' RelativeAssetsPath='./assets'/>");
    std::filesystem::create_directories(folder / "assets/package");
    for (const char* name : {"3rd", "arts", "configs", "data", "lua", "maps", "models", "scenes", "shaders",
                             "sound", "surfaces"})
        OrvelMobile::Package::create(folder / "assets/package" / (name + std::string(".png")));
    {
        // The package is flushed and its object destroyed at the end of this block, before the
        // game starts.
        OrvelMobile::Package models(folder / "assets/package/models.png");
        // The last lambda supplies the content for any bytes attribute, the same text as in the
        // loose notes.txt, so that loose and packed bundles hold the same.
        const auto packed = [](std::string_view text) {
            return AssetUtility::packBundle(text, OmbraEngine::StoredClasses(Lists::storedClasses()),
                                            [](auto&) { return "Oil it."; });
        };
        for (const auto& [name, text] : {std::pair{"lamp.ombext", lamp}, {"wood.ombext", wood}}) {
            models.add(std::string("stored/") + name, packed(text), false);
            models.add(std::string("deflated/") + name, packed(text));
        }
        models.flush();
    }

    startWithLooseBundles();
    // The same checks run against the loose files, where the override maps models/ to itself, and
    // then against the two folders inside the package.
    for (const std::string where : {"models/", "models/stored/", "models/deflated/"}) {
        SCOPED_TRACE(where);
        run("ResourceManager.AddPathOverride('models/', '" + where + "')");
        // After C++ and Lua have undone their escapes the path is Models\Lamp.ombext. The reports
        // below call it models/lamp.ombext, so case and kind of slash make no difference.
        await("id = GameUtil.AsyncLoadManually('Models\\\\Lamp.ombext', keep)");
        // The bone must be the clone's own child, not the template's. FindResCache takes the
        // object out of the pool: the first call gives the clone, id 1 and the extra value 5, the
        // second nil, 0, 0. A clone that was taken out still hangs below ResCacheRoot. The last
        // entry puts it back with a function that marks its end.
        check({
            {"template = got[2] return id, got[1], template:get_name()", "1, 1, Lamp"},
            {"clone = template:Instantiate() skin = clone:GetComponent('SkinnedMeshRenderer') bark = "
             "skin:get_sharedMaterial() "
             "return clone:get_layer(), (select(2, clone:expand_get_localPosition())), "
             "skin:get_sortingOrder(), bark:get_name()",
             "12, 2, 7, Bark"},
            {"return skin:get_bones()[1] == clone:get_transform():GetChild(0)", "true"},
            {"local byPath, byId = ResourceManager.GetAllManualResInfo() "
             "return byId[1].path, byPath[byId[1].path][byId[1].bundleId].deps['models/wood.ombext'], "
             "unpack(byPath['models/wood.ombext'][3].assets)",
             "models/lamp.ombext, 3, Material, TextAsset"},
            {"GameUtil.AddResCache('LAMP', clone, id, 5, error) clone, id, extra = "
             "GameUtil.FindResCache('lamp') "
             "return id, extra, clone:get_transform():get_parent():get_name(), GameUtil.FindResCache('lamp')",
             "1, 5, ResCacheRoot, nil, 0, 0"},
            {"GameUtil.AddResCache('lamp', clone, id, 0, function() expired = true end)", ""},
        });
        // After 99 frames the pooled clone still exists and keeps the template alive, although no
        // bundle is cached any more.
        play(99);
        check({{"return expired, ResourceManager.GetAllCachedBundles(), template:get_name()",
                "nil, count: 0\n, Lamp"}});
        // After 32 more, 131 in all, the clone has expired. With it go the template and the
        // material from the other bundle, which scripts see as Equals(nil).
        play(32);
        check({
            {"return expired, GameUtil.GetResCacheCount(), ResourceManager.GetAllResources()",
             "true, 0, count: 0\n"},
            {"return template:Equals(nil), bark:Equals(nil), skin:Equals(nil)", "true, true, true"},
        });
        EXPECT_FALSE(logged("LuaError") || logged("bundle \"") || logged("Failed"));
        // The next round needs a fresh game: it expects id 1 again, and expired to be nil at
        // first.
        application->RestartGame();
        playUntilStarted();
    }
}

TEST_F(ResourcesTest, ScriptsHearOfWhatGoesWrong) {
    startWithLooseBundles();
    // Even an empty path gets its callback, with exactly one argument, nil.
    await("GameUtil.AsyncLoad('', keep)");
    check({{"return got.n, got[1]", "1, nil"}});
    EXPECT_TRUE(logged("AsyncLoad path is empty") && logged("Probably wrong resource path: ") &&
                logged("LuaAsyncLoadResource failed to load: , cb: the callback"));

    log.clear();
    // The id goes straight from the load to the release, so the load is given up while under way.
    // The callback still comes, with 0 and nil, and nothing is logged.
    await("GameUtil.AsyncReleaseManually(GameUtil.AsyncLoadManually('models/lamp.ombext', keep))");
    check({{"return got[1], got[2]", "0, nil"}});
    EXPECT_TRUE(log.empty()) << log[0];

    // An entry with error expects the chunk to fail with that text. Priorities run from 0 to 3, so
    // 4 is refused. The count of 0 loading resources shows that the refused calls left no load
    // behind.
    check({
        {"return GameUtil.SyncLoadManually('none.ombext')", "-1, nil, true"},
        {"GameUtil.AsyncLoad('models/wood.ombext', keep, true, true, true, 4)",
         "invalid priority '4' (expect 0 <= priority < 4)", error},
        {"GameUtil.AsyncLoad('models/wood.ombext', 3)", "function expected", error},
        {"GameUtil.AsyncLoad(3, keep)", "string expected", error},
        {"return ResourceManager.GetAllLoadingResources()", "count: 0\n"},
        {"GameUtil.AddResCache('a', {})", "bad argument #2", error},
        {"ResourceManager.RemoveAssetCache(nil)", "ArgumentNullException", error},
        {"ResourceManager.GetUseGCDependencies('a')", "KeyNotFoundException", error},
        {"return ResourceManager.LoadAssetBundleRaw('a'), "
         "ResourceManager.LoadAssetBundleRaw('Models/wood.ombext'):get_name()",
         "nil, wood"},
        // At the highest priority the callback runs inside the call, even that of a coroutine.
        {"GameUtil.SetDefaultSyncIO(true) GameUtil.SetDefaultCreateImmidiate(true) return "
         "coroutine.wrap(function() "
         "return GameUtil.AsyncLoadManually('models/wood.ombext', function() error('oops') end, nil, nil, "
         "nil, 3) > 0 end)()",
         "true"},
    });
    // The error in the callback was logged and not raised in the caller, which still got its id.
    EXPECT_TRUE(logged("LuaSyncLoadResource failed to load: none.ombext") && logged("oops") &&
                logged("\ncallback: the callback"));
    EXPECT_EQ(run(eachPair(AssetUtility::ResourceManager::Type, "ResourceManager")), "");
}

TEST_F(ResourcesTest, TheLogAndTheReportsFollowALoadWithoutAnId) {
    startWithLooseBundles();
    // The first gsub strips frame and time from each line, the second cuts everything from a colon
    // to the end of the line, so only the names of the steps are compared. The outer parentheses
    // drop gsub's second result, the number of replacements.
    check({
        {"ResourceManager.SetLogLevel(2) wood = GameUtil.SyncLoad('models/wood.ombext', false) "
         "ResourceManager.SetLogLevel(0) "
         "return (ResourceManager.GetLog():gsub('F%d+, T%S+: ', ''):gsub(': [^\\n]*', ''))",
         "===========Reslog==========\nload top level resource with no cache\nLoadAssetBundle "
         "begin\nCreateFromMemoryImmediate\n"
         "LoadAssetBundle finish\nLoadAsset begin\nLoadAsset finish\nLoadAsset finish\nLoadRes\n"
         "total load time\ntotal async load time\ntotal CreateFromMemoryImmediate time\n"},
        {"id, lamp = GameUtil.SyncLoadManually('models/lamp.ombext') "
         "return ResourceManager.GetUseGCDependencies('models/lamp.ombext'), "
         "ResourceManager.GetAllManualResources(true)",
         "models/wood.ombext\n, count: 1\nmodels/lamp.ombext\n"},
        {"return ResourceManager.SearchInstanceID(lamp:GetInstanceID()), "
         "(GameUtil.SyncLoadManually('models/lamp.ombext'))",
         "models/lamp.ombext, 0"},
        {"ResourceManager.GetResInfoById(id)", "garbage-collected", error},
    });
    // The lamp has to be let go and collected in Lua first, or the script's reference could keep
    // it. wood stays in its global, and its bundle stays listed.
    await("lamp = nil collectgarbage() GameUtil.UnloadUnusedAssets(keep)");
    check({{"return ResourceManager.GetAllUseGCResources(true)", "count: 1\nmodels/wood.ombext\n"}});

    run("GameUtil.ReleaseAll()");
    play(2);
    // The wood bundle holds one TextAsset and one Material. Both must be gone, although the Lua
    // global wood was never cleared.
    EXPECT_TRUE(OmbraEngine::EngineObject::FindObjectsOfTypeAll(&OmbraEngine::TextAsset::Type).empty());
    EXPECT_TRUE(OmbraEngine::EngineObject::FindObjectsOfTypeAll(&OmbraEngine::Material::Type).empty());
}

TEST_F(ResourcesTest, AFullPoolMakesRoomAndItsDestroyFunctionsMayUseIt) {
    startWithLooseBundles();
    // Each object is known by its number n: add stores it as the extra value, take gets it back,
    // or 0 if there is none, and gone collects the numbers in the order of destruction.
    run("function add(path, n, after) GameUtil.AddResCache(path, node(path), 0, n, function() gone = gone .. "
        "n if after then after() end end) end "
        "function take(path) return select(3, GameUtil.FindResCache(path)) end gone = '' "
        "GameUtil.SetMaxResCacheCount(3)");
    // With room for three, adding 4 under b destroys 2, the oldest of that path, though 1 is
    // older; adding 5 under c then destroys 1. With a maximum of 0 the newcomer still gets in: 6
    // drives out 5. Adding 8 destroys 6, whose function adds 7 meanwhile, so two remain.
    // Destroying 7 calls RemoveAllResCache from within RemoveAllResCache, and still each number
    // appears once.
    check({
        {"add('a', 1) add('b', 2) add('b', 3) add('b', 4) add('c', 5) return gone, take('b'), take('b'), "
         "take('b')",
         "21, 3, 4, 0"},
        {"GameUtil.SetMaxResCacheCount(0) add('d', 6, function() add('d', 7, GameUtil.RemoveAllResCache) "
         "end) return gone",
         "215"},
        {"add('d', 8) return gone, GameUtil.GetResCacheCount()", "2156, 2"},
        {"GameUtil.RemoveAllResCache() return gone, GameUtil.GetResCacheCount()", "215678, 0"},
        {"GameUtil.SetMaxResCacheTime(-1) function again() add('e', 9, again) end again()", ""},
    });
    play(30);
    // In 30 frames 9 was destroyed once, though its function adds a new one right away. With the
    // global again set to nil, the next e is added without a function, which ends the chain.
    // Stopping the game must still run the function of f.
    check({{"return gone", "2156789"}, {"add('f', 0, function() print 'cleared' end) again = nil", ""}});
    application->StopGame();
    play(2);
    EXPECT_TRUE(logged("LUA: cleared"));
}

} // namespace
