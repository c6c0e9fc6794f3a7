/*
 * Gives Lua scripts two class tables, scene() for a Scene value and sceneManager() for the manager
 * of the running engine. Manager calls go through scenes(), which asks Engine::current() at the
 * time of the call, so the tables hold no pointer to a manager. Loading passes a name or a build
 * index straight on, while the unload templates first turn what they get into a Scene with find().
 * Calls that move nodes or whole scenes pass the destination through lasting() before the manager
 * sees it.
 */
#include "bindings/Via.h"
#include "engine/SceneNode.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

using Nodes = std::vector<SceneNode*>;

// The list that a script brings is not filled; the nodes come back as the result, as in the form
// without a list.
Nodes GetRootSceneNodes(const Scene& scene, const Nodes&) { return scene.GetRootSceneNodes(); }
bool isDirty(const Scene&) { return false; } // only an editor leaves changes unsaved
int GetHashCode(const Scene& scene) { return scene.handle; }
bool Equals(const Scene& scene, Object* other) {
    const Scene* that = unbox<Scene>(other);
    return that && *that == scene;
}
bool areEqual(Scene a, Scene b) { return a == b; }
// Lua has no metamethod for ~= and negates __eq instead, so inequality is offered as a plain
// function.
bool areDifferent(Scene a, Scene b) { return a != b; }

// ---- The scenes of the running engine, named in several ways

SceneManager& scenes() { return Engine::current().scenes; }
// scenes takes no arguments, so the script's own all reach the member: GetSceneAt(2) becomes
// scenes().GetSceneAt(2).
template <auto Member> constexpr auto manager = via<&scenes, Member>;

template <class Name, class... Mode> Ref<AsyncOperation> LoadSceneAsync(Name scene, Mode... mode) {
    return scenes().LoadSceneAsync(scene, mode...);
}
template <class Name, class... Mode> void LoadScene(Name scene, Mode... mode) {
    // The operation is dropped here, so a script that wants to wait for the scene has to call
    // LoadSceneAsync itself.
    LoadSceneAsync(scene, mode...);
}

// These overloads have to stand above the unload templates: argument-dependent lookup for an int
// or a std::string_view does not search this namespace, so later ones would not be found.
Scene find(Scene scene) { return scene; }
Scene find(int buildIndex) { return scenes().GetSceneByBuildIndex(buildIndex); }
Scene find(std::string_view name) { return scenes().GetSceneByName(name); }
template <class Name> Ref<AsyncOperation> UnloadSceneAsync(Name scene) {
    return scenes().UnloadSceneAsync(find(scene));
}
template <class Name> bool UnloadScene(Name scene) { return scenes().UnloadScene(find(scene)); }

Scene lasting(Scene scene) { // what moves to one that is unloading would die with it
    return scene.isUnloading() ? throw ArgumentException("the scene is unloading") : scene;
}
// Only the destination is checked. lasting() runs before the manager is called, so nothing has
// been merged when it throws.
void MergeScenes(Scene source, Scene destination) { scenes().MergeScenes(source, lasting(destination)); }
void MoveSceneNodeToScene(SceneNode* root, Scene scene) {
    scenes().MoveSceneNodeToScene(root, lasting(scene));
}

using Name = std::string_view;
using Mode = LoadSceneMode;

} // namespace

ClassTable scene() {
    return Class<Scene>()
        .property<&Scene::path>("path")
        .property<&Scene::name>("name")
        .property<&Scene::isLoaded>("isLoaded")
        .property<&Scene::buildIndex>("buildIndex")
        .property<&isDirty>("isDirty")
        .property<&Scene::rootCount>("rootCount")
        .method<&Scene::IsValid>("IsValid")
        .method<&Scene::GetRootSceneNodes>("GetRootSceneNodes")
        .method<&GetRootSceneNodes>("GetRootSceneNodes_2")
        .metamethod<&areEqual>("__eq")
        .function<&areDifferent>("op_Inequality")
        .method<&GetHashCode>("GetHashCode")
        .method<&Equals>("Equals");
}

// The number in a key picks the overload, and the order differs between families: UnloadScene_2
// takes a build index, but UnloadSceneAsync_2 takes a name. Renumbering would send existing
// scripts to another overload.
ClassTable sceneManager() {
    return Class<SceneManager>()
        .staticProperty<manager<&SceneManager::sceneCount>>("sceneCount")
        .staticProperty<manager<&SceneManager::sceneCountInBuildSettings>>("sceneCountInBuildSettings")
        .function<manager<&SceneManager::GetActiveScene>>("GetActiveScene")
        .function<manager<&SceneManager::SetActiveScene>>("SetActiveScene")
        .function<manager<&SceneManager::GetSceneByPath>>("GetSceneByPath")
        .function<manager<&SceneManager::GetSceneByName>>("GetSceneByName")
        .function<manager<&SceneManager::GetSceneByBuildIndex>>("GetSceneByBuildIndex")
        .function<manager<&SceneManager::GetSceneAt>>("GetSceneAt")
        .function<manager<&SceneManager::GetAllScenes>>("GetAllScenes")
        .function<&LoadScene<Name>>("LoadScene")
        .function<&LoadScene<Name, Mode>>("LoadScene_2")
        .function<&LoadScene<int>>("LoadScene_3")
        .function<&LoadScene<int, Mode>>("LoadScene_4")
        .function<&LoadSceneAsync<Name>>("LoadSceneAsync")
        .function<&LoadSceneAsync<Name, Mode>>("LoadSceneAsync_2")
        .function<&LoadSceneAsync<int>>("LoadSceneAsync_3")
        .function<&LoadSceneAsync<int, Mode>>("LoadSceneAsync_4")
        .function<manager<&SceneManager::CreateScene>>("CreateScene")
        .function<&UnloadScene<Scene>>("UnloadScene")
        .function<&UnloadScene<int>>("UnloadScene_2")
        .function<&UnloadScene<Name>>("UnloadScene_3")
        .function<&UnloadSceneAsync<int>>("UnloadSceneAsync")
        .function<&UnloadSceneAsync<Name>>("UnloadSceneAsync_2")
        .function<&UnloadSceneAsync<Scene>>("UnloadSceneAsync_3")
        .function<&MergeScenes>("MergeScenes")
        .function<&MoveSceneNodeToScene>("MoveSceneNodeToScene");
}

} // namespace Bindings
