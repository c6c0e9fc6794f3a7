/*
 * Gathers the pointers of each frame, sorts out those that belong to the user interface, and then
 * lets the current filter act on the rest. Tick runs the gathering first, so that the filter finds
 * this frame's pointers in TouchStates. The source is the mouse buttons on Windows and the touches
 * elsewhere, and both go through track, which fills the states from the front. Whether a pointer
 * belongs to the interface is settled when it begins, and m_uiTouchSet remembers that until it is
 * lifted.
 */
#include "world/input/KZInputCtrl.h"

#include "engine/SceneNode.h"
#include "host/input/InputEx.h"
#include "host/lua/EntryPoint.h"
#include "host/lua/OptionalGlobal.h"
#include "host/scene/LayerDef.h"
#include "ui/EventSystem.h"
#include "world/input/KZHPInputFilter.h"

using namespace OmbraEngine;
using namespace OmbraEngine::EventSystems;
using OmbraAssist::LayerDef;

constinit TypeInfo KZInputCtrl::Type{describe<KZInputCtrl, Object>("KZInputCtrl")};

static bool isPointerOverUI(int fingerId) {
    const EventSystem* events = EventSystem::current();
    return events && events->IsPointerOverSceneNode(fingerId);
}

bool KZInputCtrl::Tick(float deltaTime) {
    // Done even while the filter is disabled, so that the idle time and the set of interface
    // touches stay up to date.
    TickTouchStates(deltaTime);
    // With no filter, or a disabled one, the tick counts as a success.
    return DisableCurFilter || !CurFilter || CurFilter->Tick(deltaTime);
}

bool KZInputCtrl::SetCurFilter(e_InputFilter_Type kind) {
    // A filter of the same kind is kept together with its state. A kind that CreateFilter doesn't
    // know replaces the present filter by null.
    if (CurFilterType() != kind) CurFilter = CreateFilter(kind);
    return CurFilter != nullptr;
}

Ref<KZInputFilter> KZInputCtrl::CreateFilter(e_InputFilter_Type kind) {
    return kind == INPUTFILTER_TYPE_HP ? new KZHPInputFilter(this) : nullptr;
}

bool KZInputCtrl::usesMouse() {
    const EntryPoint* application = EntryPoint::Instance();
    return application && application->config.Platform == VersionMode::WINDOWS;
}

void KZInputCtrl::TickTouchStates(float deltaTime) {
    m_iTouchCount = 0;
    IdleTime += deltaTime;
    if (usesMouse()) {
        for (int button = 0; button < MouseTouch::buttonCount; ++button)
            if (const auto touch = MouseTouch::ofButton(button)) track(Touch3(*touch), button == 0);
    } else { // a script that hears of the first touch may set others
        // The limit counts tracked pointers, not indices: with two touches on the interface, five
        // others still find a place.
        for (int index = 0; index < InputEx::touchCount() && m_iTouchCount < MaxTouchCount; ++index)
            track(Touch3(InputEx::GetTouch(index)), index == 0);
    }
}

void KZInputCtrl::track(const Touch3& touch, bool isFirst) {
    // Comes before the test for the interface, so a press on a button ends the idle time too.
    IdleTime = 0;
    if (isFirst && touch.phase == TouchPhase::Began)
        LuaInterface::callIfDefined("OnClickScreen", touch.position);
    if (touch.isUITouch || belongsToUI(touch)) return;
    TouchState& state = TouchStates[std::size_t(m_iTouchCount++)];
    state.Switch();
    state.ThisTouch = touch;
    state.Update();
}

bool KZInputCtrl::belongsToUI(const Touch3& touch) {
    if (touch.phase == TouchPhase::Began) {
        if (touch.isMoushTouch ? IsTouchOnUI(touch) : isPointerOverUI(touch.fingerId))
            m_uiTouchSet.insert(touch.fingerId);
        else
            m_uiTouchSet.erase(touch.fingerId); // its end may have been missed
    }
    // If finger 3 begins on a button and slides off, it is still found here. Its end erases it and
    // still gives true, and the id is free for the next touch.
    return touch.isOver() ? m_uiTouchSet.erase(touch.fingerId) > 0 : m_uiTouchSet.contains(touch.fingerId);
}

bool KZInputCtrl::IsTouchOnUI(const Touch3& touch) {
    return isPointerOverUI(touch.fingerId) || IsPointerPositionOnUI(touch.position);
}

bool KZInputCtrl::IsPointerPositionOnUI(Vector2 position) {
    // A hit in any other layer doesn't make the position part of the interface.
    return std::ranges::any_of(TouchRayCast(position), [](const RaycastResult& hit) {
        return hit.sceneNode &&
               (hit.sceneNode->layer() == LayerDef::UI || hit.sceneNode->layer() == LayerDef::UI_Forever);
    });
}

std::vector<RaycastResult> KZInputCtrl::TouchRayCast(Vector2 position) {
    const auto pointer = make<PointerEventData>(EventSystem::current());
    pointer->position = position;
    return EventSystem::RaycastAll(*pointer);
}
