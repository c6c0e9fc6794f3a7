/*
 * Each LateUpdate projects the followed point with the game camera's matrix from HUDView, then
 * places, scales and sorts the element by the resulting depth, or moves it out of sight. Start has
 * to run first, since it finds the element's own canvas and settles whether there is a target. The
 * settings are static, so the followers share them.
 */
#include "ui/hud/HUDFollowTarget.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/Canvas.h"
#include "host/StopGameCleaner.h"
#include "ui/hud/HUDView.h"
#include "util/Numbers.h"
#include "util/math/Stored.h"

using namespace OmbraEngine;

constinit TypeInfo HUDFollowTarget::Type{describe<HUDFollowTarget, ScriptBehaviour>("HUDFollowTarget")};

std::span<const Field> HUDFollowTarget::fields() {
    static constexpr Field all[]{
        stored<&HUDFollowTarget::m_target>("target"),   stored<&HUDFollowTarget::offset>("offset"),
        stored<&HUDFollowTarget::scale>("scale"),       stored<&HUDFollowTarget::perspective>("perspective"),
        stored<&HUDFollowTarget::m_visible>("visible"),
    };
    return all;
}

Weak<Camera> HUDFollowTarget::gameCamera;

void HUDFollowTarget::ClearStaticState() {
    gameCamera = nullptr;
    normalSizeDistance = 6, maxSize = 10, minSize = 0.1f;
    enableSortingOrder = deactivateWhenInvisible = true;
    cullDistance = 0, cullZDepth = 6;
}

// The settings start as they are after a stop.
static const bool followersAreCleared =
    (HUDFollowTarget::ClearStaticState(), StopGameCleaner::Register(HUDFollowTarget::ClearStaticState));

void HUDFollowTarget::setTarget(Transform* target) {
    m_target = target;
    m_hadTarget = target != nullptr;
}

bool HUDFollowTarget::visible() const {
    return deactivateWhenInvisible ? sceneNode()->activeSelf() : m_visible;
}

void HUDFollowTarget::setVisible(bool visible) {
    if (deactivateWhenInvisible) return sceneNode()->SetActive(visible);
    m_visible = visible;
    setEnabled(visible);
    // A disabled component gets no LateUpdate, so without this the element would stay standing at
    // its last place.
    if (!visible) hide();
}

int HUDFollowTarget::DepthToSortingOrder(float depth) {
    // Nearer is higher, in steps of a hundredth: depth 6 gives 32000 - 600 = 31400, and from
    // 319.98 on it stays at 2.
    return 32000 - toInteger<int>(std::clamp(depth * 100, 0.0f, 31998.0f));
}

void HUDFollowTarget::Start() {
    m_canvases.own = sceneNode()->GetComponentInChildren<Canvas>(true);
    if (enableSortingOrder && m_canvases.own) m_canvases.own->setOverrideSorting(true);
    // A target filled in through the stored fields hasn't passed through setTarget, so this brings
    // m_hadTarget in line.
    setTarget(target());
    if (!m_target) {
        Log::error("Expected to have 'target' set to a valid transform");
        setEnabled(false);
    }
    if (rootCanvas()) hide();
}

Canvas* HUDFollowTarget::rootCanvas() {
    Weak<Canvas>& root = m_canvases.root;
    if (!root || !transform()->IsChildOf(root->transform())) {
        // The search begins at the parent, or it could end at the element's own canvas.
        const SceneNode* parent = sceneNode()->parent();
        root = parent ? parent->GetComponentInParent<Canvas>() : nullptr;
    }
    return root.get();
}

float HUDFollowTarget::sizeAt(float depth) const {
    if (!perspective) return scale;
    // With the defaults, depth 12 gives 6 / 12 = 0.5, depth 0.3 gives 20, cut to 10, and depth 100
    // gives 0.06, raised to 0.1.
    const float size = normalSizeDistance / depth * scale;
    return size < minSize ? minSize : std::min(size, maxSize);
}

void HUDFollowTarget::hide() { transform()->setLocalPosition(HUDView::s_invisiblePos); }

void HUDFollowTarget::LateUpdate() {
    const Transform* followed = m_target.get();
    if (!followed) {
        // The exchange clears the flag, so a destroyed target is reported once, while one taken
        // away with setTarget(nullptr) ends here silently.
        if (!std::exchange(m_hadTarget, false)) return;
        Log::warning("HUDFollowTarget target destroyed");
        setVisible(false);
        return;
    }
    const HUDView* view = HUDView::of(Type, gameCamera.get(), rootCanvas());
    if (!view || !m_visible) return hide();

    const Vector3 point = followed->position() + offset;
    const Vector4 clip = view->worldToClip * point.withW(1);
    const float depth = clip.w;
    const Vector3 seen = clip.xyz() / depth;
    // The view ends at 1, so at 1.1 the element is still placed and at 1.3 it is hidden. Being
    // negated, the test also hides it when a coordinate is NaN.
    if (!(std::abs(seen.x) < 1.2f && std::abs(seen.y) < 1.2f && depth > 0)) return hide();

    Transform& element = *transform();
    if (!view->isSeparate)
        element.setPosition(view->correction.MultiplyPoint3x4(point));
    else if (view->isOrthographic)
        element.setPosition(view->uiClipToWorld.MultiplyPoint3x4(seen));
    else
        element.setPosition(
            view->uiCamera->ViewportToWorldPoint({seen.x / 2 + 0.5f, seen.y / 2 + 0.5f, depth}));
    // The growth makes up for the shrinking by a perspective UI camera, so that sizeAt alone
    // decides how large the element looks.
    const float size = sizeAt(depth) * view->growthAt(depth);
    element.setLocalScale({size, size, 1});
    if (enableSortingOrder && m_canvases.own) m_canvases.own->setSortingOrder(DepthToSortingOrder(depth));
}
