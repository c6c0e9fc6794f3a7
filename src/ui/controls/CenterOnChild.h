#pragma once

#include "ui/controls/ScrollRect.h"

namespace OmbraEngine::UI {

// Makes a pager of the scroll view on its node: after a drag it settles on one of the active children.
class CenterOnChild final : public ScriptBehaviour,
                            public EventSystems::IBeginDragHandler,
                            public EventSystems::IEndDragHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    int MoveCount = 1;            // children a page
    float dampTime = 0.5f;        // how long a flick is reckoned to carry
    float adjustTime = 0.1f;      // of the smoothing, for a whole page
    float nextChildThreshold = 0; // only recorded
    Vector2 m_Velocity;           // smoothed, against that of the content

    // An index that no child has is a warning, and changes nothing.
    int curChildIndex() const { return m_index; }
    void setCurChildIndex(int index);
    void ForceCenter(int index);            // settles, even if it is the current one
    void ForceCenterImmediately(int index); // in one jump, in the next update
    void MoveNext();
    void MovePrev();

    using CenterChangeEvent = NamedEvent<"OmbraEngine.UI.CenterOnChild+CenterChangeEvent", int>;
    using AdjustEndEvent = NamedEvent<"OmbraEngine.UI.CenterOnChild+AdjustEndEvent">;
    OwnEvent<CenterChangeEvent> onCenterChange;
    OwnEvent<AdjustEndEvent> onAdjustEnd;

    void OnBeginDrag(PointerEventData& pointer) override;
    void OnEndDrag(PointerEventData& pointer) override;
    void OnEnable() override;
    void Update() override;

private:
    ScrollRect* scrollRect() const; // null unless there is one with content
    int childCount() const;
    double lastIndex() const { return double(childCount()) - MoveCount; } // where the view is at its end
    bool accepts(int index) const;
    float target() const; // where the view shows the current index, as a normalized position
    void settleOn(double index);
    void approachTarget(ScrollRect& view, float seconds);

    int m_index = 0, m_toldIndex = 0;
    bool m_isSettling = false, m_jumps = false;
    float m_settleTime = 0.1f;  // of the motion in progress
    float m_speed = 0;          // and its speed
    Vector2 m_previousPosition; // of the content
    bool m_isSwiped = false;
    NotCopied<std::optional<int>> m_finger; // whose swipe began last since it was enabled
};

} // namespace OmbraEngine::UI
