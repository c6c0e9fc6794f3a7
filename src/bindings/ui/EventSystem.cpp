/*
 * Binds the UI event system, its standalone input module and a few small UI components to Lua.
 * Where the C++ signature differs from what scripts call, a free function taking the object first
 * stands in for the method. Overloads are told apart by explicit pointer types and by a numbered
 * suffix on the Lua name. The tables are independent and share no state here.
 */
#include "host/lua/Class.h"
#include "ui/ColliderClickComponent.h"
#include "ui/StandaloneInputModule.h"
#include "ui/SubPanel.h"

using namespace LuaInterface;
using namespace OmbraEngine;
using namespace OmbraEngine::EventSystems;

namespace Bindings {

namespace {

// Scripts get no hits: their table stays as it is.
void RaycastAll(EventSystem&, PointerEventData& pointer, const std::vector<RaycastResult>&) {
    // The system the script calls on isn't used, because the C++ raycast is static and takes just
    // the pointer record. The unnamed list parameter is there to keep the three-part call that
    // scripts make.
    EventSystem::RaycastAll(pointer);
}

// Calls the method with its default argument. A member pointer can't carry defaults, so binding
// the method itself would oblige scripts to pass a pointer id.
bool IsMouseOverSceneNode(EventSystem& system) { return system.IsPointerOverSceneNode(); }

} // namespace

ClassTable uiBehaviour() {
    // IsActive and IsDestroyed are separate questions, and scripts ask them by calling methods,
    // not by reading properties.
    return Class<UIBehaviour>()
        .method<&UIBehaviour::IsActive>("IsActive")
        .method<&UIBehaviour::IsDestroyed>("IsDestroyed")
        .method<&UIBehaviour::GetLuaOmbraEventHandlerImpl>("GetLuaOmbraEventHandlerImpl");
}

ClassTable eventSystem() {
    using S = EventSystem;
    // SetSelectedSceneNode with an event record has the plain name and the form without one ends
    // in _2. For IsPointerOverSceneNode the plain name is the form without arguments and _2 takes
    // the pointer. The current system can be replaced from scripts through its setter, but
    // currentSelectedSceneNode is read-only and changes through the method.
    return Class<S>()
        .staticProperty<&S::current, &S::setCurrent>("current")
        .property<&S::alreadySelecting>("alreadySelecting")
        .property<&S::currentInputModule>("currentInputModule")
        .property<&S::currentSelectedSceneNode>("currentSelectedSceneNode")
        .field<&S::firstSelectedSceneNode>("firstSelectedSceneNode")
        .field<&S::pixelDragThreshold>("pixelDragThreshold")
        .field<&S::sendNavigationEvents>("sendNavigationEvents")
        .method<&S::UpdateModules>("UpdateModules")
        .method<overload<void (S::*)(SceneNode*, BaseEventData*)>(&S::SetSelectedSceneNode)>(
            "SetSelectedSceneNode")
        .method<overload<void (S::*)(SceneNode*)>(&S::SetSelectedSceneNode)>("SetSelectedSceneNode_2")
        .method<&RaycastAll>("RaycastAll")
        .method<&IsMouseOverSceneNode>("IsPointerOverSceneNode")
        .method<&S::IsPointerOverSceneNode>("IsPointerOverSceneNode_2")
        .method<&S::ToString>("ToString");
}

ClassTable standaloneInputModule() {
    using M = StandaloneInputModule;
    // The axis and button settings are plain fields, so a change is stored with no setter run.
    // inputMode can be read but not assigned.
    return Class<M>()
        .property<&M::inputMode>("inputMode")
        .field<&M::forceModuleActive>("forceModuleActive")
        .field<&M::inputActionsPerSecond>("inputActionsPerSecond")
        .field<&M::repeatDelay>("repeatDelay")
        .field<&M::horizontalAxis>("horizontalAxis")
        .field<&M::verticalAxis>("verticalAxis")
        .field<&M::submitButton>("submitButton")
        .field<&M::cancelButton>("cancelButton")
        .method<&M::UpdateModule>("UpdateModule")
        .method<&M::IsModuleSupported>("IsModuleSupported")
        .method<&M::ShouldActivateModule>("ShouldActivateModule")
        .method<&M::ActivateModule>("ActivateModule")
        .method<&M::DeactivateModule>("DeactivateModule")
        .method<&M::Process>("Process");
}

// Clear is the one entry that this table adds.
ClassTable subPanel() { return Class<UI::SubPanel>().method<&UI::SubPanel::Clear>("Clear"); }

ClassTable colliderClickComponent() {
    using C = ColliderClickComponent;
    // Lua names are case-sensitive, so the field onClick and the method OnClick are separate
    // entries, as are onClickEx and OnClickEx.
    return Class<C>()
        .field<&C::onClick>("onClick")
        .field<&C::onClickEx>("onClickEx")
        .method<&C::OnClick>("OnClick")
        .method<&C::OnClickEx>("OnClickEx")
        .method<&C::GetLuaOmbraEventHandlerImpl>("GetLuaOmbraEventHandlerImpl");
}

} // namespace Bindings
