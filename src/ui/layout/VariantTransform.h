#pragma once

#include "engine/RectTransform.h"
#include "engine/ScriptBehaviour.h"

namespace OmbraEngine::UI {

// Gives its rectangle the placement of one of two others: when it is enabled, and when the RectContent of one
// of them tells of a change.
class VariantTransform : public ScriptBehaviour {
public:
    bool ControlReferTransformActiveState = false; // both are switched on and off with it

    virtual void Refresh();

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override { switchVariants(false); }

protected:
    bool needsRectangle() const override { return true; }
    virtual std::array<RectTransform*, 2> variants() const = 0;
    virtual RectTransform* chosen() const = 0;

private:
    void switchVariants(bool active);
};

// By the shape of the screen. A square one counts as vertical.
class OrientationTransform final : public VariantTransform {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Weak<RectTransform> HorizontalTransform, VerticalTransform;

    void Refresh() override;
    void Update() override;

private:
    std::array<RectTransform*, 2> variants() const override;
    RectTransform* chosen() const override;

    bool m_wasWide = false;
};

// By the platform.
class VersionTransform final : public VariantTransform {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Weak<RectTransform> MobileTransform, DesktopTransform;

private:
    std::array<RectTransform*, 2> variants() const override;
    RectTransform* chosen() const override;
};

} // namespace OmbraEngine::UI
