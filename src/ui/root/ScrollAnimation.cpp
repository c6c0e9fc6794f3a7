/*
 * Turns scrolling into animation: children of the content are posed when the component is enabled
 * and whenever the view scrolls. For each child that is active and has an animator, momentOf()
 * turns its place in the viewport into a time from the start to the end of a clip, and pose()
 * freezes the animator there. Disabling only ends the subscription; the animators keep their last
 * pose, speed and controller.
 */
#include "ui/root/ScrollAnimation.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorOverrideController.h"
#include "engine/ui/RectTransformUtility.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo ScrollAnimation::Type{describe<ScrollAnimation, ScriptBehaviour>("ScrollAnimation")};

std::span<const Field> ScrollAnimation::fields() {
    static constexpr Field all[]{
        stored<&ScrollAnimation::m_scrollRect>("m_scrollRect"),
        stored<&ScrollAnimation::m_animClip>("m_animClip"),
        stored<&ScrollAnimation::m_animStateName>("m_animStateName"),
        stored<&ScrollAnimation::m_defaultClipName>("m_defaultClipName"),
    };
    return all;
}

void ScrollAnimation::OnEnable() {
    // A view that was set by hand comes first; otherwise the one on the same node is taken.
    if (!m_scrollRect) m_scrollRect = sceneNode()->GetComponent<UI::ScrollRect>();
    if (!m_scrollRect) return setEnabled(false);
    if (!m_scrollRect->viewport() || !m_scrollRect->content) {
        Log::warning("Scroll rect have no viewport or content set: " + name().value_or(""));
        return setEnabled(false);
    }
    m_scrolling.begin(m_scrollRect->onValueChanged, this, [this](Vector2) { poseChildren(); });
    // Poses them once right away, since the subscription alone does nothing until the view
    // scrolls.
    poseChildren();
}

void ScrollAnimation::poseChildren() {
    if (!m_scrollRect || !m_scrollRect->content) return;
    // Walks a copy that holds references, so the list may change and children may go while
    // animators are being posed. The checks in the loop are repeated for the same reason.
    for (const Ref<SceneNode>& child : std::vector(m_scrollRect->content->children())) {
        if (!m_scrollRect || child->destroyed() || !child->activeInHierarchy()) continue;
        const RectTransform* rectangle = child->transform()->asRect();
        if (Animator* animator = child->GetComponent<Animator>(); animator && rectangle)
            pose(*animator, momentOf(*rectangle));
    }
}

float ScrollAnimation::momentOf(const RectTransform& child) const {
    // With both directions or neither there is no single axis to measure along, so the middle of
    // the clip is shown.
    if (m_scrollRect->horizontal == m_scrollRect->vertical) return 0.5f;
    const RectTransform& view = m_scrollRect->viewRect();
    const Rect area = view.rect();
    const Vector2 middle = RectTransformUtility::areaIn(view, child).center();
    // In a view from 0 to 400, a middle at x = 100 gives 0.25. Vertically the ends are swapped, as
    // y grows upwards: from 0 at the top to -300 at the bottom, a middle at -75 gives 0.25 too.
    return m_scrollRect->horizontal ? inverseLerp(area.xMin(), area.xMax(), middle.x)
                                    : inverseLerp(area.yMax(), area.yMin(), middle.y);
}

void ScrollAnimation::pose(Animator& animator, float moment) const {
    if (!animator.controller) return;
    // Wrapped only the first time; later calls find the override in place. Each animator gets an
    // override of its own, so the controller beneath it, which others may share, stays unchanged.
    if (!as<AnimatorOverrideController>(animator.controller.get())) {
        const auto overriding = make<AnimatorOverrideController>();
        overriding->setBaseController(animator.controller);
        overriding->ApplyOverrides({{overriding->baseClipNamed(m_defaultClipName), m_animClip}});
        animator.controller = overriding.get();
    }
    // At speed 0 the animator stays at the moment that Play() jumps to, instead of running on from
    // it.
    animator.speed = 0;
    animator.Play(std::string_view(m_animStateName), 0, moment);
}
