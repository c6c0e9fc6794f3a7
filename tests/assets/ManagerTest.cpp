/*
 * Plays scripted games against ResourceManager and compares what happens with an expected list of
 * events. The manager's source is replaced by functions that build small bundles in memory from a
 * table, and an asynchronous read stays open until a test gives its answer, which fixes the order
 * in which loads meet. Things that are made or destroyed, log entries and callbacks append to one
 * shared list. Most of the behaviour stands in a table of scenarios; the tests after it deal with
 * large templates, time limits, deep dependencies, failing callbacks and the age at which bundles
 * are dropped.
 */
#include "assets/ResourceManager.h"
#include "engine/graphics/Sprite.h"
#include "host/StopGameCleaner.h"
#include "host/tasks/MainThreadTask.h"
#include "tests/support/Bundle.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <regex>
#include <thread>

using namespace AssetUtility;
using namespace OmbraEngine;
using Special = KZAssetBundleHeader::BundleSpecialType;

namespace {

// Written by the things, the log sink and the callbacks alike, so that the order between them can
// be tested. A step clears it first; tests that use act directly have to clear it themselves.
std::vector<std::string> events;

// An asset that reports its own making and its end, which shows when a bundle's contents really
// come to life and when the last holder has let go.
struct Thing final : EngineObject {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    // Makes creation slow enough for a frame's time limit to matter. It is static, so a test that
    // sets it has to put it back.
    static inline std::chrono::milliseconds timeToMake{0};
    void OnLoaded() override {
        std::this_thread::sleep_for(timeToMake);
        events.push_back("made " + *name());
    }
    void die() override {
        events.push_back("gone " + *name());
        EngineObject::die();
    }
};
// Defined outside the class because describe needs the complete type. constinit has it ready
// before any dynamic initialization runs.
constinit TypeInfo Thing::Type{describe<Thing, EngineObject>("Test.Thing")};

// A bundle holds one thing of its name, unless it says otherwise.
struct Script {
    // Paths as they would stand in the bundle's header. They may differ in case from the table's
    // keys, as "Wood" does, or name a bundle that does not exist.
    std::vector<std::string> dependencies;
    // Goes in front of the Thing, and the first asset is the one that a load hands out: bed
    // answers with its SceneNode, and odd fails because its first asset has an unknown class,
    // although its Thing is made.
    std::string firstAssets;
    Special special = Special::None;
    int options = 0;
    bool onDisk = false; // its assets take frames
};
// "none" is left out on purpose, so that ruin has a dependency that cannot be loaded. hen and egg
// need each other and self needs itself, which makes circles of two and of one. medals reaches
// pictures only through album.
const std::map<std::string, Script> bundles{
    {"wood", {}},
    {"patch/wood", {}},
    {"iron", {}},
    {"chair", {{"Wood"}}},
    {"table", {{"wood", "iron"}}},
    {"room", {{"chair", "table"}}},
    {"ruin", {{"none", "wood"}}},
    {"hen", {{"egg"}}},
    {"egg", {{"hen"}}},
    {"self", {{"self"}}},
    {"bed", {{"wood"}, "<asset class='SceneNode'/>"}},
    {"odd", {{}, "<asset class='Unknown'/>"}},
    {"icons", {{}, "<asset class='Sprite' texture='t'/><asset class='Texture2D' as='t'/>", Special::Atlas}},
    {"sky", {{"wood"}, "", Special::Texture}},
    {"world", {{"sky", "iron"}}},
    {"pictures", {{}, "<asset class='Texture2D' as='t'/>"}},
    {"badges", {{"pictures"}, "<asset class='Sprite' texture='pictures/t'/>", Special::Atlas}},
    {"album", {{"pictures"}}},
    {"medals", {{"album"}, "<asset class='Sprite' texture='pictures/t'/>"}},
    {"font", {.options = KZAssetBundleHeader::DonotReleaseRes}},
    {"slow", {.onDisk = true}},
    {"town.prefab.ombext", {.dependencies = {"wood"}, .onDisk = true}},
};

class ManagerTest : public testing::Test {
protected:
    ManagerTest() {
        // The brackets tell a log entry from the other events.
        Log::setSink([](const LogEntry& entry) { events.push_back('[' + entry.text + ']'); });
        MainThreadTask::Init();
    }
    ~ManagerTest() override {
        StopGameCleaner::ClearAll();
        pending.clear();
        Log::setSink(nullptr);
    }

    // Has to run again after each StopGameCleaner::ClearAll, before the manager is used with the
    // test's source. A test that wants its own source.load must set it after this call, which
    // would overwrite it.
    void startGame() {
        TaskQueue::Instance().setTaskTimeLimit(1000);
        manager().source = {
            [](const std::string& path) { return bundles.contains(path); }, load,
            [this](const std::string& path, ResLoadOptions, ResourceLoader::Callback callback) {
                // Only notes the request and keeps its callback. Nothing is loaded until "give" is
                // played, so a test can release, unload or stop in between.
                events.push_back("read " + path);
                pending.emplace(path, std::move(callback));
            }};
        play(1);
    }
    static ResourceManager& manager() { return ResourceManager::Instance(); }
    void play(int frames) {
        while (frames-- > 0) engine.Step(0);
    }

    static LoadedBundle load(const std::string& path) {
        // What follows a '#' only makes the path different: "wood#3" is built from the script of
        // wood but keeps its full path as the name of the bundle and its Thing. One script thus
        // serves for many bundles.
        const auto found = bundles.find(path.substr(0, path.find('#')));
        // A LoadedBundle without a bundle is how a failed load is told.
        if (found == bundles.end()) return {};
        const Script& script = found->second;
        const std::string data =
            TestBundle::pack(fmt::format("<bundle name='{1}'>{0}<asset class='Thing' name='{1}'/></bundle>",
                                         script.firstAssets, path),
                             {&Thing::Type, &Sprite::Type, &Texture2D::Type});
        // createFromFile marks the bundle as lying on disk although its data comes from memory; it
        // is what makes the manager spread the making of its assets over frames.
        LoadedBundle loaded{AssetBundle::LoadFromStream(std::make_shared<std::istringstream>(data)),
                            {script.special, script.options},
                            {.createFromFile = script.onDisk}};
        for (const std::string& dependency : script.dependencies)
            loaded.header.deps.push_back({"", dependency});
        return loaded;
    }

    // "chair=3": it came under that id. An asset that is no thing says what it is.
    static void heard(const std::string& path, int resId, const EngineObject* asset) {
        // The short name of Test.Thing is "Thing", the usual case, which is left out to keep the
        // expected texts short.
        const std::string_view kind = asset ? asset->type().shortName() : "nil";
        events.push_back(
            fmt::format("{}={}{}", path, resId, kind == "Thing" ? "" : fmt::format(" {}", kind)));
    }
    // Brings a report onto one line: "count: 2\nchair\nwood\n" becomes "chair; wood", and an entry
    // with its labels becomes "chair: 2: 1", the bundle's generation and its reference count. The
    // last newline has to be removed first, or it would turn into a trailing separator.
    static void show(const std::string& report) {
        events.push_back(std::regex_replace(
            std::regex_replace(report, std::regex("^count.*\n|\n$|, bundleId|, refCount"), ""),
            std::regex("\n"), "; "));
    }

    // A loaded SceneNode that belongs to no valid scene is a template, as opposed to an object
    // placed in the game.
    static std::ptrdiff_t templateCount() {
        return std::ranges::count(EngineObject::FindObjectsOfTypeAll(&SceneNode::Type), false,
                                  [](EngineObject* node) { return as<SceneNode>(node)->scene().IsValid(); });
    }

    void act(const std::string& verb, const std::string& what) {
        // Holds its own copy of the path, since an asynchronous load may call it long after act
        // has returned. The other lambdas capture by reference and are used only before act ends.
        const auto tell = [what](int resId, EngineObject* asset) { heard(what, resId, asset); };
        // finished is false when the synchronous load meets one that is still being read. It then
        // returns without an asset, and the event says so.
        const auto tellAtOnce = [&](const ResourceManager::Loaded& loaded) {
            heard(what, loaded.resId, loaded.asset.get());
            if (!loaded.finished) events.push_back("unfinished");
        };
        // Gives 0 for a path, which does no harm, as only the verbs that take a number use it.
        const int id = std::atoi(what.c_str());
        // "borrow" loads without an id, so the callback is bound to 0. "give" takes the callback
        // out of pending before calling it, because the callback may start further reads, which
        // add to pending; it needs a read of exactly that path to be open. "stop" starts the next
        // game at once, so the steps after it run in a fresh one.
        const std::map<std::string, std::function<void()>> verbs{
            {"ask", [&] { manager().AsyncLoadResourceManually(what, {}, tell); }},
            {"askAndCleanUp", [&] { manager().AsyncLoadResourceManuallyAndCleanUp(what, {}, tell); }},
            {"borrow", [&] { manager().AsyncLoadResource(what, {}, std::bind_front(tell, 0)); }},
            {"take", [&] { tellAtOnce(manager().LoadResourceManually(what)); }},
            {"takeAndCleanUp", [&] { tellAtOnce(manager().LoadResourceManuallyAndCleanUp(what)); }},
            {"give", [&] { pending.extract(what).mapped()(load(what)); }},
            {"release", [&] { manager().AsyncReleaseResourceManually(id); }},
            {"releaseTemplates", [&] { manager().ReleaseCopiableResourceManually(id); }},
            {"duplicate", [&] { show(std::to_string(manager().DuplicateResourceManually(id))); }},
            {"remove", [&] { manager().RemoveAssetCache(what); }},
            {"unloadAll", [&] { manager().UnloadAllResources(); }},
            {"unloadUnused", [&] { manager().UnloadUsedAssetBundles(); }},
            {"sweep", [&] { engine.resources.UnloadUnusedAssets(); }},
            {"keep", [&] { manager().AddDonotReleaseResPath(what); }},
            {"keepBundle", [&] { manager().AddDonotReleaseBundlePath(what); }},
            {"releaseAllTemplates", [&] { show(std::to_string(manager().ReleaseCopiableAssets())); }},
            {"stop", [&] { StopGameCleaner::ClearAll(), startGame(); }},
            {"patch", [&] { manager().SetPatchPackageName(what); }},
            {"override",
             [&] { manager().AddPathOverride("ir", "iron#"), manager().AddPathOverride("i", "x"); }},
            {"id", [&] { show(manager().GetResInfoById(id)); }},
            {"cached", [&] { show(fmt::to_string(manager().IsResourceInCache(what))); }},
            {"entries", [&] { show(manager().GetAllResources()); }},
            {"bundles", [&] { show(manager().GetAllCachedBundles()); }},
            {"templates", [&] { show(std::to_string(templateCount())); }},
        };
        // at throws for an unknown verb, so a misspelt step fails instead of doing nothing.
        verbs.at(verb)();
    }

    // Does the actions of one frame, lets some more pass, and tells what has happened.
    std::string step(const std::string& actions) {
        events.clear();
        std::istringstream list(actions);
        // Actions are parted by commas, and ws skips the blank after each. Within one, the first
        // blank ends the verb, so "take patch/wood" is "take" with "patch/wood", and a bare "ask"
        // asks for the empty path.
        for (std::string action; std::getline(list >> std::ws, action, ',');) {
            const std::size_t blank = action.find(' ');
            act(action.substr(0, blank), blank == action.npos ? "" : action.substr(blank + 1));
        }
        play(2);
        return fmt::format("{}", fmt::join(events, ", "));
    }

    // Comes first, so that it is destroyed after the callbacks in pending.
    Engine engine;
    // Reads that have been asked for but not answered. They survive a "stop", which lets a
    // scenario give a late answer to a game that has already ended and check that nothing comes of
    // it.
    std::multimap<std::string, ResourceLoader::Callback> pending;
};

// Requests and bundle generations draw their numbers from one counter, which begins at 1 in each
// scenario. In the first, chair is request 1, its bundle 2, the wood that it needs 3, and the
// request for wood 4; "wood: 3: 2" is generation 3 with two references. Duplicating the unknown id
// 9 gives 0 but uses up 5, so the copy of 1 becomes 6. The second release of 1 changes nothing,
// and chair stays until 6 is released.
struct Scenario {
    const char* name;
    // Paths ignore case: "ask wood, ask WOOD" causes one read and two answers, 1 and 2. A request
    // released before its callback is still answered, with 0 and no asset; a failed one gets -1. A
    // path listed twice in a report stands for two generations, as wood 3 and wood 7 under the
    // remade bed. In the last scenario the override turns "ir" into "iron#", so iron is read as
    // iron#on, and the shorter prefix "i" does not win.
    std::vector<std::pair<const char*, const char*>> steps; // what is done, and what comes of it
};

// clang-format off
const Scenario scenarios[]{
    {"ids and generations count together", {
        {"take chair, take wood, id 1", "made wood, made chair, chair=1, wood=4, chair: 2: 1; wood: 3: 2"},
        {"duplicate 9, duplicate 1, release 1, release 1, release 4", "0, 6"},
        {"release 6", "gone chair, gone wood"},
        {"entries", ""}}},
    {"merged requests", {
        {"ask wood, ask WOOD, id 1", "read wood, <new res>"},
        {"give wood", "made wood, wood=1, WOOD=2"},
        {"ask wood, release 1, release 2", "wood=4"},
        {"release 4", "gone wood"}}},
    {"release while loading", {
        {"ask chair, release 1, id 1, give chair", "read chair, <released res>, read wood"},
        {"give wood", "made wood, made chair, chair=0 nil, gone chair, gone wood"},
        {"id 1, entries", "<invalid resId>, "}}},
    {"release before the callback", {
        {"ask iron, give iron, release 1", "read iron, made iron, iron=0 nil, gone iron"},
        {"take wood, ask wood, release 5, ask wood", "made wood, wood=3, wood=0 nil, wood=6"},
        {"borrow chair, give chair", "read chair, made chair, chair=0"},
        {"ask chair, ask wood, ask chair, release 10", "chair=8, wood=9, chair=0 nil"},
        {"ask chair, unloadAll", "chair=11"}}},
    {"a shared dependency", {
        {"ask chair, ask table, give chair, give table", "read chair, read table, read wood, read iron"},
        {"give iron, give wood", "made iron, made wood, made chair, made table, chair=1, table=2"},
        {"take room, id 7", "made room, room=7, room: 8: 1; chair: 3: 2; wood: 6: 4; table: 4: 2; wood: 6: 4; iron: 5: 2"},
        {"release 7, release 2", "gone room, gone table, gone iron"},
        {"release 1", "gone chair, gone wood"}}},
    {"failures", {
        {"ask none, give none", "read none, [Failed to load assetbundle file: none], none=-1 nil"},
        {"take ruin", "[Failed to load assetbundle file: none], [Failed to resolve dependency when loading ruin], made wood, made ruin, ruin=2"},
        {"take odd", "[bundle \"odd\", class Unknown: there is no such class], made odd, [Failed to load asset of: odd], odd=-1 nil, gone odd"},
        {"ask", "[AsyncLoadOrResolveResource path is empty], =0 nil"}}},
    {"a synchronous load meets an asynchronous one", {
        {"ask wood, take wood, take chair", "read wood, wood=-1 nil, unfinished, chair=-1 nil, unfinished"},
        {"give wood", "made wood, made chair, wood=1, gone chair"},
        {"id 1", "wood: 5: 1"}}},
    {"a bundle loaded anew", {
        {"takeAndCleanUp wood", "made wood, wood=1"},
        {"bundles, ask wood", ", wood=3"},
        {"take chair, id 1, id 4", "made wood, made chair, chair=4, wood: 2: 2, chair: 5: 1; wood: 6: 1"},
        {"release 1, release 3", "gone wood"},
        {"bundles, release 4", "chair; wood, gone chair, gone wood"}}},
    {"a release that meets a load is made up for", {
        {"take wood, ask table, give table, release 1", "made wood, wood=1, read table, read iron"},
        {"remove table, give iron", "made iron, [asset bundle is null when loading asset: table], "
         "[Failed to LoadAllAssets from: table], [Failed to load asset of: table], [asset cache not exist: table], table=-1 nil, gone wood"}}},
    {"an item that a load saves keeps what it holds, also of an older generation", {
        {"takeAndCleanUp sky", "made wood, made sky, sky=1"},
        {"take chair, ask world, give world, release 1", "made wood, made chair, chair=4, read world, read iron"},
        {"give iron, release 4", "made iron, made world, world=7, gone chair, gone wood"},
        {"id 7, release 7", "world: 8: 1; sky: 2: 1; wood: 3: 1; iron: 9: 1, gone world, gone sky, gone wood, gone iron"},
        {"takeAndCleanUp sky", "made wood, made sky, sky=10"},
        {"take chair, ask world, give world, release 10, release 13", "made wood, made chair, chair=13, read world, read iron, gone chair"},
        {"remove world, give iron", "made iron, [asset bundle is null when loading asset: world], [Failed to LoadAllAssets from: world], "
         "[Failed to load asset of: world], [asset cache not exist: world], world=-1 nil, gone sky, gone wood, gone wood"}}},
    {"circles", {
        {"take self", "[The dependencies of self close a circle], [Failed to resolve dependency when loading self], made self, self=1"},
        {"ask hen, ask egg, give hen, give egg", "read hen, read egg, [The dependencies of hen close a circle], "
         "[Failed to resolve dependency when loading egg], made egg, made hen, egg=4, hen=3"},
        {"askAndCleanUp hen", "hen=7"},
        {"bundles, release 1, release 3, release 4, release 7", "self, gone self, gone hen, gone egg"}}},
    {"unload-all in mid-load", {
        {"take iron, release 1, ask wood, unloadAll, take iron", "made iron, iron=1, read wood, made iron, iron=4, gone iron"},
        {"give wood", "made wood, [asset cache not exist: wood], wood=3"},
        {"id 3, entries, sweep", "<invalid resId>, iron, gone wood"}}},
    {"a stop in mid-load", {
        {"ask chair, give chair, ask iron, give iron, stop", "read chair, read wood, read iron, made iron"},
        {"give wood, entries, take wood", ", made wood, wood=1"}}},
    {"without an id", {
        {"take chair, borrow chair, release 1", "made wood, made chair, chair=1, chair=0"},
        {"ask wood, unloadUnused, bundles", "chair; wood, wood=4"},
        {"sweep", "gone wood, gone chair"},
        {"unloadUnused, bundles", ""}}},
    {"what is kept", {
        {"takeAndCleanUp sky, borrow font, give font", "made wood, made sky, sky=1, read font, made font, font=0"},
        {"sweep", ""},
        {"unloadUnused, bundles", "font; sky"}}},
    {"what scripts ask to keep", {
        {"keep WOOD, keepBundle iron, borrow wood, give wood, borrow iron, give iron, borrow chair, give chair",
         "read wood, made wood, read iron, made iron, read chair, made chair, wood=0, iron=0, chair=0"},
        {"sweep", "gone iron, gone chair"},
        {"unloadUnused, bundles", "iron; wood"}}},
    {"templates go first", {
        {"take bed, duplicate 1, releaseTemplates 1", "made wood, made bed, bed=1 SceneNode, 4"},
        {"templates, release 4, releaseTemplates 1", "1"},
        {"templates, take bed, release 1, release 5", "0, bed=5 SceneNode, gone bed, gone wood"},
        {"templates", "0"},
        {"take bed, releaseAllTemplates, templates", "made wood, made bed, bed=6 SceneNode, 1, 0"}}},
    {"a template made anew holds the generations that it was made from", {
        {"take bed, takeAndCleanUp chair, releaseTemplates 1", "made wood, made bed, bed=1 SceneNode, made chair, chair=4"},
        {"release 4", "gone chair"},
        {"take bed, id 1", "made wood, bed=6 SceneNode, bed: 2: 2; wood: 3: 2; wood: 7: 2"},
        {"take wood, release 8", "wood=8"},
        {"release 6", ""},
        {"release 1", "gone bed, gone wood, gone wood"}}},
    {"an atlas gives its sprite", {
        {"take icons, take icons, ask icons", "made icons, icons=1 Sprite, icons=3 Sprite, icons=4 Sprite"}}},
    {"an atlas leaves the texture of another bundle alone", {
        {"take pictures, take badges, release 3", "made pictures, pictures=1 Texture2D, made badges, badges=3 Sprite, gone badges"},
        {"cached pictures", "true"}}},
    {"patches and overrides", {
        {"patch Patch, override, take wood, take patch/wood, take chair, take iron",
         "made patch/wood, wood=1, patch/wood=3, made wood, made chair, chair=4, made iron#on, iron=7"},
        {"takeAndCleanUp wood", "wood=9"},
        {"bundles", "chair; iron; wood"}}},
};
// clang-format on

TEST_F(ManagerTest, PlaysItsScenarios) {
    // The scenarios share one engine, so each has to end clean: nothing still loading, and after a
    // stop and a sweep no Thing or AssetBundle left that could disturb the next one.
    for (const auto& [name, steps] : scenarios) {
        startGame();
        for (const auto& [actions, outcome] : steps)
            EXPECT_EQ(step(actions), outcome) << name << ": " << actions;
        EXPECT_EQ(manager().LoadingResourceCount(), 0) << name;
        step("stop, sweep");
        EXPECT_TRUE(EngineObject::FindObjectsOfTypeAll(&Thing::Type).empty()) << name;
        EXPECT_TRUE(EngineObject::FindObjectsOfTypeAll(&AssetBundle::Type).empty()) << name;
    }
}

// The bundle loaded as namesake is also called pictures inside and holds a texture t as well. The
// sprite's reference "pictures/t" must find the texture of its own dependency, not the one that
// was loaded first.
TEST_F(ManagerTest, AReferenceLeadsIntoTheDependencyAndNotItsNamesake) {
    for (const char* path : {"badges", "medals"}) { // the second needs it through another
        startGame();
        manager().source.load = [](const std::string& file) {
            return load(file == "namesake" ? "pictures" : file);
        };
        manager().LoadResourceManually("namesake");
        const Ref<EngineObject> sprite = manager().LoadResourceManually(path).asset;
        // Id 1 is the namesake. Had the sprite been tied to its texture, that texture would now be
        // gone and the reference null.
        step("release 1");
        EXPECT_FALSE(isNull(as<Sprite>(sprite.get())->texture())) << path;
        step("stop");
    }
}

TEST_F(ManagerTest, ALargeTemplateLoadsAloneAndHoldsUpReleases) {
    startGame();
    // With a limit this low the small test bundle of the town already counts as large.
    manager().LargePrefabBundleSize = 1;
    step("take wood, take iron, ask town.prefab.ombext, ask slow");
    events.clear();
    act("give", "town.prefab.ombext");
    play(1);
    // The town's assets take frames, so after one frame its load is still under way and holds the
    // lock. What is given and released from here on has to wait for it.
    ASSERT_TRUE(ResourceLoader::LargePrefabLock.IsExclusiveLocked());
    act("give", "slow");
    // wood took 1 and 2 for its request and bundle, so 3 is the request for iron.
    act("release", "3");
    while (manager().LoadingResourceCount() > 0) play(1), std::this_thread::yield();
    // events has not been cleared since the town was given, so its first entry shows that neither
    // the other load nor the release overtook the template.
    EXPECT_EQ(events.front(), "made town.prefab.ombext");
    EXPECT_EQ(std::ranges::count(events, "gone iron") + std::ranges::count(events, "made slow"), 2);
}

// Eight loads are answered before a single frame is played. With a tiny time limit and 20 ms for
// each Thing, they must not be made in one go.
TEST_F(ManagerTest, WhatIsAskedForAtOnceIsMadeOverSeveralFrames) {
    for (const std::string kind : {"slow", "chair"}) { // large ones, and small ones that share wood
        startGame();
        TaskQueue::Instance().setTaskTimeLimit(0.001f);
        Thing::timeToMake = std::chrono::milliseconds(20);
        // act plays no frames, unlike step, so the requests and their answers all fall before the
        // first one.
        for (int i = 0; i < 8; ++i) act("ask", fmt::format("{}#{}", kind, i));
        for (int i = 0; i < 8; ++i) act("give", fmt::format("{}#{}", kind, i));
        // The chairs wait for the same wood, so its arrival makes them ready together. It is given
        // from within the task queue, where the making of the chairs could otherwise run on in the
        // same frame.
        if (kind == "chair") TaskQueue::Instance().ScheduleAction([&] { act("give", "wood"); });
        std::ptrdiff_t most = 0;
        while (manager().LoadingResourceCount() > 0) {
            events.clear();
            play(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(10)); // the worker reads them all meanwhile
            // events is cleared before each frame, so this counts what one frame made; the highest
            // count has to stay below four of the eight.
            most = std::max(most, std::ranges::count_if(events, [](const std::string& event) {
                                return event.starts_with("made");
                            }));
        }
        EXPECT_LT(most, 4) << kind;
        Thing::timeToMake = {};
        step("stop");
    }
}

// With a limit of 0, assets of an on-disk bundle must be finished even in a frame in which the
// queue has no room.
TEST_F(ManagerTest, WithoutATimeLimitLargeAssetsNeedNoTimeOfTheQueue) {
    startGame();
    TaskQueue::Instance().setTaskTimeLimit(0);
    act("ask", "slow");
    act("give", "slow");
    bool madeWhileFull = false;
    for (int frame = 0; manager().LoadingResourceCount() > 0; ++frame) {
        // The queue is filled beforehand in 19 of 20 frames. Frames 0, 20, 40 and so on stay free,
        // so that steps of the load which do need the queue can go ahead.
        const bool isFull = frame % 20 != 0;
        if (isFull) TaskQueue::Instance().AddPressure(1);
        events.clear();
        play(1);
        madeWhileFull |= isFull && std::ranges::count(events, "made slow") > 0;
        std::this_thread::sleep_for(std::chrono::milliseconds(5)); // the worker reads it meanwhile
    }
    EXPECT_TRUE(madeWhileFull);
}

// Each of the levels 0 to 79 needs both wood and iron of the next, which makes only 161 bundles
// but doubles the ways down at each level. Work done once for each way instead of once for each
// bundle would never end.
TEST_F(ManagerTest, SharedDependenciesCostNoMoreThanOthers) {
    startGame();
    manager().source.load = [](const std::string& path) { // 2^80 ways lead to the last
        LoadedBundle loaded = load(path);
        // "wood#" and "iron#" are both five characters long, so the level starts at index 5. Level
        // 80 has no dependencies and ends the chain.
        if (const int level = std::stoi(path.substr(5)); level < 80)
            for (const char* first : {"wood", "iron"})
                loaded.header.deps.push_back({"", fmt::format("{}#{}", first, level + 1)});
        return loaded;
    };
    // Releasing request 1 lets go of the chain from the top, while wood#79 must keep itself and
    // the two bundles of level 80.
    step("take wood#0, take wood#79, release 1");
    EXPECT_EQ(step("entries"), "iron#80; wood#79; wood#80");
}

TEST_F(ManagerTest, CallbacksMayFailAndLoadAndAreGathered) {
    startGame();
    step("take wood, take iron");
    events.clear();
    // wood is already cached and the priority is RealTime, so the callback runs inside this call,
    // and the events can be compared without playing a frame. It loads another bundle from within
    // and then throws; the exception has to end in the log and not reach the caller.
    manager().AsyncLoadResource("wood", {.priority = TaskQueuePriority::RealTime}, [&](EngineObject*) {
        act("take", "chair");
        throw IOException("oops");
    });
    EXPECT_EQ(events, (std::vector<std::string>{"made chair", "chair=5",
                                                "[Failed to invoke callback when loading: wood]",
                                                "[IOException: oops]"}));

    std::vector<Ref<EngineObject>> gathered;
    // iron is at hand, but the callback waits for none as well. The assets come in the order of
    // the paths, with a null in the place of the one that failed.
    manager().AsyncLoadResource(std::vector<std::string>{"none", "iron"}, {},
                                [&](const auto& assets) { gathered = assets; });
    step("give none");
    EXPECT_TRUE(gathered.size() == 2 && !gathered[0] && gathered[1]->name() == "iron");

    // End is no priority that a load may have. The call must throw before it starts a read, which
    // the empty pending list confirms.
    EXPECT_THROW(manager().AsyncLoadResource("sky", {.priority = TaskQueuePriority::End}, {}),
                 ArgumentException);
    EXPECT_TRUE(pending.empty());
}

// Finds the exact frame at which an unused bundle is dropped: with 100 bundles that count, none
// goes at an age of 1490 frames and one goes at 1491.
TEST_F(ManagerTest, BundlesThatNobodyAsksForGoWhenThereAreMany) {
    const auto loadedAt = [&](int age) {
        StopGameCleaner::ClearAll();
        // ClearAll has ended the former game, and the loads below need only this part of the
        // source; startGame sets the rest later.
        manager().source.load = load;
        for (int i = 0; i < 100; ++i) manager().LoadResourceManually(fmt::format("wood#{}", i));
        manager().LoadResourceManually("font"); // kept, and so not counted
        // Jumps ahead instead of playing the frames. startGame and the play after it add one frame
        // each, which makes up the two taken off here.
        engine.time.frameCount += age - 2;
        // Asked for again, so it is young once more and wood#1 becomes the oldest. That is the one
        // missing from the expected list, between wood#0 and wood#10.
        manager().LoadResourceManually("wood#0");
        startGame();
        play(1);
        return manager().GetAllCachedBundles();
    };
    EXPECT_TRUE(loadedAt(1490).starts_with("count: 101\n"));
    EXPECT_TRUE(
        loadedAt(1491).starts_with("count: 100\nfont\nwood#0\nwood#10\n")); // a shorter list waits longer
}

} // namespace
