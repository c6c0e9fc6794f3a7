#pragma once

#include "host/input/TouchState.h"
#include "ui/BaseRaycaster.h"
#include "world/input/KZInputFilter.h"

#include <array>
#include <set>

// Tracks the pointers that are meant for the world, and lets its filter act on them. One that begins over the
// user interface is left alone until it is lifted.
class KZInputCtrl final : public Object {
public:
    using Vector2 = OmbraEngine::Vector2;

    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    bool Init() { return InitFilter(); }
    bool Tick(float deltaTime);
    void OnLeaveGameWorld() { DisableCurFilter = false; }

    // State k has the k-th pointer of this frame, whichever finger that is.
    static constexpr int MaxTouchCount = 5;
    std::array<TouchState, MaxTouchCount> TouchStates;
    int TouchCount() const { return m_iTouchCount; }
    float IdleTime = 0; // seconds since the last touch or button

    Ref<KZInputFilter> CurFilter;
    bool DisableCurFilter = false;
    e_InputFilter_Type CurFilterType() const {
        return CurFilter ? CurFilter->filterType : INPUTFILTER_TYPE_INVALID;
    }
    bool SetCurFilter(e_InputFilter_Type kind); // false when there is none of that kind
    bool InitFilter() { return SetCurFilter(INPUTFILTER_TYPE_HP); }

    static bool usesMouse(); // in place of fingers: the game runs as on a desktop
    static bool IsTouchOnUI(const Touch3& touch);
    static bool IsPointerPositionOnUI(Vector2 position);
    static std::vector<OmbraEngine::EventSystems::RaycastResult> TouchRayCast(Vector2 position);

private:
    Ref<KZInputFilter> CreateFilter(e_InputFilter_Type kind);
    void TickTouchStates(float deltaTime);
    void track(const Touch3& touch, bool isFirst);
    bool belongsToUI(const Touch3& touch);

    int m_iTouchCount = 0;
    std::set<int> m_uiTouchSet;
};
