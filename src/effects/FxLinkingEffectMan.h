#pragma once

#include "effects/FxLinkingEffect.h"

// Drives the beams of one effect, and is what scripts tell where they go. A beam's edges are worked out anew
// only when something has changed. When an end is gone or inactive, all of them vanish at once.
class FxLinkingEffectMan final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using Parts = std::vector<Weak<FxLinkingEffect>>;

    // The camera whose moves all managers watch; none: the main camera. The beams have a slot of their own.
    static void SetCurrentCamera(OmbraEngine::Camera* camera);

    void SetAllLinkingEffects(Parts parts) { m_allLinkingEffects = std::move(parts); }
    void SetLinkingTransforms(OmbraEngine::Transform* origin,
                              OmbraEngine::Transform* target); // null: that end stays
    void SetLinkingFadeSpeed(float speed);

    // The parts that are enabled, also on an inactive node.
    void Play();
    void Stop(bool isDestroy); // and the FxLOD of this node

    void Start() override;
    void Update() override;

private:
    template <class Step> void forEachPart(Step step);
    bool cameraHasMoved();

    Parts m_allLinkingEffects;
    OmbraEngine::Vector3 preCamPos;
};
