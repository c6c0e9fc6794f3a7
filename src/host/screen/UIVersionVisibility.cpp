/*
 * Chooses one of six flags by platform and evaluation mode and applies it to the listed nodes.
 * Start must choose before it applies, because SetVisibility only reads what DetermineVisibility
 * left in bShow.
 */
#include "host/screen/UIVersionVisibility.h"

#include "host/StartConfig.h"
#include "host/scene/LayerDef.h"
#include "util/object/Field.h"

using OmbraAssist::LayerDef;

constinit TypeInfo UIVersionVisibility::Type{
    describe<UIVersionVisibility, OmbraEngine::ScriptBehaviour>("UIVersionVisibility")};

// bShow is listed with the six flags, so it too can come with a value, which then serves on a
// platform that the switch below does not handle.
std::span<const Field> UIVersionVisibility::fields() {
    static constexpr Field all[]{
        stored<&UIVersionVisibility::ControlledObjects>("ControlledObjects"),
        stored<&UIVersionVisibility::bShow>("bShow"),
        stored<&UIVersionVisibility::iOSEvaluationShow>("iOSEvaluationShow"),
        stored<&UIVersionVisibility::iOSNormalShow>("iOSNormalShow"),
        stored<&UIVersionVisibility::AndroidEvaluationShow>("AndroidEvaluationShow"),
        stored<&UIVersionVisibility::AndroidNormalShow>("AndroidNormalShow"),
        stored<&UIVersionVisibility::WindowsEvaluationShow>("WindowsEvaluationShow"),
        stored<&UIVersionVisibility::WindowsNormalShow>("WindowsNormalShow"),
    };
    return all;
}

void UIVersionVisibility::Start() {
    DetermineVisibility();
    SetVisibility();
}

void UIVersionVisibility::DetermineVisibility() {
    const bool evaluation = VersionMode::ForceEvaluationMode;
    // On ANDROID, for example, bShow becomes AndroidEvaluationShow while ForceEvaluationMode is
    // set, and AndroidNormalShow otherwise.
    switch (VersionMode::DeterminRuntimPlatform(VersionMode::ForcedPlatform)) {
    case VersionMode::WINDOWS:
        bShow = evaluation ? WindowsEvaluationShow : WindowsNormalShow;
        break;
    case VersionMode::IOS:
        bShow = evaluation ? iOSEvaluationShow : iOSNormalShow;
        break;
    case VersionMode::ANDROID:
        bShow = evaluation ? AndroidEvaluationShow : AndroidNormalShow;
        break;
    }
}

void UIVersionVisibility::SetVisibility() const {
    // The references are weak, so an entry may be empty or its node already gone; such entries are
    // skipped.
    for (const auto& node : ControlledObjects)
        if (node) SetObjectVisibility(*node, bShow);
}

void UIVersionVisibility::SetObjectVisibility(OmbraEngine::SceneNode& obj, bool bVisible) {
    obj.SetActive(bVisible);
    // Showing a node puts it on the UI layer whatever layer it had before; the earlier one is not
    // remembered.
    obj.setLayer(bVisible ? LayerDef::UI : LayerDef::Invisible);
}
