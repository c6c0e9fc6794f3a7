#pragma once

#include "engine/animation/AnimationClip.h"
#include "ui/controls/ScrollRect.h"

namespace OmbraEngine {
class Animator;
}

// Holds the animator of each child of a scroll view's content at the moment that its place in the viewport
// stands for: 0 at the left or the top edge, 1 at the other.
class ScrollAnimation final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    void OnEnable() override; // without a view that is whole, it disables itself
    void OnDisable() override { m_scrolling.end(); }

private:
    void poseChildren();
    float momentOf(const OmbraEngine::RectTransform& child) const;
    void pose(OmbraEngine::Animator& animator, float moment) const;

    Weak<OmbraEngine::UI::ScrollRect> m_scrollRect;
    Ref<OmbraEngine::AnimationClip> m_animClip; // plays in place of the default one
    std::string m_animStateName = "ScrollAnimation", m_defaultClipName = "_ScrollAnim";
    OmbraEngineEx::Events::Subscription m_scrolling;
};
