/*
 * Builds the class tables for renderers, mesh filters and skinned meshes. Renderer and
 * SkinnedMeshRenderer are each put together from two tables, one with the engine's members and one
 * with extension functions, which withExtensions joins at the end. The helpers above the tables
 * cover calls that don't map onto one member: switches over a mode, raw lists, and property blocks
 * passed in and out.
 */
#include "bindings/engine/Extensions.h"
#include "bindings/engine/graphics/PropertyName.h"
#include "engine/graphics/MaterialPropertyBlock.h"
#include "engine/rendering/MeshFilter.h"
#include "engine/rendering/MeshRenderer.h"
#include "host/lua/Class.h"
#include "host/lua/RawList.h"
#include "host/scene/RendererExtension.h"

using namespace LuaInterface;
using namespace OmbraEngine;
using namespace OmbraExtensions;

namespace Bindings {

namespace {

// The older switches, each of which stands for a mode.
template <int Renderer::*Mode> bool isOn(const Renderer& renderer) { return renderer.*Mode != 0; }
// A switch and its mode share one int, so the last write wins, whichever of the two names a script
// uses.
template <int Renderer::*Mode> void turn(Renderer& renderer, bool on) {
    // Writes only when the answer would change, so a finer mode survives: with mode 2, turning on
    // keeps 2 and turning off gives 0; from 0, turning on gives 1. Without the test, turning on
    // would reset 2 to 1.
    if (on != isOn<Mode>(renderer)) renderer.*Mode = on;
}

void SetSharedMaterialsNoAlloc(Renderer& renderer, RawList<Ref<Material>> list) {
    // The list came by value and isn't used afterwards, so its elements can be moved. The former
    // materials are replaced, and an empty list leaves none.
    renderer.sharedMaterials = std::move(list.elements);
}

void SetPropertyBlock(Renderer& renderer, const MaterialPropertyBlock* block) {
    // Null stands for no overrides and gives the renderer an empty set of values. Otherwise the
    // renderer gets a ShaderValues object of its own, built from the block, and keeps no pointer
    // to the block.
    renderer.propertyBlock = block ? ShaderValues(*block) : ShaderValues();
}
void GetPropertyBlock(const Renderer& renderer, MaterialPropertyBlock& block) {
    // Assigns only the ShaderValues part of the block, in place of what that part held. The block
    // comes by reference and so has to exist, unlike in SetPropertyBlock.
    static_cast<ShaderValues&>(block) = renderer.propertyBlock;
}

// What the engine writes into a list doesn't reach the scripts.
void GetClosestReflectionProbes(Renderer&, std::vector<ReflectionProbeBlendInfo>) {}

void SetBonesNoAlloc(SkinnedMeshRenderer& renderer, RawList<Ref<Transform>> list) {
    // Drops the previous bones and takes over the list one element at a time, so the two
    // containers needn't be of the same type, as they must be for the move in
    // SetSharedMaterialsNoAlloc.
    renderer.bones.assign(list.elements.begin(), list.elements.end());
}

} // namespace

ClassTable renderer() {
    // These rows point at functions of RendererExtension and not of Renderer, so they are
    // collected in a table of their own and joined to the other one below.
    const ClassTable extensions =
        Class<Renderer>()
            .method<&RendererExtension::SetFloatProperty>("SetFloatProperty")
            .method<&RendererExtension::SetColorProperty>("SetColorProperty")
            .method<&RendererExtension::SetVectorProperty>("SetVectorProperty")
            .method<&RendererExtension::ClearProperty>("ClearProperty")
            .method<&RendererExtension::RawGetSharedMaterials>("RawGetSharedMaterials")
            .method<&RendererExtension::RawSetSharedMaterials>("RawSetSharedMaterials");
    // material and sharedMaterial read through different getters but write through the same
    // setter, so assigning either calls setSharedMaterial. castShadows, motionVectors and
    // useLightProbes are on/off views of mode fields that also have rows of their own.
    const ClassTable own =
        EngineClass<Renderer>()
            .property<&Renderer::enabled, &Renderer::setEnabled>("enabled")
            .property<&Renderer::bounds>("bounds")
            .property<&Renderer::isVisible>("isVisible")
            .property<&Renderer::isPartOfStaticBatch>("isPartOfStaticBatch")
            .property<&Renderer::worldToLocalMatrix>("worldToLocalMatrix")
            .property<&Renderer::localToWorldMatrix>("localToWorldMatrix")
            .property<&Renderer::material, &Renderer::setSharedMaterial>("material")
            .property<&Renderer::sharedMaterial, &Renderer::setSharedMaterial>("sharedMaterial")
            .property<&Renderer::materials, &Renderer::setMaterials>("materials")
            .field<&Renderer::sharedMaterials>("sharedMaterials")
            .method<&SetSharedMaterialsNoAlloc>("SetSharedMaterialsNoAlloc")
            .method<&SetPropertyBlock>("SetPropertyBlock")
            .method<&GetPropertyBlock>("GetPropertyBlock")
            .property<&Renderer::sortingLayerName, &Renderer::setSortingLayerName>("sortingLayerName")
            .field<&Renderer::sortingLayerID>("sortingLayerID")
            .field<&Renderer::sortingOrder>("sortingOrder")
            .field<&Renderer::shadowCastingMode>("shadowCastingMode")
            .field<&Renderer::motionVectorGenerationMode>("motionVectorGenerationMode")
            .field<&Renderer::lightProbeUsage>("lightProbeUsage")
            .property<&isOn<&Renderer::shadowCastingMode>, &turn<&Renderer::shadowCastingMode>>("castShadows")
            .property<&isOn<&Renderer::motionVectorGenerationMode>,
                      &turn<&Renderer::motionVectorGenerationMode>>("motionVectors")
            .property<&isOn<&Renderer::lightProbeUsage>, &turn<&Renderer::lightProbeUsage>>("useLightProbes")
            .field<&Renderer::receiveShadows>("receiveShadows")
            .field<&Renderer::allowOcclusionWhenDynamic>("allowOcclusionWhenDynamic")
            .field<&Renderer::reflectionProbeUsage>("reflectionProbeUsage")
            .field<&Renderer::lightProbeProxyVolumeOverride>("lightProbeProxyVolumeOverride")
            .field<&Renderer::probeAnchor>("probeAnchor")
            .field<&Renderer::lightmapIndex>("lightmapIndex")
            .field<&Renderer::lightmapScaleOffset>("lightmapScaleOffset")
            .field<&Renderer::realtimeLightmapIndex>("realtimeLightmapIndex")
            .field<&Renderer::realtimeLightmapScaleOffset>("realtimeLightmapScaleOffset")
            .method<&GetClosestReflectionProbes>("GetClosestReflectionProbes");
    return withExtensions(own, extensions);
}

ClassTable reflectionProbeBlendInfo() {
    return Class<ReflectionProbeBlendInfo>()
        .reflectOnly()
        .field<&ReflectionProbeBlendInfo::probe>("probe")
        .field<&ReflectionProbeBlendInfo::weight>("weight");
}

ClassTable meshFilter() {
    // mesh goes through a getter and a setter, while sharedMesh is the bare field, so the two rows
    // aren't interchangeable.
    return EngineClass<MeshFilter>()
        .field<&MeshFilter::sharedMesh>("sharedMesh")
        .property<&MeshFilter::mesh, &MeshFilter::setMesh>("mesh");
}

ClassTable meshRenderer() {
    return EngineClass<MeshRenderer>().field<&MeshRenderer::additionalVertexStreams>(
        "additionalVertexStreams");
}

ClassTable skinnedMeshRenderer() {
    const ClassTable extensions = Class<SkinnedMeshRenderer>()
                                      .method<&SkinnedMeshRendererExtension::RawGetBones>("RawGetBones")
                                      .method<&SkinnedMeshRendererExtension::RawSetBones>("RawSetBones");
    // Scripts can replace the bones through the field or through SetBonesNoAlloc, and both write
    // the same member.
    const ClassTable own =
        EngineClass<SkinnedMeshRenderer>()
            .field<&SkinnedMeshRenderer::bones>("bones")
            .method<&SetBonesNoAlloc>("SetBonesNoAlloc")
            .property<&SkinnedMeshRenderer::localBounds, &SkinnedMeshRenderer::setLocalBounds>("localBounds")
            .field<&SkinnedMeshRenderer::quality>("quality")
            .field<&SkinnedMeshRenderer::sharedMesh>("sharedMesh")
            .field<&SkinnedMeshRenderer::updateWhenOffscreen>("updateWhenOffscreen")
            .method<&SkinnedMeshRenderer::BakeMesh>("BakeMesh")
            .method<&SkinnedMeshRenderer::GetBlendShapeWeight>("GetBlendShapeWeight")
            .method<&SkinnedMeshRenderer::SetBlendShapeWeight>("SetBlendShapeWeight");
    return withExtensions(own, extensions);
}

} // namespace Bindings
