#pragma once

#include "ui/BaseEventData.h"
#include "ui/BaseRaycaster.h"

namespace OmbraEngine::EventSystems {

// The record of one finger or one button of the mouse. It lasts as long as that pointer does.
class PointerEventData final : public BaseEventData {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    std::string ToString() const override;

    enum class InputButton { Left, Right, Middle }; // a finger is the left one

    using BaseEventData::BaseEventData;

    int pointerId = 0;
    InputButton button = InputButton::Left;

    // On the screen, in pixels.
    Vector2 position, delta, pressPosition, scrollDelta;
    bool IsMoving() const { return delta.x != 0 || delta.y != 0; }
    bool IsScrolling() const { return scrollDelta.x != 0 || scrollDelta.y != 0; }

    // What it is over now, and was over when pressed. A camera is null where the raycaster has none.
    RaycastResult currentRaycast, pressRaycast;
    Camera* enterCamera() const { return currentRaycast.eventCamera(); }
    Camera* pressCamera() const { return pressRaycast.eventCamera(); }
    Vector3 worldPosition, worldNormal;

    Weak<SceneNode> enteredObject;
    std::vector<Weak<SceneNode>> hoveredObjects; // that one and all above it

    SceneNode* pressedObject() const { return m_pressed.get(); } // who handles the press
    void setPressedObject(SceneNode* node);
    SceneNode* lastPressedObject() const { return m_lastPressed.get(); } // what that was before
    Weak<SceneNode> rawPressedObject;                                    // what was hit
    bool eligibleForClick = false;
    float clickTime = 0;
    int clickCount = 0; // always 1 for a finger

    Weak<SceneNode> draggedObject;
    bool useDragThreshold = true;
    bool dragging = false;

    bool isEnding = false; // the finger lifts, or the button goes up, in this frame
    bool isInHand = false; // of the input module, which will let go of it itself
    bool isCutOff = false; // let go of without its end, which is no click

private:
    Weak<SceneNode> m_pressed, m_lastPressed;
};

// A finger, or the left button.
inline bool isPrimary(const PointerEventData& pointer) {
    return pointer.button == PointerEventData::InputButton::Left;
}

} // namespace OmbraEngine::EventSystems
