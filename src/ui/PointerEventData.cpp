/*
 * Keeps the pressed node together with the one before it, and writes the pointer's state as lines
 * of tagged text.
 */
#include "ui/PointerEventData.h"

#include "util/object/Box.h"

#include <fmt/format.h>

namespace OmbraEngine::EventSystems {

constinit TypeInfo PointerEventData::Type{
    describe<PointerEventData, BaseEventData>("OmbraEngine.EventSystems.PointerEventData")};

void PointerEventData::setPressedObject(SceneNode* node) {
    // Setting the same node again must change nothing, or it would push itself into the last one.
    // Pressing A and then setting null leaves A as the last; setting B after that makes the last
    // null.
    if (m_pressed == node) return;
    m_lastPressed = std::exchange(m_pressed, node);
}

std::string PointerEventData::ToString() const {
    std::string text;
    const auto line = [&](std::string_view name, const std::string& value) {
        text += fmt::format("<b>{}</b>: {}\n", name, value);
    };
    // A missing node gives an empty value, so its line still appears.
    const auto nameOf = [](const Weak<SceneNode>& node) { return node ? node->ToString() : ""; };
    line("position", position.ToString());
    line("delta", delta.ToString());
    line("eligibleForClick", toText(eligibleForClick));
    line("enteredObject", nameOf(enteredObject));
    line("pressedObject", nameOf(m_pressed));
    line("lastPressedObject", nameOf(m_lastPressed));
    line("draggedObject", nameOf(draggedObject));
    line("useDragThreshold", toText(useDragThreshold));
    line("currentRaycast", nameOf(currentRaycast.sceneNode));
    line("pressRaycast", nameOf(pressRaycast.sceneNode));
    return text;
}

} // namespace OmbraEngine::EventSystems
