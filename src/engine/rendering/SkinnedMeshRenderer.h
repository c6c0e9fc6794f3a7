#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/rendering/Renderer.h"

#include <map>

namespace OmbraEngine {

enum class SkinQuality { Automatic, OneBone, TwoBones, FourBones = 4 }; // how many move one vertex

// Draws a mesh that follows bones.
class SkinnedMeshRenderer final : public Renderer {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Bounds bounds() const override { return inWorld(localBounds()); }
    Bounds localBounds() const; // the mesh's, until others are set
    void setLocalBounds(Bounds bounds) { m_localBounds = bounds; }

    // Makes `target` the shape that the bones give the mesh now, in the space of this node. A vertex without
    // a bone stays where it is.
    void BakeMesh(Mesh& target) const;

    // They are recorded, and bend nothing. An index below 0 is refused.
    float GetBlendShapeWeight(int index) const;
    void SetBlendShapeWeight(int index, float weight);

    Ref<Mesh> sharedMesh;
    std::vector<Weak<Transform>> bones; // in the order of the mesh's bind poses
    SkinQuality quality = SkinQuality::Automatic;
    bool updateWhenOffscreen = false;

protected:
    void letGo() override;

private:
    std::optional<Bounds> m_localBounds;
    std::map<int, float> m_blendShapeWeights;
};

} // namespace OmbraEngine
