#pragma once

#include "engine/rendering/SkinnedMeshRenderer.h"
#include "util/object/Array.h"

// What scripts can ask of renderers beyond the engine's own operations. Where `self` was destroyed, each
// throws ArgumentNullException "self".
namespace OmbraExtensions {

using OmbraEngine::Color;
using OmbraEngine::PropertyId;
using OmbraEngine::Renderer;
using OmbraEngine::SceneNode;
using OmbraEngine::SkinnedMeshRenderer;
using OmbraEngine::Vector4;

namespace RendererExtension {

// For this renderer alone: its materials stay shared, and its other overrides stay.
void SetFloatProperty(Renderer& self, PropertyId property, float value);
void SetColorProperty(Renderer& self, PropertyId property, Color value);
void SetVectorProperty(Renderer& self, PropertyId property, Vector4 value);
void ClearProperty(Renderer& self); // all of them

// The list as one object. Null is an empty one; what is no array of materials is an invalid cast.
Ref<Array> RawGetSharedMaterials(const Renderer& self);
void RawSetSharedMaterials(Renderer& self, const Object* materials);

} // namespace RendererExtension

namespace SkinnedMeshRendererExtension { // the same for an array of transforms

Ref<Array> RawGetBones(const SkinnedMeshRenderer& self);
void RawSetBones(SkinnedMeshRenderer& self, const Object* bones);

} // namespace SkinnedMeshRendererExtension

namespace SceneNodeExtension { // on the node and below it

void RenderHide(SceneNode& go, bool hide);                          // leaves inactive nodes alone
std::vector<Renderer*> GetRenderersInChildren(const SceneNode& go); // the enabled ones, on inactive nodes too
std::vector<Renderer*> GetMeshRenderersInChildren(const SceneNode& go, bool includeInactive); // skinned last

} // namespace SceneNodeExtension

} // namespace OmbraExtensions
