#include "host/lua/Class.h"
#include "ui/BaseInputModule.h"

using namespace LuaInterface;
using namespace OmbraEngine;
using namespace OmbraEngine::EventSystems;

namespace Bindings {

namespace {

// Scripts get no hits: their table stays as it is.
void RaycastAll(EventSystem&, PointerEventData& pointer, const std::vector<RaycastResult>&) {
    EventSystem::RaycastAll(pointer);
}

bool IsMouseOverSceneNode(EventSystem& system) { return system.IsPointerOverSceneNode(); }

} // namespace

ClassTable uiBehaviour() {
    return Class<UIBehaviour>()
        .method<&UIBehaviour::IsActive>("IsActive")
        .method<&UIBehaviour::IsDestroyed>("IsDestroyed")
        .method<&UIBehaviour::GetLuaOmbraEventHandlerImpl>("GetLuaOmbraEventHandlerImpl");
}

ClassTable eventSystem() {
    using S = EventSystem;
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

} // namespace Bindings
