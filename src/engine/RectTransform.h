#pragma once

#include "engine/Transform.h"

#include <array>

namespace OmbraEngine {

enum class Axis { Horizontal, Vertical };

// The member of a vector that lies along an axis.
constexpr float& along(Axis axis, Vector2& vector) { return axis == Axis::Horizontal ? vector.x : vector.y; }
constexpr float along(Axis axis, const Vector2& vector) {
    return axis == Axis::Horizontal ? vector.x : vector.y;
}

// The transform of a node of the user interface: a rectangle that hangs in the rectangle of its parent. A
// parent without one counts as a point. A node gets it, in place of its plain transform, with the first
// component that needs it, or by AddComponent. It is always up to date.
class RectTransform final : public Transform {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum class Edge { Left, Right, Top, Bottom };
    using Corners = std::array<Vector3, 4>; // lower left, upper left, upper right, lower right

    // All that decides where it lies. Anchors are fractions of the parent's rectangle, the pivot of its own.
    struct Placement {
        Vector2 anchorMin{0.5f, 0.5f};
        Vector2 anchorMax{0.5f, 0.5f};
        Vector2 pivot{0.5f, 0.5f};
        Vector2 anchoredPosition;    // of the pivot, from the same fraction of the way between the anchors
        Vector2 sizeDelta{100, 100}; // beyond the distance between the anchors
    };
    const Placement& placement() const;
    void setPlacement(const Placement& placement);   // as one change
    void copyPlacement(const RectTransform& source); // with its depth, rotation and scale

    Vector2 anchorMin() const { return placement().anchorMin; }
    void setAnchorMin(Vector2 anchor) { set(&Placement::anchorMin, anchor); }
    Vector2 anchorMax() const { return placement().anchorMax; }
    void setAnchorMax(Vector2 anchor) { set(&Placement::anchorMax, anchor); }
    Vector2 pivot() const { return placement().pivot; }
    void setPivot(Vector2 pivot) { set(&Placement::pivot, pivot); }
    Vector2 anchoredPosition() const { return placement().anchoredPosition; }
    void setAnchoredPosition(Vector2 position) { set(&Placement::anchoredPosition, position); }
    Vector3 anchoredPosition3D() const;
    void setAnchoredPosition3D(Vector3 position);
    Vector2 sizeDelta() const { return placement().sizeDelta; }
    void setSizeDelta(Vector2 size) { set(&Placement::sizeDelta, size); }

    // From an anchor to its corner. Setting one leaves the other corner where it is.
    Vector2 offsetMin() const;
    void setOffsetMin(Vector2 offset);
    Vector2 offsetMax() const;
    void setOffsetMax(Vector2 offset);

    void SetInsetAndSizeFromParentEdge(Edge edge, float inset, float size); // and anchors it to that edge
    void SetSizeWithCurrentAnchors(Axis axis, float size);
    void ForceUpdateRectTransforms() { setPlacement(placement()); }

    Rect rect() const; // in its own space, where the pivot is the origin
    Vector2 size() const;
    Vector2 parentSize() const;
    RectTransform* parentRect() const; // null unless the parent has a rectangle
    Corners GetLocalCorners() const;
    Corners GetWorldCorners() const;

    // A number that grows whenever it, or a node with listeners below it, moves or is resized in the world.
    std::uint64_t lastMove() const;

    RectTransform();
    RectTransform& operator=(const RectTransform&) = default;

private:
    friend class SceneNode;
    friend class Transform;

    void set(Vector2 Placement::*member, Vector2 value);
    Vector2 anchorPoint() const;   // where the anchored position counts from, in the parent's space
    void takeLocalPosition();      // the anchored position follows it
    void follow(Resized& resized); // pose and rectangle follow placement and parent, and so on down

    Placement m_placement;
    Rect m_rect{-50, -50, 100, 100};
    std::uint64_t m_changedBelowAt = 0;
};

} // namespace OmbraEngine
