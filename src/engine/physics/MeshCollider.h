#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/physics/Collider.h"

namespace OmbraEngine {

// Collides with the triangles that its mesh had when it was set. After changing the mesh, set it again.
class MeshCollider final : public Collider {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Mesh* sharedMesh() const { return m_mesh.get(); }
    void setSharedMesh(Mesh* mesh);

    // A convex one fills the hull around its vertices. Rays still meet its triangles.
    bool convex() const { return m_convex; }
    void setConvex(bool convex);

    bool inflateMesh = false, smoothSphereCollisions = true;
    int cookingOptions = 0;
    float skinWidth = 0.01f;

    // One channel's coordinate at a place in a triangle; 0 where the mesh has none.
    enum class Channel { First, Second };
    Vector2 textureCoordinate(Channel channel, int triangle, Vector3 barycentric) const;

    Solid solidAt(Vector3 position, Quaternion rotation) const override;
    void OnLoaded() override { setSharedMesh(sharedMesh()); } // the mesh may have been filled after it

protected:
    void letGo() override;

private:
    Ref<Mesh> m_mesh;
    std::shared_ptr<const Triangles> m_triangles;
    bool m_convex = false;
};

} // namespace OmbraEngine
