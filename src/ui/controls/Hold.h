#pragma once

#include "host/lua/LuaOmbraEventHandler.h"
#include "ui/EventHandlers.h"

// Tells when its node is pressed, and when it is let go or left.
class Hold final : public LuaOmbraEventHandler,
                   public OmbraEngine::EventSystems::IPointerDownHandler,
                   public OmbraEngine::EventSystems::IPointerUpHandler,
                   public OmbraEngine::EventSystems::IPointerExitHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using HoldEvent = OmbraEngineEx::Events::NamedEvent<"Hold+HoldEvent", bool>;
    OmbraEngineEx::Events::OwnEvent<HoldEvent> onHold;

    using Pointer = OmbraEngine::EventSystems::PointerEventData;
    void OnPointerDown(Pointer&) override { onHold->Invoke(m_press.isDown = true); }
    void OnPointerUp(Pointer&) override { onHold->Invoke(m_press.isDown = false); }
    void OnPointerExit(Pointer&) override;

private:
    struct Press {
        bool isDown = false;
    };
    NotCopied<Press> m_press;
};

// The same, but it stays held when it is left: entering and leaving have an event of their own.
class Hold2 final : public LuaOmbraEventHandler,
                    public OmbraEngine::EventSystems::IPointerDownHandler,
                    public OmbraEngine::EventSystems::IPointerUpHandler,
                    public OmbraEngine::EventSystems::IPointerEnterHandler,
                    public OmbraEngine::EventSystems::IPointerExitHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using HoldEvent = OmbraEngineEx::Events::NamedEvent<"Hold2+HoldEvent", bool>;
    OmbraEngineEx::Events::OwnEvent<HoldEvent> onHold, onEnter;

    using Pointer = OmbraEngine::EventSystems::PointerEventData;
    void OnPointerDown(Pointer&) override { onHold->Invoke(m_pointer.isInside = true); }
    void OnPointerUp(Pointer&) override { onHold->Invoke(m_pointer.isInside = false); }
    void OnPointerEnter(Pointer&) override { onEnter->Invoke(m_pointer.isInside = true); }
    void OnPointerExit(Pointer&) override;

private:
    struct Place {
        bool isInside = false;
    };
    NotCopied<Place> m_pointer;
};
