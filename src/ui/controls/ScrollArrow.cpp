/*
 * Switches four arrow nodes on or off by how far the ScrollRect on the same node has scrolled.
 * Start subscribes to its changes, and refresh measures everything anew, so no earlier result is
 * kept.
 */
#include "ui/controls/ScrollArrow.h"

#include "engine/SceneNode.h"
#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo ScrollArrow::Type{
    describe<ScrollArrow, EventSystems::UIBehaviour>("OmbraEngine.UI.ScrollArrow")};

std::span<const Field> ScrollArrow::fields() {
    static constexpr Field all[]{
        stored<&ScrollArrow::LeftArrow>("m_LeftArrow"),
        stored<&ScrollArrow::RightArrow>("m_RightArrow"),
        stored<&ScrollArrow::TopArrow>("m_TopArrow"),
        stored<&ScrollArrow::BottomArrow>("m_BottomArrow"),
    };
    return all;
}

void ScrollArrow::Start() {
    if (const ScrollRect* view = sceneNode()->GetComponent<ScrollRect>())
        m_scrolling.begin(view->onValueChanged, this, [this](Vector2) { refresh(); });
    refresh();
}

void ScrollArrow::refresh() {
    const ScrollRect* view = sceneNode()->GetComponent<ScrollRect>();
    // Without a whole view both vectors stay zero, which hides the four arrows.
    const bool isWhole = view && view->viewport() && view->content;
    const Vector2 excess = isWhole ? view->content->size() - view->viewport()->size() : Vector2();
    const Vector2 at = isWhole ? view->normalizedPosition() : Vector2();

    constexpr float nearly = 1e-6f;
    const auto show = [](const Weak<SceneNode>& arrow, bool isShown) {
        if (arrow) arrow->SetActive(isShown);
    };
    // Content 300 wide in a viewport 200 wide has an excess of 100: at 0 the right arrow shows, at
    // 0.5 both, at 1 the left.
    show(LeftArrow, excess.x > 0 && at.x > nearly);
    show(RightArrow, excess.x > 0 && at.x < 1 - nearly);
    show(BottomArrow, excess.y > 0 && at.y < 1 - nearly);
    show(TopArrow, excess.y > 0 && at.y > nearly);
}

} // namespace OmbraEngine::UI
