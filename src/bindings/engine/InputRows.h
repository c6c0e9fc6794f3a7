/*
 * Supplies the short forms that bind members of the engine's Input and Sensors objects, and the
 * rows that more than one input table starts from. shared returns the class still open, so the
 * caller chains its own rows onto it. T only picks the class the table is for: the rows themselves
 * read Input and Sensors whatever T is.
 */
#pragma once

#include "bindings/Via.h"
#include "engine/KeyCode.h"
#include "engine/Sensors.h"
#include "host/lua/Class.h"

// What the table of the engine's input and that of the host's have in common.
namespace Bindings::InputRows {

using namespace OmbraEngine;

// The input object is named by a function and not by reference, so it is looked up when a script
// reads the value.
template <auto Field> inline constexpr auto get = getterOf<Field, &engine<&Engine::input>>;
template <auto Field> inline constexpr auto set = setterOf<Field, &engine<&Engine::input>>;
template <auto Member> inline constexpr auto own = ofEngine<&Engine::input, Member>;
template <auto Member> inline constexpr auto sensors = ofPart<Sensors, Member>;

// Input::key turns the name into a key before Ask runs; no check is made here, so unknown names
// are its concern.
template <auto Ask> bool byName(std::string_view name) { return Ask(Input::key(name)); }
// Widens a flat position: (640, 360) becomes (640, 360, 0). Position is called twice, so it must
// have no side effects.
template <auto Position> Vector3 inSpace() { return {Position().x, Position().y, 0}; }

// The members that are the engine's in both.
template <class T> LuaInterface::Class<T> shared() {
    // The class depends on T, so each row needs the word template; without it the < would be
    // parsed as less-than.
    return LuaInterface::Class<T>()
        .template staticProperty<getterOf<&Sensors::compensateSensors>,
                                 setterOf<&Sensors::compensateSensors>>("compensateSensors")
        .template staticProperty<getterOf<&Sensors::gyro>>("gyro")
        .template staticProperty<getterOf<&Sensors::acceleration>>("acceleration")
        .template staticProperty<getterOf<&Sensors::accelerationEvents>>("accelerationEvents")
        .template staticProperty<sensors<&Sensors::accelerationEventCount>>("accelerationEventCount")
        .template staticProperty<get<&Input::mousePresent>>("mousePresent")
        .template staticProperty<get<&Input::touchSupported>>("touchSupported")
        .template staticProperty<get<&Input::imeIsSelected>>("imeIsSelected")
        .template staticProperty<own<&Input::inputString>>("inputString")
        .template staticProperty<own<&Input::compositionString>>("compositionString")
        .template staticProperty<get<&Input::multiTouchEnabled>, set<&Input::multiTouchEnabled>>(
            "multiTouchEnabled")
        .template staticProperty<get<&Input::imeCompositionMode>, set<&Input::imeCompositionMode>>(
            "imeCompositionMode")
        .template staticProperty<get<&Input::compositionCursorPos>, set<&Input::compositionCursorPos>>(
            "compositionCursorPos")
        .template function<own<&Input::GetAxis>>("GetAxis")
        .template function<own<&Input::GetAxis>>("GetAxisRaw")
        .template function<own<&Input::GetButton>>("GetButton")
        .template function<own<&Input::GetButtonDown>>("GetButtonDown")
        .template function<own<&Input::GetButtonUp>>("GetButtonUp")
        .template function<own<&Input::ResetInputAxes>>("ResetInputAxes")
        .template function<get<&Input::joystickNames>>("GetJoystickNames")
        .template function<sensors<&Sensors::GetAccelerationEvent>>("GetAccelerationEvent");
}

} // namespace Bindings::InputRows
