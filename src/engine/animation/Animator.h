#pragma once

#include "engine/animation/AnimationPlayer.h"
#include "engine/animation/AnimatorRig.h"
#include "engine/animation/StateMachine.h"

namespace OmbraEngine {

enum class AnimatorUpdateMode { Normal, PhysicsStep, UnscaledTime };
enum class AnimatorCullingMode { AlwaysAnimate, CullTransformUpdates, CullCompletely };

// Runs the state machines of a controller, steered by parameters. A parameter, a state or a layer that isn't
// there is a warning: it reads as 0, and nothing changes.
//
// While its node is inactive it keeps its state, and it starts anew with the first question after that. So
// its neighbours can save it in their OnDisable and restore it in their OnEnable, whichever comes first.
class Animator final : public AnimationPlayer, public AnimatorRig {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using Key = AnimatorKey;
    using Moment = std::optional<float>; // within a state
    static constexpr int anyLayer = -1;  // the first that has the state
    static std::int32_t StringToHash(std::string_view text) { return animatorHash(text); }

    Ref<RuntimeAnimatorController> controller; // with another one it starts anew
    float speed = 1;
    AnimatorUpdateMode updateMode = AnimatorUpdateMode::Normal;
    bool fireEvents = true, logWarnings = true;

    bool isInitialized() const;   // it has a controller, and its node is active or has been
    void Rebind();                // starts anew
    void Evaluate(float seconds); // does at once what a frame does

    // Parameters.
    std::vector<AnimatorParameter> parameters();
    float GetFloat(Key name);
    void SetFloat(Key name, float value);
    void SetFloat(Key name, float value, float dampTime, float deltaTime); // one step towards it
    int GetInteger(Key name);
    void SetInteger(Key name, int value);
    bool GetBool(Key name); // or a trigger
    void SetBool(Key name, bool value);
    void SetTrigger(Key name); // until a transition has used it
    void ResetTrigger(Key name);
    Vector3 GetVector(Key name);
    void SetVector(Key name, Vector3 value);
    Quaternion GetRotation(Key name);
    void SetRotation(Key name, Quaternion value);

    // Layers.
    int layerCount() { return int(run().machines.size()); }
    std::optional<std::string> GetLayerName(int layer);
    int GetLayerIndex(std::string_view name); // -1 when there is none
    float GetLayerWeight(int layer);
    void SetLayerWeight(int layer, float weight);

    // States, by their names or their full paths. During a transition the current one is the one it leaves.
    bool HasState(int layer, std::int32_t hash);
    std::vector<Ref<AnimatorStateBehaviour>> GetStateBehaviours(std::int32_t hash, int layer);
    bool IsInTransition(int layer);
    AnimatorStateInfo GetCurrentAnimatorStateInfo(int layer);
    AnimatorStateInfo GetNextAnimatorStateInfo(int layer);
    AnimatorTransitionInfo GetAnimatorTransitionInfo(int layer);
    std::vector<AnimatorClipInfo> GetCurrentAnimatorClipInfo(int layer);
    std::vector<AnimatorClipInfo> GetNextAnimatorClipInfo(int layer);

    // The state changes at once, the pose in the next pass. Without a moment, a state that is playing goes
    // on. Times are in lengths of the states (a duration in those of the one that is left), or in seconds;
    // `done` is the share of the transition that is skipped.
    void Play(Key state, int layer = anyLayer, Moment time = {});
    void PlayInSeconds(Key state, int layer = anyLayer, Moment time = {});
    void CrossFade(Key state, float duration, int layer = anyLayer, Moment offset = {}, float done = 0);
    void CrossFadeInSeconds(Key state, float duration, int layer = anyLayer, Moment offset = {},
                            float done = 0);
    void ForceStateNormalizedTime(float time); // of the current state of the first layer

    // Only recorded.
    Ref<Avatar> avatar;
    bool applyRootMotion = false;
    AnimatorCullingMode cullingMode = AnimatorCullingMode::AlwaysAnimate;

    void Awake() override { m_run.wasActive = true; }
    void OnDisable() override;

protected:
    void advance(const Time& time, Notices& notices) override;
    void letGo() override;

private:
    struct Run {
        Ref<RuntimeAnimatorController> controller;
        Ref<AnimatorController> data;
        AnimatorValues values{};
        std::vector<StateMachine> machines;
        bool wasActive = false, isOver = false;
    };
    using Kind = AnimatorParameter::Kind;
    enum class Unit { Lengths, Seconds };

    Run& run();
    void warnOf(std::string_view missing) const;
    AnimatorValues::Value* valueOf(Key name, Kind kind);
    void setNumber(Key name, Kind kind, double number);
    double numberOf(Key name, Kind kind);
    StateMachine* machineOf(int layer);
    void goTo(Key state, int layer, Unit unit, float duration, Moment time, float done);
    void step(float seconds, Notices& notices);
    void tellBehaviours(StateMachine& machine, int layer, Notices& notices);

    NotCopied<Run> m_run;
};

} // namespace OmbraEngine
