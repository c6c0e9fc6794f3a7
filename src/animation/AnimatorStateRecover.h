#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/animation/Animator.h"
#include "util/object/OwnRef.h"

namespace OmbraAssist {

// An Animator begins anew when its node has been inactive. This saves its parameters and states when it is
// switched off, and puts them back when it is switched on.
class AnimatorStateRecover final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // A parameter of the controller, and its saved value.
    class ControllerParameters final : public Object {
    public:
        static TypeInfo Type;
        TypeInfo& type() const override { return Type; }
        static std::span<const Field> fields();

        ControllerParameters() = default;
        explicit ControllerParameters(const OmbraEngine::AnimatorParameter& parameter);

        OmbraEngine::AnimatorParameter::Kind kind = OmbraEngine::AnimatorParameter::Float; // "type"
        bool savedBool = false;
        float savedFloat = 0;
        int savedInt = 0;
        OmbraEngine::AnimatorName name;
        std::int32_t nameHash() const { return name.hash(); }
    };

    std::vector<OwnRef<ControllerParameters>> parameters; // an element may be null
    std::vector<std::optional<std::string>> StateNames;   // for the AnimatorDebugger

    OmbraEngine::Animator* animator();

    void Save();
    void Recover();                  // once for each save
    void EnableRecover(bool enable); // false also drops what was saved

    // The animator has just been told to play that: a save in this frame keeps it.
    void OnBeginPlay(int layerIndex, std::optional<std::string> stateName, float normalizedStartTime);

    // These go to the animator, if it is initialised, and to the saved values.
    void SetBool(std::string_view parameterName, bool value);
    bool GetBool(std::string_view parameterName);
    void SetFloat(std::string_view parameterName, float value);
    float GetFloat(std::string_view parameterName);
    void SetInteger(std::string_view parameterName, int value);
    int GetInteger(std::string_view parameterName);

    static void ClearStaticState() {} // its components share nothing

    void OnEnable() override;
    void OnDisable() override;

private:
    struct MyAnimatorStateInfo {
        static MyAnimatorStateInfo FromAnimatorStateInfo(int savedFrame,
                                                         const OmbraEngine::AnimatorStateInfo& state);

        int savedFrame = 0; // 0: never
        std::int32_t fullPathHash = 0;
        std::optional<std::string> name;
        float normalizedTime = 0;
    };
    struct Run {
        Weak<OmbraEngine::Animator> animator;
        std::vector<MyAnimatorStateInfo> layerInfos;
        bool hasSavedValue = false, enableRecover = true;
    };

    OmbraEngine::Animator* initializedAnimator(); // null when there is none
    ControllerParameters* recordOf(std::string_view parameterName) const;
    void fitLayerInfos(OmbraEngine::Animator& running);

    BeginsAnew<Run> m_run;
};

} // namespace OmbraAssist
