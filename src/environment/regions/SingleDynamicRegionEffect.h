#pragma once

#include "engine/SceneNode.h"
#include "engine/graphics/Mesh.h"
#include "engine/rendering/MeshRenderer.h"

namespace MapEditor {

// One cell of a dynamic region effect: an upright square with a material of its own.
struct SingleDynamicRegionEffect {
    using Vector3 = OmbraEngine::Vector3;

    bool isWhole() const { return meshRenderer && mesh; }
    void SetMaterial(const OmbraEngine::Material& original); // takes a copy
    void SetScale(float scale);
    void SetPositionAndNormal(Vector3 position, Vector3 normal); // without a normal it keeps its rotation

    Weak<OmbraEngine::SceneNode> gameObj;
    Weak<OmbraEngine::MeshRenderer> meshRenderer;
    Weak<OmbraEngine::Mesh> mesh;
};

} // namespace MapEditor
