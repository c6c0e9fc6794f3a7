/*
 * Keeps the list of scenes and the nodes at the root of each. A Scene is no more than a number,
 * for which the accessors look up the record in the engine's SceneManager when they are asked.
 * Loading and unloading are queued by the Async methods and carried out by applyChanges, which
 * hands a queued change to load or unload and then finishes its operation. m_active is the scene
 * that new nodes go to, m_announced the one that listeners last heard of; announceActive brings
 * them together.
 */
#include "engine/Scene.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"

#include <algorithm>
#include <ranges>

namespace OmbraEngine {

constinit TypeInfo Scene::Type{describeValue<Scene>("OmbraEngine.SceneManagement.Scene")};
constinit TypeInfo SceneManager::Type{describeStatic("OmbraEngine.SceneManagement.SceneManager")};

// ---- Scene

bool Scene::IsValid() const { return handle != 0 && Engine::current().scenes.find(*this); }

bool Scene::isLoaded() const {
    const auto* record = Engine::current().scenes.find(*this);
    return record && record->loaded;
}

bool Scene::isUnloading() const {
    const auto* record = Engine::current().scenes.find(*this);
    return record && record->unloading;
}

const std::string& Scene::name() const {
    static const std::string none;
    const auto* record = Engine::current().scenes.find(*this);
    return record ? record->name : none;
}

const std::string& Scene::path() const {
    static const std::string none;
    const auto* record = Engine::current().scenes.find(*this);
    return record ? record->path : none;
}

int Scene::buildIndex() const {
    const auto* record = Engine::current().scenes.find(*this);
    return record ? record->buildIndex : -1;
}

int Scene::rootCount() const {
    const auto* record = Engine::current().scenes.find(*this);
    return record ? static_cast<int>(record->roots.size()) : 0;
}

std::vector<SceneNode*> Scene::GetRootSceneNodes() const {
    const auto* record = Engine::current().scenes.find(*this);
    if (!record || !record->loaded) throw ArgumentException("the scene isn't loaded");
    std::vector<SceneNode*> roots;
    for (const Ref<SceneNode>& root : record->roots) roots.push_back(root.get());
    return roots;
}

// ---- The list of scenes

SceneManager::SceneManager() {
    // Handles count up from 1: the survivors get 1, the first empty scene 2, and the 0 of a
    // default Scene matches no record. m_announced starts out equal to m_active, so nobody is told
    // of a change.
    m_survivors.scene = {++m_lastHandle};
    m_survivors.name = "DontDestroyOnLoad";
    m_survivors.loaded = true;
    m_active = m_announced = CreateScene("");
}

// The survivors aren't in m_scenes and are compared first. The pointer stays good while other
// records come and go, since the elements of a std::list don't move.
SceneManager::Record* SceneManager::find(Scene scene) {
    if (scene == m_survivors.scene) return &m_survivors;
    const auto found =
        std::find_if(m_scenes.begin(), m_scenes.end(), [&](const Record& r) { return r.scene == scene; });
    return found == m_scenes.end() ? nullptr : &*found;
}

std::vector<Ref<SceneNode>>* SceneManager::rootsOf(Scene scene) {
    Record* record = find(scene);
    return record ? &record->roots : nullptr;
}

std::vector<SceneNode*> SceneManager::allRoots() const {
    std::vector<SceneNode*> roots;
    for (const Record& record : m_scenes)
        for (const Ref<SceneNode>& root : record.roots) roots.push_back(root.get());
    for (const Ref<SceneNode>& root : m_survivors.roots) roots.push_back(root.get());
    return roots;
}

// std::invoke lets callers pass a member pointer such as &Record::loaded as well as a lambda. No
// match gives the Scene with handle 0.
template <class Which> Scene SceneManager::first(Which which) const {
    const auto found = std::find_if(m_scenes.begin(), m_scenes.end(), [&](const Record& record) {
        return !record.unloading && std::invoke(which, record);
    });
    return found == m_scenes.end() ? Scene{} : found->scene;
}

Scene SceneManager::GetSceneByName(std::string_view name) const {
    return first([&](const Record& record) { return record.name == name; });
}

// Scenes made by CreateScene have an empty path and the build index -1. Without the checks here
// and below, an empty path or -1 would find the first of them.
Scene SceneManager::GetSceneByPath(std::string_view path) const {
    return first([&](const Record& record) { return !path.empty() && record.path == path; });
}

Scene SceneManager::GetSceneByBuildIndex(int buildIndex) const {
    return first([&](const Record& record) { return buildIndex >= 0 && record.buildIndex == buildIndex; });
}

Scene SceneManager::GetSceneAt(int index) const {
    if (index < 0 || index >= sceneCount())
        throw ArgumentOutOfRangeException("index", "there is no such scene");
    return std::next(m_scenes.begin(), index)->scene;
}

std::vector<Scene> SceneManager::GetAllScenes() const {
    std::vector<Scene> all;
    for (const Record& record : m_scenes) all.push_back(record.scene);
    return all;
}

bool SceneManager::SetActiveScene(Scene scene) {
    const Record* record = find(scene);
    if (!record || !record->loaded || record->unloading || record == &m_survivors) return false;
    m_active = scene;
    announceActive();
    return true;
}

// m_announced is updated before the callbacks run, so one that sets the active scene again starts
// a further announcement just for a real change.
void SceneManager::announceActive() {
    if (std::exchange(m_announced, m_active) == m_active) return;
    activeSceneChanged.each([](auto& callback) { guarded("when the active scene changed", callback); });
}

Scene SceneManager::CreateScene(std::string name) {
    m_scenes.push_back({.scene = {++m_lastHandle}, .name = std::move(name), .loaded = true});
    return m_scenes.back().scene;
}

void SceneManager::MoveSceneNodeToScene(SceneNode* root, Scene scene) {
    if (isNull(root)) throw ArgumentNullException("go");
    if (root->transform()->parent()) throw ArgumentException("only a root node can move to another scene");
    Record* to = find(scene);
    if (!to || !to->loaded) throw ArgumentException("the scene isn't loaded");
    if (root->scene() == scene) return;
    // The new list takes its reference first, so the node is still held while it leaves the old
    // one.
    to->roots.push_back(root);
    root->transform()->leaveSiblings();
    root->setScene(scene);
    root->refresh();
}

void SceneManager::MergeScenes(Scene source, Scene destination) {
    if (source == destination) throw ArgumentException("a scene can't be merged into itself");
    for (SceneNode* root : source.GetRootSceneNodes()) MoveSceneNodeToScene(root, destination);
    UnloadScene(source);
}

// ---- Loading and unloading

void SceneManager::addToBuild(std::string path, std::function<void()> build) {
    // "levels/Forest.scene" gives "Forest": what follows the slash, cut at the dot. Without a
    // slash, npos + 1 wraps to 0 and keeps the whole path; without a dot, min keeps the whole
    // name.
    std::string name = path.substr(path.rfind('/') + 1);
    name.resize(std::min(name.size(), name.rfind('.')));
    m_build.push_back({std::move(path), std::move(name), std::move(build)});
}

int SceneManager::buildIndexOf(std::string_view nameOrPath) const {
    const auto found = std::find_if(m_build.begin(), m_build.end(), [&](const BuildEntry& entry) {
        return entry.name == nameOrPath || entry.path == nameOrPath;
    });
    return found == m_build.end() ? -1 : static_cast<int>(found - m_build.begin());
}

Ref<AsyncOperation> SceneManager::later(Change change) {
    change.operation = make<AsyncOperation>();
    m_changes.push_back(change);
    return change.operation;
}

Ref<AsyncOperation> SceneManager::LoadSceneAsync(int buildIndex, LoadSceneMode mode) {
    if (buildIndex < 0 || buildIndex >= sceneCountInBuildSettings()) {
        Log::error("There is no scene to load with the build index " + std::to_string(buildIndex));
        return nullptr;
    }
    const BuildEntry& entry = m_build[static_cast<std::size_t>(buildIndex)];
    // The record is there at once, with loaded still false: the scene has a handle, counts in
    // sceneCount and makes isLoading true before it is built.
    m_scenes.push_back(
        {.scene = {++m_lastHandle}, .name = entry.name, .path = entry.path, .buildIndex = buildIndex});
    return later({.scene = m_scenes.back().scene, .loads = true, .mode = mode});
}

Ref<AsyncOperation> SceneManager::LoadSceneAsync(std::string_view nameOrPath, LoadSceneMode mode) {
    const int buildIndex = buildIndexOf(nameOrPath);
    if (buildIndex >= 0) return LoadSceneAsync(buildIndex, mode);
    Log::error("There is no scene to load with the name " + std::string(nameOrPath));
    return nullptr;
}

Ref<AsyncOperation> SceneManager::UnloadSceneAsync(Scene scene) {
    Record* record = find(scene);
    // Another loaded scene that isn't closing has to remain. With A and B loaded, unloading A
    // passes and marks it; asking for B in the same frame then finds none and is refused.
    const Scene stays = first([&](const Record& other) { return &other != record && other.loaded; });
    if (!record || record->unloading || record == &m_survivors || stays == Scene{}) {
        Log::error("The scene can't be unloaded: it isn't there, or it is the last one");
        return nullptr;
    }
    close(*record);
    return later({.scene = scene});
}

bool SceneManager::isLoading() const { return !std::ranges::all_of(m_scenes, &Record::loaded); }

std::string SceneManager::lastLoadedName() const {
    return m_lastLoaded < 0 ? "" : m_build[static_cast<std::size_t>(m_lastLoaded)].name;
}

// Nothing new goes there any more.
void SceneManager::close(Record& record) {
    // Marked first, because first() skips what is unloading; otherwise the scene could be chosen
    // as its own successor.
    record.unloading = true;
    if (m_active != record.scene) return;
    const Scene open = first(&Record::loaded);
    m_active = open == Scene{} ? CreateScene("") : open;
    announceActive();
}

void SceneManager::applyChanges() {
    for (const Change& change : std::exchange(m_changes, {})) { // what is asked for meanwhile waits
        if (change.loads)
            load(change.scene, change.mode);
        else
            unload(change.scene);
        change.operation->finish();
    }
}

void SceneManager::load(Scene scene, LoadSceneMode mode) {
    Record& record = *find(scene);
    // A copy: build may call addToBuild, and a growing m_build would move the function while it
    // runs.
    const std::function<void()> build = m_build[static_cast<std::size_t>(record.buildIndex)].build;
    // The new scene becomes active before the others go, so close() needn't pick a successor for
    // the previous one.
    const Scene previous = std::exchange(m_active, scene);
    record.loaded = true;
    m_lastLoaded = record.buildIndex;
    // isLoaded is asked anew for each handle, since callbacks may remove scenes meanwhile. Scenes
    // still waiting to load are left alone, so a load queued after this one survives it.
    if (mode == LoadSceneMode::Single)
        for (const Scene other : GetAllScenes())
            if (other != scene && other.isLoaded()) unload(other);
    Engine::current().time.sceneStart = Engine::current().time.time;
    m_active = scene; // a last callback may have chosen another
    if (mode == LoadSceneMode::Single) announceActive();
    guarded(record.path, build);
    // During the build the new scene is active, so that nodes are created in it; afterwards the
    // previous one returns. With 2 active and 5 loading, m_active goes 2, 5, 2 while m_announced
    // stays 2, and nobody is told. If the previous scene is gone, SetActiveScene refuses and the
    // new one stays.
    if (mode == LoadSceneMode::Additive && m_active == scene) SetActiveScene(previous);
    announceActive();
}

void SceneManager::unload(Scene scene) {
    Record* record = find(scene);
    if (!record) return;
    // Taking the last root until the list is empty also catches roots that a callback adds. The
    // record is erased after that, so the scene stays valid during those callbacks, while
    // sceneUnloaded gets a handle that no longer is.
    close(*record);
    while (!record->roots.empty()) EngineObject::DestroyImmediate(record->roots.back().get(), true);
    std::erase_if(m_scenes, [&](const Record& other) { return other.scene == scene; });
    sceneUnloaded.each(
        [scene](auto& callback) { guarded("when a scene was unloaded", [&] { callback(scene); }); });
}

void SceneManager::destroyAll() {
    std::vector<Scene> all = GetAllScenes();
    all.push_back(survivors());
    // These are handles, not records: a callback may remove a scene, and isLoaded then passes over
    // it. The survivors come last, and within a scene the last root goes first.
    for (const Scene scene : all) {
        if (!scene.isLoaded()) continue;
        for (SceneNode* root : std::views::reverse(scene.GetRootSceneNodes()))
            EngineObject::DestroyImmediate(root, true);
    }
}

} // namespace OmbraEngine
