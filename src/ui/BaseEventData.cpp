#include "ui/BaseEventData.h"

#include "ui/EventSystem.h"

namespace OmbraEngine::EventSystems {

constinit TypeInfo BaseEventData::Type{
    describe<BaseEventData, Object>("OmbraEngine.EventSystems.BaseEventData")};

BaseEventData::BaseEventData(EventSystem* system) : m_system(system) {}

EventSystem* BaseEventData::eventSystem() const { return static_cast<EventSystem*>(m_system.get()); }

SceneNode* BaseEventData::selectedObject() const {
    return m_system ? eventSystem()->currentSelectedSceneNode() : nullptr;
}

void BaseEventData::setSelectedObject(SceneNode* node) {
    if (m_system) eventSystem()->SetSelectedSceneNode(node, this);
}

} // namespace OmbraEngine::EventSystems
