#pragma once

#include "util/object/Box.h"

#include <deque>
#include <optional>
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
    bool isLoaded() const { return IsValid(); }
    const std::string& name() const; // of a scene that isn't valid: empty
    int rootCount() const;
    std::vector<SceneNode*> GetRootSceneNodes() const; // throws when the scene isn't valid
};

// The scenes there are. One of them is active: new nodes go there.
class SceneManager {
public:
    SceneManager(); // with one empty scene, the active one

    Scene CreateScene(std::string name);
    bool UnloadScene(Scene scene); // destroys its nodes at the end of the frame; the last scene stays
    Scene GetActiveScene() const { return m_active; }
    bool SetActiveScene(Scene scene);
    Scene GetSceneByName(std::string_view name) const; // not valid when there is none
    int sceneCount() const { return static_cast<int>(m_scenes.size()); }
    Scene GetSceneAt(int index) const;
    void MoveSceneNodeToScene(SceneNode* root, Scene scene);
    void MergeScenes(Scene source, Scene destination);

    Scene survivors() const { return m_survivors.scene; } // for what survives unloading; not in the list
    std::vector<SceneNode*> allRoots() const;

    std::vector<Ref<SceneNode>>* rootsOf(Scene scene); // null when the scene isn't valid
    void finishUnloading();                            // the frame loop's part
    void destroyAll();

private:
    friend struct Scene;
    struct Record {
        Scene scene;
        std::string name;
        std::vector<Ref<SceneNode>> roots;
        bool unloading = false;
    };
    Record* find(Scene scene);

    std::deque<Record> m_scenes; // a deque: scenes may come while the nodes of another one are destroyed
    Record m_survivors;
    Scene m_active;
    int m_lastHandle = 0;
};

} // namespace OmbraEngine
