/*
 * Builds a node's path by walking its transform's parents to the root, each name put in front; a
 * nameless node leaves an empty part.
 */
#include "host/OmbraDebugHelper.h"

#include "engine/Engine.h"

namespace OmbraDebugHelper {

std::string FormatSceneNodePath(const OmbraEngine::SceneNode& obj) {
    std::string path = obj.name().value_or("");
    for (const OmbraEngine::Transform* above = obj.transform()->parent(); above; above = above->parent())
        path = above->name().value_or("") + "/" + path;
    return OmbraEngine::Engine::current().scenes.sceneCount() > 1 ? obj.scene().name() + "::" + path : path;
}

} // namespace OmbraDebugHelper
