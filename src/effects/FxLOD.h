#pragma once

#include "effects/FxPlayFlags.h"
#include "engine/ScriptBehaviour.h"
#include "engine/rendering/ParticleSystem.h"
#include "engine/rendering/TrailRenderer.h"

class FxLinkingEffect;

// On the root of a template: what the effect shows and costs at each level of detail, and which of its parts
// must be told when it starts, stops, is scaled or moves over the ground. An entry that is gone, or has no
// partner in a parallel list, is passed over.
class FxLOD final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    template <class T> using Parts = std::vector<Weak<T>>;
    using Renderer = OmbraEngine::Renderer;
    enum SceneNodeFlags { AlliesOnly = 1, EnemyOnly = 2 };

    // A key object shows from the level of its priority on. At level 0, those of priority -1 stand in for
    // all.
    Parts<OmbraEngine::SceneNode> allKeySceneNodes;
    std::vector<int> priorities;
    std::vector<int> flags; // may be shorter
    std::vector<float> costLevels;

    Parts<OmbraEngine::ParticleSystem> particleSystems;
    Parts<FxLinkingEffect> linkingEffects;
    Parts<Renderer> suddenDisappearRenderers;          // off as soon as it stops emitting
    Parts<Renderer> oriHiddenSuddenDisappearRenderers; // those of them that begin switched off
    std::string billboardScaleProperty = "_Scale", billboardOffsetProperty = "_DistanceOffset";

    // What lies on the ground, and where it goes when there is none.
    Parts<OmbraEngine::Transform> alignGroundTransforms;
    std::vector<OmbraEngine::Vector3> alignGroundLocalPosition;
    std::vector<OmbraEngine::Quaternion> alignGroundLocalRotation;
    static bool getNormalFromHeightmap; // the ground is the map's, instead of the terrain's colliders

    void TurnEnable(bool enable, int threshold, float scale, FxPlayFlags enableFlags);
    void Stop(); // emits no more; the key objects stay
    void ClearTrail();
    float GetParticleSystemsMaxLifeTime() const;
    bool CheckEnableFlags(std::size_t index, FxPlayFlags enableFlags) const;

    // Trails and billboards don't follow the scale of a node: they are found, and scaled from these sizes.
    void RecordSizeInformation();
    bool IsSizeRecorded() const { return m_sizeInfoRecorded; }

    // For authors.
    void RecordHiddenRenderers();
    void ResetPosRot();

    void Awake() override { requireSizes(); }
    void LateUpdate() override;

private:
    void switchKeyObjects(std::optional<int> threshold, FxPlayFlags enableFlags);
    void requireSizes();
    void rescale(float scale);
    std::size_t alignedCount() const;
    void putBack(std::size_t aligned);
    void AlignToGround();

    Parts<OmbraEngine::TrailRenderer> trailRenderers;
    std::vector<float> oriTrailStartSize, m_oriTrailEndSize;
    Parts<Renderer> billBoards;
    std::vector<float> oriBillBoardsSize;
    bool m_sizeInfoRecorded = false;
    float m_appliedScale = 1;
    bool m_hasStopped = true; // or never started

    OmbraEngine::Vector3 lastPosition, m_seenAt; // at the last fit, and in the last frame
    bool needAlignGround = false;
};
