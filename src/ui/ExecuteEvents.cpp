/*
 * Finds the components of a node that handle an event and calls them. Execute gathers them through
 * handles(), then each call tells the hook, checks the record and runs the handler. What differs
 * between the kinds of event stands in one table, indexed by EventKind: the name, the expected
 * record, the test and the call. The hook is shared by all events and is replaced when the game
 * stops.
 */
#include "ui/ExecuteEvents.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"
#include "host/StopGameCleaner.h"

#include <fmt/format.h>

namespace OmbraEngine::EventSystems {

namespace {

struct Kind {
    std::string_view name;
    TypeInfo* record; // null: any will do, or none
    bool (*isHandler)(Component& component);
    void (*call)(Component& handler, BaseEventData* data);
};

// Reads the handler's class and its parameter from the method pointer. OnPointerEnter takes a
// PointerEventData&, so its row names that type to be checked; OnSelect takes a BaseEventData*, so
// its row holds null and the record is passed on as it is, even if null.
template <auto Method> struct KindOf;
template <class Handler, class Data, void (Handler::*Method)(Data)> struct KindOf<Method> {
    static bool isHandler(Component& component) { return as<Handler>(&component); }
    static void call(Component& handler, BaseEventData* data) {
        // The cast itself checks nothing. It relies on call() having validated the record against
        // the row's type.
        if constexpr (std::is_reference_v<Data>)
            (as<Handler>(&handler)->*Method)(static_cast<Data>(*data));
        else
            (as<Handler>(&handler)->*Method)(data);
    }
    static constexpr Kind named(std::string_view name) {
        if constexpr (std::is_reference_v<Data>)
            return {name, &std::remove_reference_t<Data>::Type, isHandler, call};
        else
            return {name, nullptr, isHandler, call};
    }
};

// The position is the key: Scroll has the number 7 and has to be the eighth row. A row out of
// place would send events to the wrong handlers, so a new kind goes to the same place in both
// lists.
constexpr Kind kinds[]{
    // in the order of EventKind
    KindOf<&IPointerEnterHandler::OnPointerEnter>::named("PointerEnter"),
    KindOf<&IPointerExitHandler::OnPointerExit>::named("PointerExit"),
    KindOf<&IPointerDownHandler::OnPointerDown>::named("PointerDown"),
    KindOf<&IPointerUpHandler::OnPointerUp>::named("PointerUp"),
    KindOf<&IPointerClickHandler::OnPointerClick>::named("PointerClick"),
    KindOf<&IDragHandler::OnDrag>::named("Drag"),
    KindOf<&IDropHandler::OnDrop>::named("Drop"),
    KindOf<&IScrollHandler::OnScroll>::named("Scroll"),
    KindOf<&IUpdateSelectedHandler::OnUpdateSelected>::named("UpdateSelected"),
    KindOf<&ISelectHandler::OnSelect>::named("Select"),
    KindOf<&IDeselectHandler::OnDeselect>::named("Deselect"),
    KindOf<&IMoveHandler::OnMove>::named("Move"),
    KindOf<&IInitializePotentialDragHandler::OnInitializePotentialDrag>::named("InitializePotentialDrag"),
    KindOf<&IBeginDragHandler::OnBeginDrag>::named("BeginDrag"),
    KindOf<&IEndDragHandler::OnEndDrag>::named("EndDrag"),
    KindOf<&ISubmitHandler::OnSubmit>::named("Submit"),
    KindOf<&ICancelHandler::OnCancel>::named("Cancel"),
};

const Kind& rowOf(EventKind kind) { return kinds[static_cast<std::size_t>(kind)]; }

Ref<ExecuteEvents::ExecuteEvent>& hook() {
    static Ref<ExecuteEvents::ExecuteEvent> event = make<ExecuteEvents::ExecuteEvent>();
    return event;
}

// The variable exists so that the registration runs during static initialization.
const bool registered = StopGameCleaner::Register(ExecuteEvents::ClearStaticStates);

void announce(EventKind kind, Behaviour* handler, BaseEventData* data) {
    hook()->Invoke(std::string(rowOf(kind).name), handler, data);
}

// A relay answers for itself: its relays() decides, even if it also implements the handler
// interface of that kind.
bool handles(Component& component, EventKind kind) {
    if (!component.isActiveAndEnabled()) return false;
    const auto* relay = as<IEventRelay>(&component);
    return relay ? relay->relays(kind) : rowOf(kind).isHandler(component);
}

// Throws for a null record as well as for one of another class. A derived class passes.
void validate(const BaseEventData* data, const TypeInfo& expected) {
    if (!data || !data->type().is(expected))
        throw ArgumentException(fmt::format("Invalid type: {} passed to event expecting {}",
                                            data ? data->type().fullName : "null", expected.fullName));
}

void call(Component& handler, BaseEventData* data, EventKind kind) {
    // The hook hears of the handler before the record is checked, so it is told even of a call
    // that then fails.
    if (auto* behaviour = as<Behaviour>(&handler)) announce(kind, behaviour, data);
    if (handler.destroyed()) return; // by the hook
    const Kind& row = rowOf(kind);
    if (row.record) validate(data, *row.record);
    if (auto* relay = as<IEventRelay>(&handler))
        relay->relay(kind, data);
    else
        row.call(handler, data);
}

bool deliver(SceneNode* node, BaseEventData* data, EventKind kind) {
    if (isNull(node)) return false;
    // Gathered beforehand with strong references, as a handler may add or remove components while
    // the event is being delivered. Whether a component is enabled is asked only here, so one that
    // an earlier handler disables still gets the event.
    std::vector<Ref<Component>> handlers;
    for (const Ref<Component>& component : node->components())
        if (handles(*component, kind)) handlers.push_back(component);
    for (const Ref<Component>& handler : handlers)
        if (handler) guarded(rowOf(kind).name, [&] { call(*handler, data, kind); });
    // Tells whether there were handlers, not whether they succeeded: it is true even if each of
    // them threw.
    return !handlers.empty();
}

} // namespace

ExecuteEvents::ExecuteEvent& ExecuteEvents::onExecuteEvent() { return *hook(); }
void ExecuteEvents::ClearStaticStates() { hook() = make<ExecuteEvent>(); }

bool ExecuteEvents::Execute(SceneNode* target, BaseEventData* data, EventKind kind) {
    // Keeps the record alive to the end, even if a handler makes its owner let go of it.
    const Ref<BaseEventData> held = data;
    if (deliver(target, data, kind)) return true;
    announce(kind, nullptr, data);
    return false;
}

Ref<SceneNode> ExecuteEvents::ExecuteHierarchy(SceneNode* root, BaseEventData* data, EventKind kind) {
    Ref<SceneNode> handler = GetEventHandler(root, kind);
    // If no node was found, this gets null and the hook still hears of the event.
    Execute(handler.get(), data, kind);
    return handler;
}

SceneNode* ExecuteEvents::GetEventHandler(SceneNode* root, EventKind kind) {
    // The starting node comes first, so it is the result if it has a handler itself.
    for (SceneNode* node = root; !isNull(node); node = node->parent())
        if (CanHandleEvent(node, kind)) return node;
    return nullptr;
}

bool ExecuteEvents::CanHandleEvent(SceneNode* node, EventKind kind) {
    return !isNull(node) && std::ranges::any_of(node->components(), [kind](const Ref<Component>& component) {
        return handles(*component, kind);
    });
}

} // namespace OmbraEngine::EventSystems
