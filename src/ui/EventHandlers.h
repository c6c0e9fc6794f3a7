#pragma once

#include "ui/AxisEventData.h"
#include "ui/PointerEventData.h"

// What a component derives from to hear a kind of UI event. A record that comes as a pointer may be null.
namespace OmbraEngine::EventSystems {

// Saved event triggers know them by these numbers.
enum class EventKind {
    PointerEnter,
    PointerExit,
    PointerDown,
    PointerUp,
    PointerClick,
    Drag,
    Drop,
    Scroll,
    UpdateSelected,
    Select,
    Deselect,
    Move,
    InitializePotentialDrag,
    BeginDrag,
    EndDrag,
    Submit,
    Cancel
};

struct IEventSystemHandler {
    virtual ~IEventSystemHandler() = default;
};

// clang-format off
struct IPointerEnterHandler : IEventSystemHandler { virtual void OnPointerEnter(PointerEventData& data) = 0; };
struct IPointerExitHandler : IEventSystemHandler { virtual void OnPointerExit(PointerEventData& data) = 0; };
struct IPointerDownHandler : IEventSystemHandler { virtual void OnPointerDown(PointerEventData& data) = 0; };
struct IPointerUpHandler : IEventSystemHandler { virtual void OnPointerUp(PointerEventData& data) = 0; };
struct IPointerClickHandler : IEventSystemHandler { virtual void OnPointerClick(PointerEventData& data) = 0; };
struct IDragHandler : IEventSystemHandler { virtual void OnDrag(PointerEventData& data) = 0; };
struct IDropHandler : IEventSystemHandler { virtual void OnDrop(PointerEventData& data) = 0; };
struct IScrollHandler : IEventSystemHandler { virtual void OnScroll(PointerEventData& data) = 0; };
struct IUpdateSelectedHandler : IEventSystemHandler { virtual void OnUpdateSelected(BaseEventData* data) = 0; };
struct ISelectHandler : IEventSystemHandler { virtual void OnSelect(BaseEventData* data) = 0; };
struct IDeselectHandler : IEventSystemHandler { virtual void OnDeselect(BaseEventData* data) = 0; };
struct IMoveHandler : IEventSystemHandler { virtual void OnMove(AxisEventData& data) = 0; };
struct IInitializePotentialDragHandler : IEventSystemHandler {
    virtual void OnInitializePotentialDrag(PointerEventData& data) = 0;
};
struct IBeginDragHandler : IEventSystemHandler { virtual void OnBeginDrag(PointerEventData& data) = 0; };
struct IEndDragHandler : IEventSystemHandler { virtual void OnEndDrag(PointerEventData& data) = 0; };
struct ISubmitHandler : IEventSystemHandler { virtual void OnSubmit(BaseEventData* data) = 0; };
struct ICancelHandler : IEventSystemHandler { virtual void OnCancel(BaseEventData* data) = 0; };
// clang-format on

// For those who only pass events on, whatever their kind. The record has the class that the kind asks for.
struct IEventRelay : IEventSystemHandler {
    virtual bool relays(EventKind kind) const = 0;
    virtual void relay(EventKind kind, BaseEventData* data) = 0;
};

} // namespace OmbraEngine::EventSystems
