#pragma once

#include "animation/MoveSpeedConfig.h"
#include "engine/ScriptBehaviour.h"
#include "engine/animation/Animator.h"
#include "util/TextMap.h"
#include "util/object/OwnRef.h"

// The settings of a character's model. It stands on the node of the model's animator.
class KZModelConfig final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    bool IsPlayerModel = false, IsHostModel = false, InitialShadowEnabled = false; // for the scripts
    OwnRef<::MoveSpeedConfig> MoveSpeedConfig;

    // Sets the animator's "speed" to the gait that fits: -1 backwards, 0 standing, 1 walk, 2 run, 3 sprint.
    void SetupAnimationSpeed(float moveSpeed);

    bool WarnDestroy() const { return m_state.warnDestroy; }
    void setWarnDestroy(bool warn) { m_state.warnDestroy = warn; }
    void OnDestroy() override;

    // The bones by their names; of two with one name the later. A model with these settings keeps the map of
    // the first root that it is asked for.
    using Bones = TextMap<Weak<OmbraEngine::Transform>>;
    static Bones bonesBelow(const OmbraEngine::SceneNode& root);
    const Bones& TransformMap(const OmbraEngine::SceneNode& root);

private:
    float gaitFor(float moveSpeed) const;

    struct State {
        bool warnDestroy = false;
        Bones transformMap;
    };
    NotCopied<State> m_state;
};
