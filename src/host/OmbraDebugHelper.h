#pragma once

#include "engine/SceneNode.h"

// The scene as text, for messages and for a look at what is there.
namespace OmbraDebugHelper {

// The names from the root down, "a/b/c"; when several scenes are there, "scene::a/b/c".
std::string FormatSceneNodePath(const OmbraEngine::SceneNode& obj);

} // namespace OmbraDebugHelper
