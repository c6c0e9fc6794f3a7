#pragma once

#include "engine/Component.h"
#include "host/events/CustomOmbraEvent.h"
#include "ui/EventHandlers.h"

// Delivers UI events to the handlers of a node that are active and enabled, in their order. What one of them
// throws is logged, and the others still hear it. A node may be null or destroyed.
namespace OmbraEngine::EventSystems::ExecuteEvents {

bool Execute(SceneNode* target, BaseEventData* data, EventKind kind); // whether it had a handler

// To the first node from the root upwards that has a handler. That node is the result, even if the event has
// destroyed it.
Ref<SceneNode> ExecuteHierarchy(SceneNode* root, BaseEventData* data, EventKind kind);

SceneNode* GetEventHandler(SceneNode* root, EventKind kind); // who would get it
bool CanHandleEvent(SceneNode* node, EventKind kind);

// The hook: hears the name, the handler and the record before each handler is called, and once without a
// handler when an event finds none.
using ExecuteEvent = OmbraEngineEx::Events::NamedEvent<"OmbraEngine.EventSystems.ExecuteEvents+ExecuteEvent",
                                                       std::string, Behaviour*, BaseEventData*>;
ExecuteEvent& onExecuteEvent();
void ClearStaticStates(); // a new hook, when the game stops

} // namespace OmbraEngine::EventSystems::ExecuteEvents
