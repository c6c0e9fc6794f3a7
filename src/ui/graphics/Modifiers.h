#pragma once

namespace OmbraEngine {
class Material;
}

// Components that have a say in how the graphic on their node is drawn. It asks them in component order.
namespace OmbraEngine::UI {

class VertexHelper;

class IMeshModifier {
public:
    virtual void ModifyMesh(VertexHelper& mesh) = 0; // only while it is active and enabled

protected:
    ~IMeshModifier() = default;
};

class IMaterialModifier {
public:
    virtual Material* GetModifiedMaterial(Material* baseMaterial) = 0;

protected:
    ~IMaterialModifier() = default;
};

} // namespace OmbraEngine::UI
