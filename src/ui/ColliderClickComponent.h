/*
 * Passes clicks on to two separate events: OnClick invokes onClick without arguments, and
 * OnClickEx invokes onClickEx with the click type. Neither call triggers the other event, so a
 * listener hears only the kind it was added to.
 */
#pragma once

#include "host/lua/LuaOmbraEventHandler.h"
#include "host/scene/AbstractColliderComponent.h"

// Tells the scripts of clicks on an object in the world.
class ColliderClickComponent final : public AbstractColliderComponent, public ILuaOmbraEventHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using ColliderClickedEvent =
        OmbraEngineEx::Events::NamedEvent<"ColliderClickComponent+ColliderClickedEvent">;
    using ColliderClickedEventEx =
        OmbraEngineEx::Events::NamedEvent<"ColliderClickComponent+ColliderClickedEventEx", int>;
    OmbraEngineEx::Events::OwnEvent<ColliderClickedEvent> onClick;
    OmbraEngineEx::Events::OwnEvent<ColliderClickedEventEx> onClickEx;

    void OnClick() override { onClick->Invoke(); }
    void OnClickEx(int clickType) override { onClickEx->Invoke(clickType); }

protected:
    // Extends the base class's farewell by dropping the listeners that came from Lua.
    void sayFarewell() override;
};
