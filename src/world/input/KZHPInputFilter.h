#pragma once

#include "host/input/TouchState.h"
#include "world/input/KZInputFilter.h"

#include <limits>

// What the scripts are told of the pointer behind a press, a drag or a click.
enum class InputType { FingerTouch, MouseLeft, MouseRight, MouseMiddle };

// The gestures in the world: a drag turns the main camera, a pinch and the wheel zoom it, and a tap tells the
// scripts, or the object that it hits.
class KZHPInputFilter final : public KZInputFilter {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    // Set by the scripts, and kept when the game starts anew.
    static inline float DragYawFactor = 0.2f, DragPitchFactor = 0.1f; // degrees a pixel
    static inline float MouseWheelDeltaMoveFactor = 0.5f;
    static inline float ZoomTouchesMaxIntervalTime =
        0.5f; // two fingers that come further apart in time don't zoom

    explicit KZHPInputFilter(KZInputCtrl* ctrl) : KZInputFilter(INPUTFILTER_TYPE_HP, ctrl) {}
    bool Tick(float deltaTime) override; // throws without a controller

private:
    using Vector2 = OmbraEngine::Vector2;

    void UpdateToHandleInput();
    void UpdateKeyboardInput();
    void press(const Touch3& touch);
    void drag(const TouchState& state, std::optional<Vector2> warpedTo);
    void tap(const Touch3& touch);
    void tapGround(const Touch3& touch, OmbraEngine::Vector3 point);
    void pinch(const TouchState& a, const TouchState& b);
    void addSimulatedFinger();

    static constexpr double never = -std::numeric_limits<double>::infinity();
    bool m_touchHasBegun = false;      // the present one, while the camera was working
    bool m_incameractrl = false;       // two fingers have it, until all are lifted
    std::optional<Vector2> m_warpedTo; // where the cursor was put in the last frame
    double m_lastClickGroundTime = never;
    Vector2 m_LastClickGroundScreenPos;
    double m_fFingerGenerateLastTime = never;
};
