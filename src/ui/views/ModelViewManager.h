#pragma once

namespace OmbraEngine {
class SceneNode;
}

namespace OmbraEngine::UI {

// Keeps the nodes of all model views under one root, so far apart that none sees another's model. The root
// survives scenes, since the views do.
struct ModelViewManager {
    static SceneNode* GetUIModelRoot(); // made when there is none
    static SceneNode* GetNewUIModelNode();
    static void ClearStaticState(); // destroys the root
};

} // namespace OmbraEngine::UI
