/*
 * Declares a layout group whose children all get the same cell size. The setters go through set(),
 * so a new value marks the layout for a rebuild and an equal one costs nothing. The base class
 * calls measure() and arrange() once per axis and keeps the measured sizes.
 */
#pragma once

#include "ui/layout/LayoutGroup.h"

namespace OmbraEngine::UI {

// Puts its children into cells of one size, line by line from a corner.
class GridLayoutGroup final : public LayoutGroup {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // Where the first child goes; the lines fill up away from it.
    enum class Corner { UpperLeft, UpperRight, LowerLeft, LowerRight };
    enum class Constraint { Flexible, FixedColumnCount, FixedRowCount };

    Corner startCorner() const { return m_startCorner; }
    void setStartCorner(Corner corner) { set(m_startCorner, corner); }
    Axis startAxis() const { return m_startAxis; } // along which a line runs
    void setStartAxis(Axis axis) { set(m_startAxis, axis); }
    Vector2 cellSize() const { return m_cellSize; }
    void setCellSize(Vector2 size) { set(m_cellSize, size); }
    Vector2 spacing() const { return m_spacing; }
    void setSpacing(Vector2 spacing) { set(m_spacing, spacing); }
    Constraint constraint() const { return m_constraint; }
    void setConstraint(Constraint constraint) { set(m_constraint, constraint); }
    int constraintCount() const { return m_constraintCount; } // less than 1 acts as 1
    // The count is stored as given and raised to 1 only where it is used, so the getter can return
    // 0 or less.
    void setConstraintCount(int count) { set(m_constraintCount, count); }

private:
    LayoutSizes measure(Axis axis) override;
    void arrange(Axis axis) override;
    // Gives the cells along that axis, whichever axis the constraint fixes.
    std::optional<int> constrainedCells(Axis axis, int children) const; // none: the room decides
    int cellsThatFit(Axis axis) const;                                  // at least 1
    float lengthOf(Axis axis, int cells) const;
    // Whether cells along that axis are counted from the right or the bottom.
    bool startsAtEnd(Axis axis) const;

    Corner m_startCorner = Corner::UpperLeft;
    Axis m_startAxis = Axis::Horizontal;
    Vector2 m_cellSize{100, 100}, m_spacing;
    Constraint m_constraint = Constraint::Flexible;
    // Has no effect while the constraint is Flexible.
    int m_constraintCount = 2;
};

} // namespace OmbraEngine::UI
