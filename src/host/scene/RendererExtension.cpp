/*
 * Lets scripts override shader properties on one renderer, exchange its materials or bones as one
 * array object, and find or hide the renderers of a branch. Single-renderer functions pass `self`
 * through alive before they touch it. The setters for arrays convert the whole input with
 * castToList before they assign, so a failed cast leaves the renderer's list as it was. The branch
 * functions share renderersOf and differ in the types they ask for and in how they treat inactive
 * nodes and disabled renderers.
 */
#include "host/scene/RendererExtension.h"

#include "engine/rendering/MeshRenderer.h"
#include "host/scene/Alive.h"

using OmbraEngine::Component;
using OmbraEngine::Material;
using OmbraEngine::MeshRenderer;
using OmbraEngine::Transform;

namespace OmbraExtensions {

namespace {

// elementsOf gives nothing if the object is no array of T, which ends in the throw. Null never
// gets that far and gives an empty list, so passing null clears the materials or bones.
template <class T> std::vector<Ref<T>> castToList(const Object* array) {
    if (!array) return {};
    if (auto elements = Array::elementsOf<T>(*array)) return std::move(*elements);
    throw InvalidCastException(array->type().ToString() + " is no " + T::Type.MakeArrayType().ToString());
}

// Searches once per type, so the result is grouped in the order of `types`. The cast is unchecked:
// pass only types derived from Renderer.
std::vector<Renderer*> renderersOf(const SceneNode& go, std::initializer_list<const TypeInfo*> types,
                                   bool includeInactive) {
    std::vector<Renderer*> renderers;
    for (const TypeInfo* type : types)
        for (Component* found : go.GetComponentsInChildren(*type, includeInactive))
            renderers.push_back(static_cast<Renderer*>(found));
    return renderers;
}

} // namespace

void RendererExtension::SetFloatProperty(Renderer& self, PropertyId property, float value) {
    alive(self).propertyBlock.SetFloat(property, value);
}

void RendererExtension::SetColorProperty(Renderer& self, PropertyId property, Color value) {
    alive(self).propertyBlock.SetColor(property, value);
}

void RendererExtension::SetVectorProperty(Renderer& self, PropertyId property, Vector4 value) {
    alive(self).propertyBlock.SetVector(property, value);
}

void RendererExtension::ClearProperty(Renderer& self) { alive(self).propertyBlock.Clear(); }

Ref<Array> RendererExtension::RawGetSharedMaterials(const Renderer& self) {
    return make<Array>(alive(self).sharedMaterials);
}

void RendererExtension::RawSetSharedMaterials(Renderer& self, const Object* materials) {
    Renderer& renderer = alive(self);
    renderer.sharedMaterials = castToList<Material>(materials);
}

Ref<Array> SkinnedMeshRendererExtension::RawGetBones(const SkinnedMeshRenderer& self) {
    std::vector<Ref<Transform>> bones;
    // A bone that is gone still takes its place, as a null entry, so the later bones keep their
    // index.
    for (const Weak<Transform>& bone : alive(self).bones) bones.emplace_back(bone.get());
    return make<Array>(bones);
}

void SkinnedMeshRendererExtension::RawSetBones(SkinnedMeshRenderer& self, const Object* bones) {
    SkinnedMeshRenderer& renderer = alive(self);
    const std::vector<Ref<Transform>> list = castToList<Transform>(bones);
    // The renderer holds its bones weakly; `list` keeps them only until the function returns.
    renderer.bones.assign(list.begin(), list.end());
}

void SceneNodeExtension::RenderHide(SceneNode& go, bool hide) {
    // The renderers are gathered beforehand, so one that is destroyed by its turn is skipped.
    // Showing again enables whatever it finds, even a renderer that was already off before the
    // hiding.
    for (Renderer* renderer : renderersOf(go, {&Renderer::Type}, false))
        if (!renderer->destroyed()) renderer->setEnabled(!hide);
}

std::vector<Renderer*> SceneNodeExtension::GetRenderersInChildren(const SceneNode& go) {
    std::vector<Renderer*> renderers = renderersOf(go, {&Renderer::Type}, true);
    // Looks at the renderer's own switch, not at whether its node is active.
    std::erase_if(renderers, [](const Renderer* renderer) { return !renderer->enabled(); });
    return renderers;
}

std::vector<Renderer*> SceneNodeExtension::GetMeshRenderersInChildren(const SceneNode& go,
                                                                      bool includeInactive) {
    // There is no filter on enabled here, so disabled renderers are in the result as well.
    return renderersOf(go, {&MeshRenderer::Type, &SkinnedMeshRenderer::Type}, includeInactive);
}

} // namespace OmbraExtensions
