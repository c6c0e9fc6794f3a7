#pragma once

#include "ui/UIBehaviour.h"
#include "ui/layout/ILayout.h"

namespace OmbraEngine::UI {

// Keeps the width of its rectangle at a ratio to the height. It acts at once, not in the canvas pass.
class AspectRatioFitter final : public EventSystems::UIBehaviour, public ILayoutController {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum class Mode { None, WidthDrivesHeight, HeightDrivesWidth, FitInsideParent, CoverParent };

    Mode mode() const { return m_mode; }
    void setMode(Mode mode);
    float ratio() const { return m_ratio; } // only one above 0 is kept to
    void setRatio(float ratio);

    void SetLayoutHorizontal() override {}
    void SetLayoutVertical() override {}
    void OnEnable() override { fit(); }

private:
    bool needsRectangle() const override { return true; }
    void onSizeChanged() override { fit(); }
    void onParentChanged() override { fit(); }
    void onAnimated() override { fit(); }
    void fit();

    Mode m_mode = Mode::None;
    float m_ratio = 1;
    bool m_isFitting = false; // two fitters on one node would answer each other for ever
};

} // namespace OmbraEngine::UI
