#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/graphics/Primitives.h"
#include "engine/rendering/Renderer.h"

namespace OmbraEngine {

// Draws the mesh of the filter on its node.
class MeshRenderer final : public Renderer {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // A new node, named after the shape, with its filter and its renderer.
    static SceneNode* CreatePrimitive(PrimitiveType type);

    Bounds bounds() const override;

    Ref<Mesh> additionalVertexStreams;

protected:
    void letGo() override;
};

} // namespace OmbraEngine
