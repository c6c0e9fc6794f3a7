/*
 * Defines the component's type record and removes its Lua listeners after the base class's
 * farewell.
 */
#include "ui/ColliderClickComponent.h"

constinit TypeInfo ColliderClickComponent::Type{
    describe<ColliderClickComponent, AbstractColliderComponent, ILuaOmbraEventHandler>(
        "ColliderClickComponent")};

void ColliderClickComponent::sayFarewell() {
    AbstractColliderComponent::sayFarewell();
    removeLuaListeners();
}
