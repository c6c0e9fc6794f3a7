#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/UIListener.h"
#include "engine/graphics/Mesh.h"
#include "engine/rendering/Renderer.h"

// Lays the flat mesh of its node onto uneven ground: each vertex moves straight up or down, within a band
// that widens with the node's scale. It is hidden until the first fit, and fits anew only after a change that
// matters. Whoever hides it later hides it for as long as it hangs there.
class SimpleDecal final : public OmbraEngine::ScriptBehaviour, public OmbraEngine::UIListener {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static bool getHeightFromHeightmap; // the ground is the map's, instead of the terrain's colliders

    float verticleOffset = 0.2f; // how far it floats above the ground

    // How far the ground may rise and fall, at a scale of 1 and at maxScale.
    float upperLimitMin = 1, upperLimitMax = 10, lowerLimitMin = 5, lowerLimitMax = 20;
    float maxScale = 50;
    struct Band {
        float lower, upper; // from the node's height
    };
    Band GetMinMaxLimtByScale(float scale) const;
    Band GetCurrentMinMaxLimit() const;

    // What calls for a new fit: a move, a sum of relative changes of the scale, a turn in degrees. One that
    // comes to rest at another height, as after a leap, is always fitted anew.
    float distanceThreshold = 0.5f, scaleThreshold = 0.3f, angleThreshold = 5;
    int updateInverval = 2; // the least number of frames between two

    // Two neighbours of each vertex, or -1. One that has found no ground in the band is drawn towards them.
    std::vector<int> leftIDs, rightIDs;

    // Only kept.
    bool debug = false;
    static inline bool DrawLimitPreview = false;

    bool UpdateMesh(); // false without a mesh

    void OnEnable() override;
    void onParentChanged() override;
    void OnDestroy() override { Destroy(m_fit.mesh.get()); }
    void LateUpdate() override;

private:
    using Vector3 = OmbraEngine::Vector3;

    void hideUntilFit();
    bool isFitted() const { return lastUpdateFrame >= 0; }
    void noticeChanges();
    void smooth();

    Vector3 lastPosition, lastForward, lastLossyScale;
    Vector3 m_seenAt; // in the last frame
    bool needUpdate = false;
    int lastUpdateFrame = -1; // none while it waits for its first fit

    struct Fit {
        Ref<OmbraEngine::Mesh> mesh; // the node's own
        std::vector<Vector3> vertices;
        std::vector<bool> isOnGround;
    };
    NotCopied<Fit> m_fit;
};
