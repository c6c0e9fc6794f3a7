#pragma once

#include "engine/SceneNode.h"

// What scripts can ask of engine objects beyond the engine's own operations.
namespace OmbraExtensions {

using OmbraEngine::SceneNode;
using OmbraEngine::Transform;
using OmbraEngine::Vector3;

// The axes of a transform in its parent's space. Setting one replaces the whole local rotation.
namespace TransformExtension {

Vector3 localForward(const Transform& self);
void setLocalForward(Transform& self, Vector3 direction); // +Y stays as upright as it can
Vector3 localUp(const Transform& self);
void setLocalUp(Transform& self, Vector3 direction); // these two turn the shortest way
Vector3 localRight(const Transform& self);
void setLocalRight(Transform& self, Vector3 direction);
Vector3 LocalRotationVector(const Transform& self, Vector3 vec);
Vector3 LocalInverseRotationVector(const Transform& self, Vector3 vec);

} // namespace TransformExtension

// A node's place in the tree, by nodes instead of transforms. null stands for no node, and so does a
// destroyed one.
namespace SceneNodeExtension {

Transform& transformOf(const SceneNode& go); // throws ArgumentNullException "go" for a destroyed node

SceneNode* parent(const SceneNode& go);
void setParent(SceneNode& go, SceneNode* parent); // keeps the pose in the world
void SetParent(SceneNode& go, SceneNode* parentObj, bool worldPositionStays);
SceneNode* root(const SceneNode& go);
SceneNode* GetChild(const SceneNode& go, int index);
bool IsChildOf(const SceneNode& go, const SceneNode* parentObj); // a node counts as its own child
SceneNode* FindDirect(const SceneNode& go, std::string_view namePath);

// "." is the node itself and ".." its parent. Any other name or path is that of a child; the recursive search
// then goes on below each child in turn, so that a direct child wins over a deeper one.
SceneNode* FindChildDirect(SceneNode& go, std::string_view name, bool recursive);

// Each child is looked at before its own children, and those before the next child.
SceneNode* FindChildByPrefix(SceneNode& go, std::string_view prefix, bool recursive);

// By name at any depth, or by a path from here, which doesn't begin with "/".
SceneNode* FindChildRecursively(SceneNode& go, std::string_view name);

// The one on the way from `go` up to `parent` that is a direct child of `parent`; or null.
SceneNode* FindInParentChildOf(SceneNode& go, const SceneNode& parent);

// A clone below `parent`, in the pose that the original has in the world or in its own parent's space.
SceneNode* InstantiateIntoParent(SceneNode& original, const SceneNode& parent, bool instantiateInWorldSpace);

} // namespace SceneNodeExtension

} // namespace OmbraExtensions
