/*
 * Gives a node's mesh a renderer: it takes its box from the mesh filter beside it, and builds
 * whole nodes for the primitive shapes. The filter is looked up at each call, so a changed mesh or
 * filter shows at once.
 */
#include "engine/rendering/MeshRenderer.h"

#include "engine/Engine.h"
#include "engine/graphics/BuiltInAssets.h"
#include "engine/rendering/MeshFilter.h"
#include "util/object/Field.h"

namespace OmbraEngine {

constinit TypeInfo MeshRenderer::Type{describe<MeshRenderer, Renderer>("OmbraEngine.MeshRenderer")};

std::span<const Field> MeshRenderer::fields() {
    static constexpr Field all[]{stored<&MeshRenderer::additionalVertexStreams>("additionalVertexStreams")};
    return all;
}

SceneNode* MeshRenderer::CreatePrimitive(PrimitiveType type) {
    BuiltInAssets& builtIn = enginePart<BuiltInAssets>();
    SceneNode* node = SceneNode::Create(std::string(nameOf(type)));
    node->AddComponent<MeshFilter>()->sharedMesh = builtIn.mesh(type);
    node->AddComponent<MeshRenderer>()->setSharedMaterial(builtIn.material(BuiltInAssets::Use::Surface));
    return node;
}

Bounds MeshRenderer::bounds() const {
    const MeshFilter* filter = sceneNode()->GetComponent<MeshFilter>();
    // Without a filter or a mesh, a default box goes through inWorld, so the caller still gets a
    // box.
    return inWorld(filter && filter->sharedMesh ? filter->sharedMesh->bounds() : Bounds());
}

void MeshRenderer::letGo() {
    // This override replaces the base's, which has to be called by name to run.
    Renderer::letGo();
    additionalVertexStreams = nullptr;
}

} // namespace OmbraEngine
