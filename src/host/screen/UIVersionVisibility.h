#pragma once

#include "engine/SceneNode.h"
#include "engine/ScriptBehaviour.h"

// Shows or hides nodes by the platform, and by whether this is a version for evaluation. The template that
// carries it sets its values; it decides once, when it starts.
class UIVersionVisibility final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    std::vector<Weak<OmbraEngine::SceneNode>> ControlledObjects;
    bool bShow = false; // stays as it is on any other platform
    bool iOSEvaluationShow = false, iOSNormalShow = false;
    bool AndroidEvaluationShow = false, AndroidNormalShow = false;
    bool WindowsEvaluationShow = false, WindowsNormalShow = false;

    void DetermineVisibility();
    void SetVisibility() const;
    static void SetObjectVisibility(OmbraEngine::SceneNode& obj, bool bVisible); // also moves it to a layer

    void Start() override;
};
