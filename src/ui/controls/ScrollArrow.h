#pragma once

#include "ui/controls/ScrollRect.h"

namespace OmbraEngine::UI {

// Shows arrows while the scroll view on its node is away from an end. The left and the right one point to
// where there is more; the top one shows until the view is at the bottom, and the bottom one until the top.
class ScrollArrow final : public EventSystems::UIBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Weak<SceneNode> LeftArrow, RightArrow, TopArrow, BottomArrow;

    void OnEnable() override { refresh(); }
    void Start() override;

private:
    void refresh();

    OmbraEngineEx::Events::Subscription m_scrolling;
};

} // namespace OmbraEngine::UI
