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

    std::optional<float> fittedSize(Axis axis) const; // none: it leaves that axis alone

    void SetLayoutHorizontal() override { fit(Axis::Horizontal); }
    void SetLayoutVertical() override { fit(Axis::Vertical); }

private:
    void onSizeChanged() override { setDirtyAfterResize(); }
    void fit(Axis axis);

    Mode m_horizontalMode = Mode::None, m_verticalMode = Mode::None;
};

} // namespace OmbraEngine::UI
