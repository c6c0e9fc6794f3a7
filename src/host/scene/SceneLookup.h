#pragma once

#include "engine/SceneNode.h"

// How scripts look for nodes below another one. Each gives null when there is none.
namespace SceneLookup {

using OmbraEngine::SceneNode;

// "." is the node itself and ".." its parent. Any other name or path is that of a child; the recursive search
// then goes on below each child in turn, so that a direct child wins over a deeper one.
SceneNode* FindChildDirect(SceneNode& go, std::string_view name, bool recursive);

// Each child is looked at before its own children, and those before the next child.
SceneNode* FindChildByPrefix(SceneNode& go, std::string_view prefix, bool recursive);

// By name at any depth, or by a path from here, which doesn't begin with "/".
SceneNode* FindChildRecursively(SceneNode& go, std::string_view name);

} // namespace SceneLookup
