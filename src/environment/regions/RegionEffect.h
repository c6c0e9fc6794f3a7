#pragma once

#include "engine/Scene.h"
#include "engine/ScriptBehaviour.h"
#include "engine/rendering/MeshRenderer.h"
#include "environment/regions/ShapeData.h"

namespace OmbraEngine {
class Mesh;
}

namespace MapEditor {

// Marks the border of an area on the ground. All effects stand below one root, survive scenes, and end with
// the game. A shape goes with the map that was active when it was set.
class RegionEffect : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using Vector3 = OmbraEngine::Vector3;

    // A dynamic effect if it has hits, otherwise a static one. Its node is named after the material.
    static RegionEffect* RegisterEffect(OmbraEngine::Material* mat, bool hasHitEffect);
    static void HitAt(Vector3 position); // where the player is, in every frame
    static void ClearStaticState();

    virtual void SetShape(Shape) {}
    virtual void SetVisible(bool) {}
    virtual void ClearShapes() {}
    virtual void HitAtInternal(Vector3) {}

protected:
    static OmbraEngine::SceneNode& root(); // made when there is none

    // A new node below this one that draws the mesh, without shadows.
    OmbraEngine::MeshRenderer& addPiece(std::string name, OmbraEngine::Mesh& mesh);

    void keepShapeWithMap(); // for whoever has set one

    void letGo() override { m_material = nullptr; }

    Ref<OmbraEngine::Material> m_material;

private:
    static void clearShapesOf(OmbraEngine::Scene map);
    OmbraEngine::Scene m_map; // the shape's
};

} // namespace MapEditor
