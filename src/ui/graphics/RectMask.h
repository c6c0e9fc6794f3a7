#pragma once

#include "engine/RectTransform.h"
#include "ui/graphics/BaseMask.h"
#include "util/Signal.h"

namespace OmbraEngine::UI {

// Clips the graphics below it to its rectangle, within that of the masks of its kind above it, and culls
// those that lie outside. That happens in the canvas pass, and only after something has moved.
class RectMask final : public BaseMask {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static RectMask* above(const SceneNode& node);            // the one that clips the graphics of that node
    static Rect onRootCanvas(const RectTransform& rectangle); // the box around its corners in that space

    void setDirty() { m_state.isDirty = true; }

    void OnEnable() override;
    void OnDisable() override;

private:
    void onParentChanged() override { findOuter(); }
    void onCanvasChanged() override { findOuter(); }

    static RectMask* on(const SceneNode& node);
    void findOuter();
    void tellBelow();
    void clip();
    static void collect(const SceneNode& parent, std::vector<MaskableGraphic*>& graphics);

    struct State {
        Signal<>::Id onClipping = 0;
        Weak<RectMask> outer;
        std::uint64_t seenMove = 0;
        bool isDirty = true;
    };
    NotCopied<State> m_state;
};

} // namespace OmbraEngine::UI
