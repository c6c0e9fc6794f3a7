/*
 * Moves the alpha of a CanvasGroup towards 1 or 0 each frame, as isTargetVisible decides. Refresh
 * gathers what that test needs, the canvas and the masks above the target, and LateUpdate and
 * SetToDestValue both go through fadeBy.
 */
#include "world/assist/SyncCanvasVisibility.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/RectTransformUtility.h"
#include "ui/graphics/BaseMask.h"
#include "util/object/Field.h"

#include <algorithm>

using namespace OmbraEngine;

namespace OmbraAssist {

constinit TypeInfo SyncCanvasVisibility::Type{
    describe<SyncCanvasVisibility, UIBehaviour>("OmbraAssist.SyncCanvasVisibility")};

std::span<const Field> SyncCanvasVisibility::fields() {
    static constexpr Field all[]{
        stored<&SyncCanvasVisibility::Target>("m_Target"),
        stored<&SyncCanvasVisibility::AlphaTweenSpeed>("m_AlphaTweenSpeed"),
        stored<&SyncCanvasVisibility::HideWhenTargetDeactive>("HideWhenTargetDeactive"),
    };
    return all;
}

void SyncCanvasVisibility::findCanvas() {
    m_known.canvas = Canvas::of(*sceneNode());
    m_known.group = sceneNode()->GetComponent<CanvasGroup>();
}

void SyncCanvasVisibility::Refresh() {
    findCanvas();
    // Cleared before the test for a target, so without one no old masks stay behind.
    m_known.masks.clear();
    if (!Target) return;
    for (UIBehaviour* above : Target->sceneNode()->GetComponentsInParent<UIBehaviour>(true))
        if (dynamic_cast<UI::BaseMask*>(above)) m_known.masks.emplace_back(above->rectTransform());
}

void SyncCanvasVisibility::onParentChanged() {
    // A move within the same canvas keeps what is known, since the masks hang on the target's
    // parents and not on this node's.
    if (m_known.canvas != Canvas::of(*sceneNode())) Refresh();
}

bool SyncCanvasVisibility::isTargetVisible() const {
    if (!Target || (HideWhenTargetDeactive && !Target->sceneNode()->activeInHierarchy())) return false;
    const Camera* camera = m_known.canvas ? m_known.canvas->worldCamera() : nullptr;
    const Vector2 middle = Target->rect().center();
    // The middle is in the target's own space, so it goes to the world first and then to the
    // screen, where both the edges and the masks are tested.
    const Vector2 point =
        RectTransformUtility::WorldToScreenPoint(camera, Target->TransformPoint({middle.x, middle.y, 0}));
    const Screen& screen = Engine::current().screen;
    return point.x >= 0 && point.x <= float(screen.width) && point.y >= 0 &&
           point.y <= float(screen.height) && std::ranges::all_of(m_known.masks, [&](const auto& mask) {
               // A mask that has been destroyed since the last Refresh hides nothing.
               return !mask || RectTransformUtility::RectangleContainsScreenPoint(*mask, point, camera);
           });
}

void SyncCanvasVisibility::fadeBy(float step) {
    // Looks again while either is missing, so a group added later is picked up without a Refresh.
    if (!m_known.canvas || !m_known.group) findCanvas();
    if (CanvasGroup* group = m_known.group.get())
        group->setAlpha(moveTowards(group->alpha(), isTargetVisible() ? 1.0f : 0.0f, step));
    else if (!std::exchange(m_known.hasWarned, true))
        Log::warning(ToString() + " has no CanvasGroup to fade");
}

// With a speed of 2 and a frame of 0.1 seconds the step is 0.2, so a full fade takes half a
// second.
void SyncCanvasVisibility::LateUpdate() { fadeBy(AlphaTweenSpeed * Engine::current().time.deltaTime); }

// No distance exceeds an infinite step, so the alpha arrives in one call.
void SyncCanvasVisibility::SetToDestValue() { fadeBy(std::numeric_limits<float>::infinity()); }

} // namespace OmbraAssist
