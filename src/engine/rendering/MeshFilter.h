#pragma once

#include "engine/Component.h"
#include "engine/graphics/Mesh.h"
#include "engine/rendering/OwnCopies.h"

namespace OmbraEngine {

// Holds the mesh that the mesh renderer on its node draws.
class MeshFilter final : public Component {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Ref<Mesh> sharedMesh;

    // The same, to be changed for this node alone: it first gets a clone of its own, or an empty mesh, once.
    Mesh* mesh();
    void setMesh(Mesh* mesh) { sharedMesh = mesh; }

protected:
    void letGo() override;

private:
    OwnCopies<Mesh> m_own;
};

} // namespace OmbraEngine
