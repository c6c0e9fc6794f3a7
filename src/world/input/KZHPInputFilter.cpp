/*
 * Turns touches, the mouse wheel and the Insert key into camera steps and script calls. Each Tick
 * runs the base filter, then the touches, then wheel and key. One touch becomes a press, a drag or
 * a tap, and two or more become a pinch. Three members carry state between ticks: whether a press
 * was accepted, whether a pinch has taken over, and where the cursor was last put.
 */
#include "world/input/KZHPInputFilter.h"

#include "engine/Engine.h"
#include "engine/KeyCode.h"
#include "engine/physics/Physics.h"
#include "host/input/InputEx.h"
#include "host/input/KZInputUtility.h"
#include "host/lua/OptionalGlobal.h"
#include "host/scene/AbstractColliderComponent.h"
#include "world/KZUtility.h"
#include "world/camera/MainCamera.h"
#include "world/input/KZInputCtrl.h"
#include "world/input/KZUIFingerSimulateManager.h"

#include <fmt/format.h>

using namespace OmbraEngine;
using LuaInterface::callIfDefined;

constinit TypeInfo KZHPInputFilter::Type{describe<KZHPInputFilter, KZInputFilter>("KZHPInputFilter")};

namespace {

constexpr float tapReach = 1000;
constexpr float doubleTapSeconds = 0.35f, doubleTapPixels = 10;
constexpr float pinchPixels = 10, zoomStep = 0.25f;
constexpr float secondsBetweenNewFingers = 2;

// Throws where there is no camera, so callers outside steer pass that failure on to whoever called
// Tick.
MainCamera& steeredCamera() {
    MainCamera* camera = MainCamera::Instance();
    return camera ? *camera : throw NullReferenceException("there is no main camera");
}

// Scripts set the factors and play fingers: a step that the camera refuses must not cost them their frame.
void steer(std::string_view type, float delta) {
    // The camera is looked up inside the guarded call, so a missing one is treated like a refused
    // step.
    guarded("while the camera is steered", [&] { steeredCamera().ManualAdjustCamera(type, delta); });
}

// A mouse touch carries its button as a negated id: -1 gives InputType 1.
InputType inputTypeOf(const Touch3& touch) {
    return touch.isMoushTouch ? InputType(-touch.fingerId) : InputType::FingerTouch;
}

bool isIn(int layerMask, const RaycastHit& hit) {
    // The shift binds before the &: mask 8 and layer 3 give 8 >> 3 = 1, a match, while layer 2
    // gives 2 & 1 = 0.
    return layerMask >> hit.collider->sceneNode()->layer() & 1;
}

// Water counts only above something that can be stood on: a tap reaches a character through it.
std::optional<RaycastHit> tapped(const Ray& ray) {
    Physics& physics = enginePart<Physics>();
    const int clickable = KZUtility::ClickRaycastMask;
    // The first ray ignores water. Only if it meets something to stand on is a second ray cast
    // with water included, which may then return the surface above it.
    const auto hit = physics.Raycast(ray, tapReach, clickable & ~KZUtility::SupportPlaneWaterRaycastMask);
    return hit && isIn(KZUtility::SupportPlaneRaycastMask, *hit) ? physics.Raycast(ray, tapReach, clickable)
                                                                 : hit;
}

enum class Heading { None, Right, Up, Left, Down };

// 0.7 lies just under 0.7071, the share of each axis in an exact diagonal, so every real move gets
// a heading. x is asked first: (1, 1) is Right. A move of no length is None.
Heading judgeDir(Vector2 move) {
    const Vector2 direction = move.normalized();
    if (std::abs(direction.x) > 0.7f) return direction.x > 0 ? Heading::Right : Heading::Left;
    if (std::abs(direction.y) > 0.7f) return direction.y > 0 ? Heading::Up : Heading::Down;
    return Heading::None;
}

// Puts a cursor that has left the drag region back into it, so that a drag never meets the screen's edge.
std::optional<Vector2> warpCursor(Vector2 position) {
    const std::optional<Vector2> inside = KZInputUtility::CalcPositionInDragRegion(position);
    if (!inside) return std::nullopt;
    // Positions count from the bottom and the cursor from the top: at height 1080, y 100 becomes
    // 980.
    const float fromTop = float(Engine::current().screen.height) - inside->y;
    return KZInputUtility::SetCursorPos(toInteger<int>(inside->x), toInteger<int>(fromTop)) ? inside
                                                                                            : std::nullopt;
}

} // namespace

bool KZHPInputFilter::Tick(float deltaTime) {
    if (!Ctrl) throw NullReferenceException("the filter has no controller");
    KZInputFilter::Tick(deltaTime);
    UpdateToHandleInput();
    UpdateKeyboardInput();
    return true;
}

void KZHPInputFilter::UpdateToHandleInput() {
    // A warp counts for the next tick only, so it is taken out whatever happens in this one.
    const std::optional<Vector2> warpedTo = std::exchange(m_warpedTo, std::nullopt);
    const TouchState& first = Ctrl->TouchStates[0];
    const TouchPhase phase = first.ThisTouch.phase;
    if (Ctrl->TouchCount() == 0) {
        // Only lifting all fingers ends a pinch. Until then the finger left over neither drags nor
        // taps, so the camera doesn't jump at the end of a zoom.
        m_incameractrl = m_touchHasBegun = false;
        steeredCamera().setInManualCameraControl(false);
    } else if (Ctrl->TouchCount() > 1) {
        pinch(first, Ctrl->TouchStates[1]);
    } else if (!m_incameractrl) {
        if (phase == TouchPhase::Began)
            press(first.ThisTouch);
        else if (m_touchHasBegun && first.HasMoved)
            drag(first, warpedTo);
        else if (!first.HasMoved && phase == TouchPhase::Ended && first.BeginTouch.phase == TouchPhase::Began)
            tap(first.ThisTouch);
    }
}

void KZHPInputFilter::press(const Touch3& touch) {
    // A press while the camera isn't working is not accepted, and the drag that follows it is
    // ignored.
    m_touchHasBegun = steeredCamera().IsWorking();
    if (m_touchHasBegun) callIfDefined("OnTouchDown", inputTypeOf(touch));
}

void KZHPInputFilter::drag(const TouchState& state, std::optional<Vector2> warpedTo) {
    const Touch3& touch = state.ThisTouch;
    const bool ended = touch.phase == TouchPhase::Ended;
    // The last move of a drag is still applied below; only later ones are cut off.
    if (ended) m_touchHasBegun = false;
    if (touch.isMoushTouch) m_warpedTo = warpCursor(touch.position);

    // After a warp the touch has jumped, so the move is measured from where the cursor was put:
    // warped to x 900 and now at 905, it is 5.
    const Vector2 move = warpedTo ? touch.position - *warpedTo : state.move();
    // Yaw is turned against the drag and pitch along with it: 10 to the right with a factor of 0.2
    // gives a yaw of -2.
    if (const float yaw = move.x * DragYawFactor; yaw != 0) steer("yaw", -yaw);
    if (const float pitch = move.y * DragPitchFactor; pitch != 0) steer("pitch", pitch);
    callIfDefined("OnDragScreen", inputTypeOf(touch), ended);
}

void KZHPInputFilter::tap(const Touch3& touch) {
    if (KZUtility::ClickRaycastMask == 0) return; // nobody wants to hear of taps
    const Camera* camera = Cam();
    if (!camera) return Log::warning("a tap meets nothing: no camera that is on has the tag \"MainCamera\"");
    const auto hit = tapped(camera->ScreenPointToRay(touch.position.withZ()));
    if (!hit) return;
    // Ground comes first: a collider on a ground layer never gets OnClickEx. Otherwise the
    // receiver may sit on any node above the collider.
    if (isIn(KZUtility::ClickGroundRaycastMask, *hit))
        tapGround(touch, hit->point);
    else if (auto* object = hit->collider->sceneNode()->GetComponentInParent<AbstractColliderComponent>())
        object->OnClickEx(int(inputTypeOf(touch)));
}

void KZHPInputFilter::tapGround(const Touch3& touch, Vector3 point) {
    // The mouse returns before the time is noted, so its clicks never make a double tap.
    if (touch.isMoushTouch)
        return callIfDefined("OnMouseClickGround", point, touch.fingerId == MouseTouch::right);
    const double now = Engine::current().time.time;
    // Both limits must hold: a second tap 0.2 seconds later and 5 pixels away is a double one. The
    // first has by then been reported as a single tap.
    const bool again = now - m_lastClickGroundTime < doubleTapSeconds &&
                       distanceBetween(m_LastClickGroundScreenPos, touch.position) < doubleTapPixels;
    m_lastClickGroundTime = now;
    m_LastClickGroundScreenPos = touch.position;
    callIfDefined(again ? "OnDblClkGround" : "OnClickGround", point);
}

void KZHPInputFilter::pinch(const TouchState& a, const TouchState& b) {
    // Two touches that began too far apart are no pinch, and leave m_incameractrl as it was.
    if (!steeredCamera().IsWorking() || a.ThisTouch.phase == TouchPhase::Began ||
        b.ThisTouch.phase == TouchPhase::Began ||
        !(std::abs(a.BeginTouchTime - b.BeginTouchTime) < ZoomTouchesMaxIntervalTime))
        return;
    const float spread = distanceBetween(a.ThisTouch.position, b.ThisTouch.position) -
                         distanceBetween(a.LastTouch.position, b.LastTouch.position);
    // Fingers with the same heading don't zoom, but one resting and one moving do. A spread
    // growing from 100 to 115 pixels is over 10 and moves by -0.25.
    if (judgeDir(a.move()) != judgeDir(b.move()) && std::abs(spread) > pinchPixels)
        steer("move", spread > 0 ? -zoomStep : zoomStep);
    // Set even when no step was made, so a slow pinch also keeps the remaining finger from
    // dragging.
    m_incameractrl = true;
}

void KZHPInputFilter::UpdateKeyboardInput() {
    const float wheel = InputEx::mouseScrollDelta().y;
    // Negated like a widening pinch, so a positive wheel moves the camera the same way, given a
    // positive factor.
    if (wheel != 0 && !KZInputCtrl::IsPointerPositionOnUI(InputEx::mousePosition()))
        steer("move", -wheel * MouseWheelDeltaMoveFactor);
    if (!KZInputCtrl::usesMouse() && Engine::current().input.GetKey(KeyCode::Insert)) addSimulatedFinger();
}

void KZHPInputFilter::addSimulatedFinger() {
    const Engine& engine = Engine::current();
    if (engine.time.time - m_fFingerGenerateLastTime <= secondsBetweenNewFingers) return;
    // Noted before the attempt, so a failed one also waits out the interval while the key is held.
    m_fFingerGenerateLastTime = engine.time.time;
    try {
        const Vector2 mouse = engine.input.mousePosition();
        if (auto* fingers = KZUIFingerSimulateManager::Instance()) fingers->NewFinger(mouse.x, mouse.y);
    } catch (const HostException& failure) {
        Log::warning(fmt::format("The Insert key makes no finger: {}", failure.message()));
    }
}
