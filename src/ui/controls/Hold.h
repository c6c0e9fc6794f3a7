/*
 * Turns pointer callbacks on a node into events that carry a bool. In the first class down, up and
 * exit all lead to one private method, which stores the state and then invokes onHold. In the
 * second, report is handed the event to invoke, so holding and entering share one path.
 */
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
    // Neither this nor the release looks at the flag first; only the exit does.
    void OnPointerDown(Pointer&) override { hold(true); }
    void OnPointerUp(Pointer&) override { hold(false); }
    void OnPointerExit(Pointer&) override;

private:
    void hold(bool isDown);

    struct Press {
        bool isDown = false;
    };
    // State of the moment, which fields() doesn't list, unlike the event.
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
    // Both have one type, which is what lets report take either of them. Its name differs from
    // that of the event in Hold.
    OmbraEngineEx::Events::OwnEvent<HoldEvent> onHold, onEnter;

    using Pointer = OmbraEngine::EventSystems::PointerEventData;
    void OnPointerDown(Pointer&) override { report(onHold, true); }
    void OnPointerUp(Pointer&) override { report(onHold, false); }
    void OnPointerEnter(Pointer&) override { report(onEnter, true); }
    void OnPointerExit(Pointer&) override;

private:
    void report(const Ref<HoldEvent>& event, bool isInside);

    struct Place {
        bool isInside = false;
    };
    NotCopied<Place> m_pointer;
};
