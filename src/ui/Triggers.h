/*
 * Defines, from a single template, the components that pass UI events on to scripts. A sender asks
 * relays() whether a component takes the kind of event, then calls relay(), which raises
 * onTrigger. With a Record type the event carries the data cast to that type; without one it is
 * raised with no argument.
 */
#pragma once

#include "host/lua/LuaOmbraEventHandler.h"
#include "ui/EventHandlers.h"
#include "util/object/Field.h"

namespace OmbraEngine::EventSystems {

// Lets scripts hear one kind of UI event on any node: with its record, where it has one of its own.
template <EventKind Kind, FixedText Name, class... Record>
class Trigger final : public LuaOmbraEventHandler, public IEventRelay {
    // For "Drag" this gives "OmbraEngine.EventSystems.DragTrigger", the field "m_OnDrag" and an
    // event type ending in "DragTrigger+DragEvent".
    static constexpr auto s_typeName = joinedText<"OmbraEngine.EventSystems.", Name, "Trigger">();
    static constexpr auto s_fieldName = joinedText<"m_On", Name>();

public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields() {
        static constexpr Field all[]{stored<&Trigger::onTrigger>(s_fieldName.view())};
        return all;
    }

    using Event = OmbraEngineEx::Events::NamedEvent<joinedText<s_typeName, "+", Name, "Event">(), Record*...>;
    OmbraEngineEx::Events::OwnEvent<Event> onTrigger;

    bool relays(EventKind kind) const override { return kind == Kind; }
    // The kind is not looked at again, so relays() has to be asked first.
    void relay(EventKind, [[maybe_unused]] BaseEventData* data) override {
        // The cast is unchecked: the data must really be a Record, as with PointerEventData for a
        // Drag. With an empty pack this becomes Invoke() and the data goes unused.
        onTrigger->Invoke(static_cast<Record*>(data)...);
    }
};

// Each instantiation gets its own TypeInfo, which keeps DragTrigger and DropTrigger apart as
// types.
template <EventKind Kind, FixedText Name, class... Record>
constinit TypeInfo Trigger<Kind, Name, Record...>::Type{
    describe<Trigger, LuaOmbraEventHandler>(s_typeName.view())};

using BeginDragTrigger = Trigger<EventKind::BeginDrag, "BeginDrag", PointerEventData>;
using CancelTrigger = Trigger<EventKind::Cancel, "Cancel">;
using DeselectTrigger = Trigger<EventKind::Deselect, "Deselect">;
using DragTrigger = Trigger<EventKind::Drag, "Drag", PointerEventData>;
using DropTrigger = Trigger<EventKind::Drop, "Drop", PointerEventData>;
using EndDragTrigger = Trigger<EventKind::EndDrag, "EndDrag", PointerEventData>;
using InitializePotentialDragTrigger =
    Trigger<EventKind::InitializePotentialDrag, "InitializePotentialDrag", PointerEventData>;
using MoveTrigger = Trigger<EventKind::Move, "Move", AxisEventData>;
using PointerClickTrigger = Trigger<EventKind::PointerClick, "PointerClick", PointerEventData>;
using PointerDownTrigger = Trigger<EventKind::PointerDown, "PointerDown", PointerEventData>;
using PointerEnterTrigger = Trigger<EventKind::PointerEnter, "PointerEnter", PointerEventData>;
using PointerExitTrigger = Trigger<EventKind::PointerExit, "PointerExit", PointerEventData>;
using PointerUpTrigger = Trigger<EventKind::PointerUp, "PointerUp", PointerEventData>;
using ScrollTrigger = Trigger<EventKind::Scroll, "Scroll", PointerEventData>;
using SelectTrigger = Trigger<EventKind::Select, "Select">;
using SubmitTrigger = Trigger<EventKind::Submit, "Submit">;
using UpdateSelectedTrigger = Trigger<EventKind::UpdateSelected, "UpdateSelected">;

} // namespace OmbraEngine::EventSystems
