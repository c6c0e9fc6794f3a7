#pragma once

#include "engine/SceneNode.h"

namespace OmbraEngine::EventSystems {

class EventSystem;

// The record that comes with a UI event.
class BaseEventData : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    explicit BaseEventData(EventSystem* system); // which may be null

    EventSystem* eventSystem() const;
    SceneNode* selectedObject() const;       // the event system's
    void setSelectedObject(SceneNode* node); // with this as the record

    bool used = false; // a handler has dealt with it: the input module sends nothing more for this input

private:
    Weak<Component> m_system;
};

} // namespace OmbraEngine::EventSystems
