#pragma once

#include "util/math/AnimationCurve.h"
#include "util/object/OwnRef.h"
#include "world/drama/CGLuaEvent.h"

// Swings the node that the scripts give it between random places around its own, and puts it back at the end,
// also when it is cut short. Without a node it finishes at once.
class CGLuaEventShake final : public CGLuaEvent {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // How far it swings and how fast, over its time from 0 to 1. Without a curve, 0.
    OwnRef<OmbraEngine::AnimationCurve> m_IntencityCurve, m_FrequencyCurve;

    CGLuaEventShake();
    void Shake(OmbraEngine::SceneNode* go, float intensity, float frequency, float time); // the curves hold
    void Reset() override;
    void ReleaseResource() override;
    void OnDisable() override { putBack(); }

protected:
    void OnUpdate() override;

private:
    struct Shaking {
        Weak<OmbraEngine::SceneNode> node;
        std::optional<float> time;
        bool hasBegun = false;
        float elapsed = 0, nextRefreshTime = 0, refreshInterval = 0;
        OmbraEngine::Vector3 origin, place, target, velocity; // the place is where it has moved the node
    };

    void begin();
    bool holdsNode() const; // no script has finished it, and nothing else has moved the node since
    void putBack();
    OmbraEngine::Vector3 placeAtRest() const;
    void refreshTarget();

    NotCopied<Shaking> m_shaking;
};
