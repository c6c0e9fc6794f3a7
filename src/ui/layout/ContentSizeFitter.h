#pragma once

#include "ui/layout/ILayout.h"
#include "ui/layout/LayoutBehaviour.h"

namespace OmbraEngine::UI {

// Gives its rectangle the size that the layout elements of its node ask for.
class ContentSizeFitter final : public LayoutBehaviour, public ILayoutController {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum class Mode { None, MinSize, PreferredSize };

    Mode horizontalMode() const { return m_horizontalMode; }
    void setHorizontalMode(Mode mode) { set(m_horizontalMode, mode); }
    Mode verticalMode() const { return m_verticalMode; }
    void setVerticalMode(Mode mode) { set(m_verticalMode, mode); }

    void SetLayoutHorizontal() override { fit(Axis::Horizontal, m_horizontalMode); }
    void SetLayoutVertical() override { fit(Axis::Vertical, m_verticalMode); }

private:
    void onSizeChanged() override { setDirtyAfterResize(); }
    void fit(Axis axis, Mode mode);

    Mode m_horizontalMode = Mode::None, m_verticalMode = Mode::None;
    Vector2 m_fitted{-1, -1}; // the last sizes it gave
};

} // namespace OmbraEngine::UI
