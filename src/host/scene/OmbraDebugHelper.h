#pragma once

#include "engine/SceneNode.h"

// The scene and other things as text, for messages and for a look at what is there.
namespace OmbraDebugHelper {

// The names from the root down, "a/b/c"; when several scenes are there, "scene::a/b/c".
std::string FormatSceneNodePath(const OmbraEngine::SceneNode& obj);

// A line for the node and each one below, with its place in the world. -1: however deep they are.
std::string FormatSceneNodeTree(const OmbraEngine::SceneNode* obj, int maxDepth = -1);

// A line for each element of an Array, a List or a Dictionary. Anything else is an error, as a null element
// is.
std::string FormatCollection(const Object& collection);

// Objects whose end somebody waits for, and which of them are still there.
void AddWeakReference(Object* obj);
std::vector<Object*> GetAllWeakLiveObjs();

} // namespace OmbraDebugHelper
