/*
 * Copies the placement of one of two reference rectangles onto its own. The base class decides
 * when to copy and switches the references on and off if asked to; the derived classes name the
 * two and choose between them, one by the shape of the screen, the other by the platform.
 * Refresh() is virtual, so a change in a reference's content also makes the choice by screen anew.
 */
#include "ui/layout/VariantTransform.h"

#include "engine/SceneNode.h"
#include "host/StartConfig.h"
#include "ui/layout/LayoutUtility.h"
#include "ui/layout/RectContent.h"
#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo OrientationTransform::Type{
    describe<OrientationTransform, ScriptBehaviour>("OmbraEngine.UI.OrientationTransform")};
constinit TypeInfo VersionTransform::Type{
    describe<VersionTransform, ScriptBehaviour>("OmbraEngine.UI.VersionTransform")};

void VariantTransform::Awake() {
    // Looked up only here: a variant or a RectContent that is set later isn't listened to.
    for (const RectTransform* variant : variants())
        if (RectContent* content = variant ? variant->sceneNode()->GetComponent<RectContent>() : nullptr)
            content->onChanged->AddListener(this, [this] { Refresh(); });
}

void VariantTransform::OnEnable() {
    switchVariants(true);
    // Switching the variants on can run scripts that destroy this component.
    if (!destroyed()) Refresh();
}

void VariantTransform::switchVariants(bool active) {
    if (!ControlReferTransformActiveState) return;
    // Asked right before each switch, as switching the first variant may have destroyed the
    // second.
    for (const RectTransform* variant : variants())
        if (!isNull(variant)) variant->sceneNode()->SetActive(active);
}

void VariantTransform::Refresh() {
    // Without a chosen rectangle the placement stays as it is.
    if (const RectTransform* source = chosen()) rectTransform()->copyPlacement(*source);
}

// ---- By the screen

std::span<const Field> OrientationTransform::fields() {
    static constexpr Field all[]{
        stored<&OrientationTransform::HorizontalTransform>("HorizontalTransform"),
        stored<&OrientationTransform::VerticalTransform>("VerticalTransform"),
        stored<&OrientationTransform::ControlReferTransformActiveState>("ControlReferTransformActiveState"),
    };
    return all;
}

std::array<RectTransform*, 2> OrientationTransform::variants() const {
    return {HorizontalTransform.get(), VerticalTransform.get()};
}

RectTransform* OrientationTransform::chosen() const {
    // Goes by the remembered shape, not by the screen, so that Update() can tell whether the
    // copied placement is out of date.
    return (m_wasWide ? HorizontalTransform : VerticalTransform).get();
}

void OrientationTransform::Refresh() {
    // Has to come before the copy, since chosen() reads it.
    m_wasWide = LayoutUtility::isScreenWide();
    VariantTransform::Refresh();
}

void OrientationTransform::Update() {
    // Polled in each frame, but copies only when the screen turns from wide to not wide or back.
    if (m_wasWide != LayoutUtility::isScreenWide()) Refresh();
}

// ---- By the platform

std::span<const Field> VersionTransform::fields() {
    static constexpr Field all[]{
        stored<&VersionTransform::MobileTransform>("MobileTransform"),
        stored<&VersionTransform::DesktopTransform>("DesktopTransform"),
        stored<&VersionTransform::ControlReferTransformActiveState>("ControlReferTransformActiveState"),
    };
    return all;
}

std::array<RectTransform*, 2> VersionTransform::variants() const {
    return {MobileTransform.get(), DesktopTransform.get()};
}

RectTransform* VersionTransform::chosen() const {
    const int platform = VersionMode::DeterminRuntimPlatform(VersionMode::ForcedPlatform);
    // Whatever isn't WINDOWS takes the mobile rectangle.
    return (platform == VersionMode::WINDOWS ? DesktopTransform : MobileTransform).get();
}

} // namespace OmbraEngine::UI
