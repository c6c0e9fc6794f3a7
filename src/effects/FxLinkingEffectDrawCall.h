#pragma once

#include "assets/HeldResource.h"
#include "effects/FxLinkingEffect.h"
#include "engine/rendering/MeshRenderer.h"

#include <unordered_map>

// One mesh for all beams whose materials have the same name. Each has a range in it, two vertices a point and
// six indices a segment, which are zeros while the segment isn't drawn. It destroys itself when it has been
// empty for a while.
class FxLinkingEffectDrawCall final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static constexpr int layer = 15;
    static constexpr float m_cacheTime = 30;

    static FxLinkingEffectDrawCall& RegisterDrawCall(FxLinkingEffect& effect); // finds it, or makes it
    static void ClearStaticState();                                            // destroys them all

    // False when it has a range already, unless it was fading out: then that ends, and it keeps the range.
    bool AddLinkingEffectToDrawCall(FxLinkingEffect& effect);
    void RemoveLinkingEffectFromDrawCall(FxLinkingEffect& effect); // with its fade-out
    void AddFadeOutSegmentData(FxLinkingEffect& effect) { m_batch.fadingOut.emplace_back(&effect); }
    // Hidden points at the ends fall onto the nearest visible one.
    void UpdateDrawCallMesh(FxLinkingEffect& effect, std::span<const FxLinkingEffect::SEGMENT_DATA> points);

    const std::vector<OmbraEngine::Vector3>& verts() const { return m_batch.verts; }
    const std::vector<OmbraEngine::Vector2>& uvs() const { return m_batch.uvs; }
    const std::vector<OmbraEngine::Color32>& colors() const { return m_batch.colors; }
    const std::vector<int>& indices() const { return m_batch.indices; }

    void LateUpdate() override;

protected:
    void sayFarewell() override;

private:
    struct MESH_INDEX_INFO {
        std::size_t vertsIndexOffset, vertsLength, indicesIndexOffset, indicesLength;
        std::size_t firstVisible = 0, lastVisible = 0; // points; the segments between them are drawn
    };

    void setUp();
    void takeMaterial(const FxLinkingEffect& effect);
    void SetCapacity(std::size_t capacity);
    void UpdateMeshIndexInfo(const MESH_INDEX_INFO& range);
    void UpdateFadeOut();

    struct Batch {
        std::unordered_map<FxLinkingEffect*, MESH_INDEX_INFO> ranges; // a beam leaves before it is freed
        std::vector<FxLinkingEffect*> fadingOut;
        std::vector<OmbraEngine::Vector3> verts;
        std::vector<OmbraEngine::Vector2> uvs;
        std::vector<OmbraEngine::Color32> colors;
        std::vector<int> indices;
        Ref<OmbraEngine::Mesh> mesh;
        Weak<OmbraEngine::MeshRenderer> renderer;
        HeldResource resource; // keeps the material when the effect that brought it has expired
        double lastReleaseTime = 0;
    };
    NotCopied<Batch> m_batch;
};
