#include "engine/Scene.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"

#include <algorithm>

namespace OmbraEngine {

constinit TypeInfo Scene::Type{describeValue<Scene>("OmbraEngine.SceneManagement.Scene")};

bool Scene::IsValid() const { return handle != 0 && Engine::current().scenes.find(*this); }

const std::string& Scene::name() const {
    static const std::string none;
    const auto* record = Engine::current().scenes.find(*this);
    return record ? record->name : none;
}

int Scene::rootCount() const {
    const auto* record = Engine::current().scenes.find(*this);
    return record ? static_cast<int>(record->roots.size()) : 0;
}

std::vector<SceneNode*> Scene::GetRootSceneNodes() const {
    const auto* record = Engine::current().scenes.find(*this);
    if (!record) throw ArgumentException("the scene isn't valid");
    std::vector<SceneNode*> roots;
    for (const Ref<SceneNode>& root : record->roots) roots.push_back(root.get());
    return roots;
}

SceneManager::SceneManager() {
    m_survivors.scene = {++m_lastHandle};
    m_survivors.name = "DontDestroyOnLoad";
    m_active = CreateScene("");
}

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

Scene SceneManager::CreateScene(std::string name) {
    m_scenes.push_back({{++m_lastHandle}, std::move(name), {}});
    return m_scenes.back().scene;
}

bool SceneManager::SetActiveScene(Scene scene) {
    const Record* record = find(scene);
    if (!record || record->unloading || record == &m_survivors) return false;
    m_active = scene;
    return true;
}

Scene SceneManager::GetSceneByName(std::string_view name) const {
    for (const Record& record : m_scenes)
        if (record.name == name) return record.scene;
    return {};
}

Scene SceneManager::GetSceneAt(int index) const {
    if (index < 0 || index >= sceneCount())
        throw ArgumentOutOfRangeException("index", "there is no such scene");
    return m_scenes[static_cast<std::size_t>(index)].scene;
}

bool SceneManager::UnloadScene(Scene scene) {
    Record* record = find(scene);
    const auto stays = std::find_if(m_scenes.begin(), m_scenes.end(), [&](const Record& other) {
        return &other != record && !other.unloading;
    });
    if (!record || record->unloading || record == &m_survivors || stays == m_scenes.end()) return false;
    record->unloading = true;
    if (m_active == scene) m_active = stays->scene;
    return true;
}

void SceneManager::finishUnloading() {
    for (std::size_t i = 0; i < m_scenes.size(); ++i)
        while (m_scenes[i].unloading && !m_scenes[i].roots.empty())
            EngineObject::DestroyImmediate(m_scenes[i].roots.back().get());
    std::erase_if(m_scenes, [](const Record& record) { return record.unloading; });
}

void SceneManager::destroyAll() {
    for (SceneNode* root : allRoots()) EngineObject::DestroyImmediate(root);
}

void SceneManager::MoveSceneNodeToScene(SceneNode* root, Scene scene) {
    if (isNull(root)) throw ArgumentNullException("go");
    if (root->transform()->parent()) throw ArgumentException("only a root node can move to another scene");
    std::vector<Ref<SceneNode>>* to = rootsOf(scene);
    if (!to) throw ArgumentException("the scene isn't valid");
    if (root->scene() == scene) return;
    to->push_back(root);
    if (auto* from = rootsOf(root->scene())) std::erase(*from, root);
    root->setScene(scene);
    root->refresh();
}

void SceneManager::MergeScenes(Scene source, Scene destination) {
    for (SceneNode* root : source.GetRootSceneNodes()) MoveSceneNodeToScene(root, destination);
    UnloadScene(source);
}

std::vector<SceneNode*> SceneManager::allRoots() const {
    std::vector<SceneNode*> roots;
    for (const Record& record : m_scenes)
        for (const Ref<SceneNode>& root : record.roots) roots.push_back(root.get());
    for (const Ref<SceneNode>& root : m_survivors.roots) roots.push_back(root.get());
    return roots;
}

} // namespace OmbraEngine
