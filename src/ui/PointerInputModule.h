#pragma once

#include "ui/BaseInputModule.h"

#include <array>
#include <functional>
#include <map>

namespace OmbraEngine::EventSystems {

// Keeps a record for each finger and each button of the mouse, and sends what follows from their doings.
class PointerInputModule : public BaseInputModule {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    std::string ToString() const override;

    static constexpr int kMouseLeftId = -1, kMouseRightId = -2, kMouseMiddleId = -3;

    bool IsPointerOverSceneNode(int pointerId) const override;

protected:
    // A pointer in this frame, which may bring both its press and its release.
    struct PointerState {
        Ref<PointerEventData> data;
        bool pressed = false, released = false;
    };
    PointerState GetTouchPointerEventData(const TouchEx& touch);
    std::array<PointerState, 3> GetMousePointerEventData(); // left, right, middle
    void RemovePointerData(int pointerId) { m_pointers.erase(pointerId); }

    void ProcessPress(PointerEventData& pointer);
    void ProcessRelease(PointerEventData& pointer);
    void ProcessMove(PointerEventData& pointer);
    void ProcessDrag(PointerEventData& pointer);
    void ClearSelection(); // and all pointers are cut off

    // They let go without a click, and leave what they are over: the module is deactivated, or missed their
    // end.
    void cutOff(const std::function<bool(const PointerEventData&)>& which);

private:
    Ref<PointerEventData> GetPointerData(int pointerId, Vector2 position); // a new one begins there
    bool tracks(const PointerEventData& pointer) const;                    // no more once it was cut off
    void DeselectIfSelectionChanged(PointerEventData& pointer);
    void letGo(PointerEventData& pointer);

    NotCopied<std::map<int, Ref<PointerEventData>>> m_pointers;
};

} // namespace OmbraEngine::EventSystems
