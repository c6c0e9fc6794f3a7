#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/rendering/Renderer.h"

namespace OmbraEngine {

// How the particles of its node would be drawn. No particle is simulated: it covers the node's place alone.
class ParticleSystemRenderer final : public Renderer {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Bounds bounds() const override { return inWorld({}); }

    std::vector<Ref<Mesh>> meshes;
    int meshCount() const { return static_cast<int>(meshes.size()); }
    Mesh* mesh() const;                                     // the first
    void setMesh(Mesh* mesh);                               // makes it the only one
    void SetMeshes(std::vector<Ref<Mesh>> list, int count); // so many from its start

    std::vector<int> activeVertexStreams; // their kinds, in order
    int activeVertexStreamsCount() const { return static_cast<int>(activeVertexStreams.size()); }

    // Groups of streams, a bit each. They have nothing to do with that list.
    void EnableVertexStreams(int groups) { m_streamGroups |= groups; }
    void DisableVertexStreams(int groups) { m_streamGroups &= ~groups; }
    int GetEnabledVertexStreams(int groups) const { return m_streamGroups & groups; }
    bool AreVertexStreamsEnabled(int groups) const { return GetEnabledVertexStreams(groups) == groups; }

    int renderMode = 0;
    float lengthScale = 2, velocityScale = 0, cameraVelocityScale = 0;
    float normalDirection = 1;
    int alignment = 0;
    Vector3 pivot;
    int sortMode = 0;
    float sortingFudge = 0;
    float minParticleSize = 0, maxParticleSize = 0.5f;
    Ref<Material> trailMaterial;
    int maskInteraction = 0;

protected:
    void letGo() override;

private:
    int m_streamGroups = 0;
};

} // namespace OmbraEngine
