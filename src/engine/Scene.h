#pragma once

#include "engine/AsyncOperation.h"
#include "util/Signal.h"
#include "util/object/Box.h"

#include <functional>
#include <list>
#include <string>
#include <string_view>
#include <vector>

namespace OmbraEngine {

class SceneNode;

// Names one scene. A scene that is gone leaves a value that isn't valid.
struct Scene {
    static TypeInfo Type;

    int handle = 0;
    bool operator==(const Scene&) const = default;

    bool IsValid() const;
    bool isLoaded() const;           // its nodes are there
    bool isUnloading() const;        // it goes when the frame ends, with all that is in it
    const std::string& name() const; // these three of a scene that isn't valid: empty and -1
    const std::string& path() const;
    int buildIndex() const; // -1 also when it was created while running
    int rootCount() const;
    std::vector<SceneNode*> GetRootSceneNodes() const; // throws when the scene isn't loaded
};

enum class LoadSceneMode { Single, Additive };

// The scenes there are. One of them is active: new nodes go there.
class SceneManager {
public:
    static TypeInfo Type;

    SceneManager(); // with one empty scene, the active one

    // The scenes that belong to the application, by path and in the order of their build index. Each loading
    // calls `build`, which creates the nodes.
    void addToBuild(std::string path, std::function<void()> build);
    int sceneCountInBuildSettings() const { return static_cast<int>(m_build.size()); }
    int buildIndexOf(std::string_view nameOrPath) const; // -1 when there is none

    // Scenes load and unload at the end of the frame, in the order asked for: in place of all others, or
    // beside them. What can't be done is logged and gives null.
    Ref<AsyncOperation> LoadSceneAsync(int buildIndex, LoadSceneMode mode = LoadSceneMode::Single);
    Ref<AsyncOperation> LoadSceneAsync(std::string_view nameOrPath,
                                       LoadSceneMode mode = LoadSceneMode::Single);
    Ref<AsyncOperation> UnloadSceneAsync(Scene scene); // the last one that is loaded stays
    bool UnloadScene(Scene scene) { return bool(UnloadSceneAsync(scene)); }
    bool isLoading() const;
    int lastLoadedIndex() const { return m_lastLoaded; } // -1 and empty before the first
    std::string lastLoadedName() const;

    Scene CreateScene(std::string name);
    void MergeScenes(Scene source, Scene destination);
    void MoveSceneNodeToScene(SceneNode* root, Scene scene);

    Scene GetActiveScene() const { return m_active; }
    bool SetActiveScene(Scene scene);
    Signal<> activeSceneChanged; // also by loading and unloading; before a scene that replaces all is built
    Signal<Scene> sceneUnloaded; // with all that was in it
    int sceneCount() const { return static_cast<int>(m_scenes.size()); }
    Scene GetSceneAt(int index) const;
    Scene GetSceneByName(std::string_view name) const; // these three pass over what is unloading
    Scene GetSceneByPath(std::string_view path) const;
    Scene GetSceneByBuildIndex(int buildIndex) const;
    std::vector<Scene> GetAllScenes() const;

    Scene survivors() const { return m_survivors.scene; } // for what survives unloading; not in the list
    std::vector<SceneNode*> allRoots() const;

    std::vector<Ref<SceneNode>>* rootsOf(Scene scene); // null when the scene isn't valid
    void applyChanges();                               // the frame loop's part
    void destroyAll();

private:
    friend struct Scene;
    struct BuildEntry {
        std::string path, name;
        std::function<void()> build;
    };
    struct Record {
        Scene scene;
        std::string name, path;
        int buildIndex = -1;
        bool loaded = false;
        bool unloading = false;
        std::vector<Ref<SceneNode>> roots;
    };
    struct Change {
        Scene scene;
        Ref<AsyncOperation> operation;
        bool loads = false;
        LoadSceneMode mode{};
    };
    Record* find(Scene scene);
    template <class Which> Scene first(Which which) const;
    Ref<AsyncOperation> later(Change change);
    void load(Scene scene, LoadSceneMode mode);
    void unload(Scene scene);
    void close(Record& record);
    void announceActive();

    std::vector<BuildEntry> m_build;
    std::list<Record> m_scenes; // a list: scenes come and go while the nodes of another one are destroyed
    Record m_survivors;
    Scene m_active, m_announced;
    std::vector<Change> m_changes;
    int m_lastHandle = 0;
    int m_lastLoaded = -1;
};

} // namespace OmbraEngine
