#pragma once

#include "animation/LitAnimatorLayer.h"
#include "engine/ScriptBehaviour.h"

// The game's own, light animator: a state machine for each layer, steered by parameters, which plays its
// clips on the Animation that has them, on its node or below. Switched off, it holds them where they are;
// when its node becomes inactive it begins anew, and when only that of the Animation does, it goes on
// afterwards.
class LitAnimator final : public OmbraEngine::ScriptBehaviour, public OmbraEngine::Animation::Seeker {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using Layers = std::vector<OwnRef<LitAnimatorLayer>>; // an element may be null

    // A callback that is an object, so that whoever added it can name it again.
    class LitAnimatorEventhandler final : public Object {
    public:
        static TypeInfo Type;
        TypeInfo& type() const override { return Type; }

        using Call = std::function<void(LitAnimator&, LitAnimatorState&)>;
        explicit LitAnimatorEventhandler(Call call) : Invoke(std::move(call)) {}
        const Call Invoke;
    };

    std::optional<std::string> sourceAnimatorPath, sourceAvatorPath; // only recorded

    const Layers& layers() const { return m_layers; }
    void setLayers(Layers layers);
    const LitAnimatorParameters& parameters() const { return m_parameters; }
    void setParameters(LitAnimatorParameters parameters);
    void Clear(); // makes it a new one

    OmbraEngine::Animation* animation();
    std::vector<Ref<OmbraEngine::AnimationState>> GetAnimationState();
    float speed() const { return m_run.speed; }
    // Of all clips; in a pause, from its end on. Clips that come later get it too, unless they have one of
    // their own by then.
    void setSpeed(float speed);

    // By name or by LitParameterName's hash; one that isn't there is a warning. While it is enabled, the
    // layers decide anew as soon as one is set.
    LitAnimatorParameter* GetParameter(std::int32_t nameHash);
    LitAnimatorParameter* GetParameter(std::string_view name);
    void SetBool(std::string_view name, bool value) { setBool(GetParameter(name), value); }
    void SetBool(std::int32_t nameHash, bool value) { setBool(GetParameter(nameHash), value); }
    void SetTrigger(std::string_view name) { SetBool(name, true); }
    void SetTrigger(std::int32_t nameHash) { SetBool(nameHash, true); }
    void SetFloat(std::string_view name, float value) { setFloat(GetParameter(name), value); }
    void SetFloat(std::int32_t nameHash, float value) { setFloat(GetParameter(nameHash), value); }
    void ResetTrigger(std::string_view name) { resetTrigger(GetParameter(name)); }
    void ResetTrigger(std::int32_t nameHash) { resetTrigger(GetParameter(nameHash)); }

    LitAnimatorState* GetStatebyName(std::string_view name) const;
    bool HasState(int layer, std::int32_t stateNameHash) const;             // the Animator's hash
    void Play(std::string_view stateName, int layer, float normalizedTime); // starts no clip

    // Null changes nothing. Of a handler that was added twice, the later one is removed.
    void AddEnterHandler(LitAnimatorEventhandler* handler) { add(m_run.OnStateEnter, handler); }
    void RemoveEnterHandler(LitAnimatorEventhandler* handler) { remove(m_run.OnStateEnter, handler); }
    void AddExitHandler(LitAnimatorEventhandler* handler) { add(m_run.OnStateExit, handler); }
    void RemoveExitHandler(LitAnimatorEventhandler* handler) { remove(m_run.OnStateExit, handler); }

    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

protected:
    void letGo() override;
    void onAnimationNews() override { m_run.hasNews = true; }

private:
    using Handlers = std::vector<Ref<LitAnimatorEventhandler>>;
    struct Run {
        Weak<OmbraEngine::Animation> animation;
        bool hasNews = true, isAway = false; // about that one, or another that may be the better one
        Weak<OmbraEngine::Animation> connected;
        bool isConnected = false, areNamesChecked = false;
        bool paused = false, hasNewSpeed = false;
        float speed = 1;
        int timesHidden = 0; // the connected Animation, as far as the machines know
        std::vector<std::pair<Weak<OmbraEngine::AnimationState>, float>> oriStateSpeeds;
        Handlers OnStateEnter, OnStateExit;
    };

    static void add(Handlers& handlers, LitAnimatorEventhandler* handler);
    static void remove(Handlers& handlers, LitAnimatorEventhandler* handler);
    LitAnimatorMachine::StateEventHandle telling(Handlers Run::*handlers);
    bool mayPlay(const OmbraEngine::Animation& animation) const;
    void connect();
    template <class Step> void eachMachine(Step step);

    void setBool(LitAnimatorParameter* parameter, bool value);
    void setFloat(LitAnimatorParameter* parameter, float value);
    static void resetTrigger(LitAnimatorParameter* parameter);
    void ParameterChanged();
    bool takeUp();
    void PauseAnimation();
    void ResumeAnimation();

    // Those that are replaced stay until the end of the frame: one of their machines may be the caller.
    struct OwnLayers : Layers {
        OwnLayers() = default;
        OwnLayers(const OwnLayers&) = delete;
        OwnLayers& operator=(const OwnLayers& other) { return *this = Layers(other); }
        OwnLayers& operator=(Layers layers);
    };

    OwnLayers m_layers;
    LitAnimatorParameters m_parameters;
    BeginsAnew<Run> m_run;
};
