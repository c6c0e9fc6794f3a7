/*
 * Resizes the rectangle so that its width is the ratio times its height. The setters call fit()
 * only when a value really changes, and the header's hooks call it when the node is enabled,
 * resized, moved to a new parent or animated. Depending on the mode, fit() derives one side from
 * the other, or both from the parent's size.
 */
#include "ui/layout/AspectRatioFitter.h"

#include "engine/RectTransform.h"
#include "util/Restore.h"
#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo AspectRatioFitter::Type{
    describe<AspectRatioFitter, EventSystems::UIBehaviour>("OmbraEngine.UI.AspectRatioFitter")};

std::span<const Field> AspectRatioFitter::fields() {
    static constexpr Field all[]{
        stored<&AspectRatioFitter::m_mode>("mode"),
        stored<&AspectRatioFitter::m_ratio>("ratio"),
    };
    return all;
}

void AspectRatioFitter::setMode(Mode mode) {
    if (std::exchange(m_mode, mode) != mode) fit();
}

void AspectRatioFitter::setRatio(float ratio) {
    if (std::exchange(m_ratio, ratio) != ratio) fit();
}

void AspectRatioFitter::fit() {
    // The comparison is written so that NaN fails it too. Resizing below can lead back here
    // through onSizeChanged(), which m_isFitting stops.
    if (!isActiveAndEnabled() || m_isFitting || !(m_ratio > 0 && std::isfinite(m_ratio))) return;
    const Restore fitting(m_isFitting, true);
    RectTransform& rectangle = *rectTransform();
    if (m_mode == Mode::WidthDrivesHeight) {
        rectangle.SetSizeWithCurrentAnchors(Axis::Vertical, rectangle.size().x / m_ratio);
    } else if (m_mode == Mode::HeightDrivesWidth) {
        rectangle.SetSizeWithCurrentAnchors(Axis::Horizontal, rectangle.size().y * m_ratio);
    } else if (m_mode == Mode::FitInsideParent || m_mode == Mode::CoverParent) {
        const Vector2 room = rectangle.parentSize();
        // In a room of 400x200 a ratio of 1 gives 200 >= 400, false: fitting inside takes the
        // height (200x200), covering takes the width (400x400).
        const bool takesWidth = (room.y * m_ratio >= room.x) == (m_mode == Mode::FitInsideParent);
        const Vector2 size =
            takesWidth ? Vector2{room.x, room.x / m_ratio} : Vector2{room.y * m_ratio, room.y};
        // The anchors span the whole parent, so the size is given as a difference from it: 200x200
        // in 400x200 is (-200, 0).
        rectangle.setPlacement({Vector2::zero(), Vector2::one(), rectangle.pivot(), {}, size - room});
    }
}

} // namespace OmbraEngine::UI
