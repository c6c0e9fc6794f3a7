#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/animation/AnimationClip.h"
#include "util/object/OwnRef.h"

// A clip that drives the fields of the EnvironmentSettingsAnimator, and the groups of the sky's values that
// it then takes over. It goes by the name of its node.
class EnvironmentSettingsAnimation final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum ControlledParam : int {
        AmbientColorAndIntensity = 1,
        Lightmap = 2,
        Fog = 4,
        AltitudeFog = 8,
        Flare = 16,
        // These have no bits of their own: each also controls the flare and one of the first three.
        LightRotationEuler = 17,
        ShadowStrength = 18,
        LensFlareRotationEuler = 20
    };
    Ref<OmbraEngine::AnimationClip> clip;
    int layer = 0;
    ControlledParam controlledParam{};

    // Kept for the scripts.
    enum class AnimationMode { Normal, StopOther };
    enum class BlendMode { None, Override, Blend, Offset };
    AnimationMode aniMode = AnimationMode::Normal;
    OwnRef<OmbraEngine::AnimationCurve> scaleCurve = make<OmbraEngine::AnimationCurve>();
};
