/*
 * Describes the clickable controls to Lua: the selectable base, two buttons, the toggle and its
 * group. Visual and state settings go mostly through getter and setter pairs, so an assignment
 * from a script runs the control's own update code. Pointer handlers are bound as methods, which
 * lets scripts forward events to a control by hand. Helpers from the shared rows take a partly
 * built table and return it for further chaining.
 */
#include "bindings/ui/NilRecord.h"
#include "bindings/ui/controls/SharedRows.h"
#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "ui/controls/Button.h"
#include "ui/controls/CooldownButton.h"
#include "ui/controls/Toggle.h"
#include "ui/graphics/Image.h"

using namespace LuaInterface;
using namespace OmbraEngine::UI;

namespace Bindings {

ClassTable selectable() {
    using S = Selectable;
    return withNeighbours(Class<S>()
                              .staticProperty<&S::allSelectables>("allSelectables")
                              .property<&S::navigation, &S::setNavigation>("navigation")
                              .property<&S::transition, &S::setTransition>("transition")
                              .property<&S::colors, &S::setColors>("colors")
                              .property<&S::spriteState, &S::setSpriteState>("spriteState")
                              .property<&S::animationTriggers, &S::setAnimationTriggers>("animationTriggers")
                              .property<&S::targetGraphic, &S::setTargetGraphic>("targetGraphic")
                              .property<&S::interactable, &S::setInteractable>("interactable")
                              .property<&S::image, &S::setImage>("image")
                              .property<&S::animator>("animator")
                              .property<&S::animationComp>("animationComp")
                              .method<&S::IsInteractable>("IsInteractable")
                              .method<&S::FindSelectable>("FindSelectable"))
        .method<&S::OnMove>("OnMove")
        .method<&S::OnPointerDown>("OnPointerDown")
        .method<&S::OnPointerUp>("OnPointerUp")
        .method<withoutRecord<&S::OnPointerEnter>>("OnPointerEnter")
        .method<withoutRecord<&S::OnPointerExit>>("OnPointerExit")
        .method<&S::OnSelect>("OnSelect")
        .method<&S::OnDeselect>("OnDeselect")
        .method<&S::Select>("Select");
}

ClassTable button() {
    // onClick has a setter, so a script may replace the whole event object as well as add to the
    // present one. OnPointerClick and OnSubmit are separate entries for pointer and submit events.
    return Class<Button>()
        .property<&Button::onClick, &Button::setOnClick>("onClick")
        .method<&Button::OnPointerClick>("OnPointerClick")
        .method<&Button::OnSubmit>("OnSubmit");
}

ClassTable cooldownButton() {
    using B = CooldownButton;
    // CooldownTime and CooldownSlider are stored directly, while IsInCooldown and EnableCooldown
    // go through setters. StartBtnCooldown is an entry of its own, so scripts can begin a cooldown
    // without sending a click.
    return Class<B>()
        .field<&B::CooldownTime>("CooldownTime")
        .property<&B::IsInCooldown, &B::setIsInCooldown>("IsInCooldown")
        .property<&B::EnableCooldown, &B::setEnableCooldown>("EnableCooldown")
        .property<&B::onClick, &B::setOnClick>("onClick")
        .field<&B::CooldownSlider>("CooldownSlider")
        .method<&B::StartBtnCooldown>("StartBtnCooldown")
        .method<&B::IsInteractable>("IsInteractable")
        .method<&B::OnPointerClick>("OnPointerClick")
        .method<&B::OnSubmit>("OnSubmit");
}

ClassTable toggle() {
    using T = Toggle;
    // Assigning isOn or group calls the toggle's setter, whereas toggleTransition and graphic are
    // written straight to the object with no code run. The template pairs must keep getter first
    // and setter second, and leaving out the setter would make the property read-only to scripts.
    return withIdleCanvasHooks(Class<T>()
                                   .property<&T::group, &T::setGroup>("group")
                                   .property<&T::onValueChanged, &T::setOnValueChanged>("onValueChanged")
                                   .property<&T::onValueTrue, &T::setOnValueTrue>("onValueTrue")
                                   .property<&T::onValueFalse, &T::setOnValueFalse>("onValueFalse")
                                   .property<&T::onClick, &T::setOnClick>("onClick")
                                   .property<&T::isOn, &T::setIsOn>("isOn")
                                   .field<&T::toggleTransition>("toggleTransition")
                                   .field<&T::graphic>("graphic"))
        .method<&T::OnPointerClick>("OnPointerClick")
        .method<&T::OnSubmit>("OnSubmit");
}

ClassTable toggleGroup() {
    using G = ToggleGroup;
    // allowAllOff is a plain field, so switching it to false doesn't by itself turn a toggle on.
    // Membership is changed through AddToggle and RemoveToggle, since the group offers no list
    // property here.
    return Class<G>()
        .field<&G::allowAllOff>("allowAllOff")
        .method<&G::NotifyToggleOn>("NotifyToggleOn")
        .method<&G::RemoveToggle>("RemoveToggle")
        .method<&G::AddToggle>("AddToggle")
        .method<&G::IsAnyToggleOn>("IsAnyToggleOn")
        .method<&G::GetTogglesOn>("GetTogglesOn")
        .method<&G::SetAllTogglesOff>("SetAllTogglesOff");
}

} // namespace Bindings
