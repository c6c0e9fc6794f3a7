/*
 * Lays children out in a grid of equal cells. measure() turns the number of children into columns
 * or rows and then into sizes, and arrange() computes each child's cell from its index. Both get
 * their counts from constrainedCells() or, without a constraint, from cellsThatFit(). The height
 * of an unconstrained grid depends on the width it has by then, so the horizontal pass has to be
 * over before the vertical one begins.
 */
#include "ui/layout/GridLayoutGroup.h"

#include "util/math/Stored.h"

#include <algorithm>
#include <climits>

namespace OmbraEngine::UI {

constinit TypeInfo GridLayoutGroup::Type{
    describe<GridLayoutGroup, LayoutGroup>("OmbraEngine.UI.GridLayoutGroup")};

std::span<const Field> GridLayoutGroup::fields() {
    using G = GridLayoutGroup;
    static constexpr Field all[]{
        stored<&G::m_startCorner>("startCorner"), stored<&G::m_startAxis>("startAxis"),
        stored<&G::m_cellSize>("cellSize"),       stored<&G::m_spacing>("spacing"),
        stored<&G::m_constraint>("constraint"),   stored<&G::m_constraintCount>("constraintCount"),
    };
    return all;
}

namespace {

// Rounds up: 7 children at 3 per line make 6 / 3 + 1 = 3 lines. Zero needs its own case, as -1 / 3
// + 1 would be 1.
int linesFor(int children, int perLine) { return children == 0 ? 0 : (children - 1) / perLine + 1; }

} // namespace

std::optional<int> GridLayoutGroup::constrainedCells(Axis axis, int children) const {
    if (m_constraint != Constraint::FixedColumnCount && m_constraint != Constraint::FixedRowCount) return {};
    const int count = std::max(m_constraintCount, 1);
    // The constrained axis gets the count itself, the other one the lines that result: 10 children
    // in 3 fixed columns make 4 rows.
    const bool isFixed = (m_constraint == Constraint::FixedColumnCount) == (axis == Axis::Horizontal);
    return isFixed ? count : linesFor(children, count);
}

int GridLayoutGroup::cellsThatFit(Axis axis) const {
    constexpr float forRounding = 0.001f;
    const float gap = along(axis, m_spacing), step = along(axis, m_cellSize) + gap;
    // The last cell has no gap after it, so one gap is added to the room: 320 wide with cells of
    // 100 and gaps of 10 is 330 / 110 = 3. The small extra keeps an exact fit from being rounded
    // down to 2.
    const double cells = (innerSize(axis) + gap + forRounding) / step;
    // Catches a step of 0 or less, NaN and quotients too big for an int before the conversion,
    // which would be undefined for them.
    if (!(step > 0 && cells < INT_MAX)) return INT_MAX;
    return cells >= 1 ? int(cells) : 1;
}

float GridLayoutGroup::lengthOf(Axis axis, int cells) const {
    return cells == 0 ? 0
                      : float(cells) * along(axis, m_cellSize) + float(cells - 1) * along(axis, m_spacing);
}

bool GridLayoutGroup::startsAtEnd(Axis axis) const {
    return m_startCorner == Corner::LowerRight ||
           m_startCorner == (axis == Axis::Horizontal ? Corner::UpperRight : Corner::LowerLeft);
}

// Without a constraint it would like to be a square, can do with one column, and is as high as its width
// asks.
LayoutSizes GridLayoutGroup::measure(Axis axis) {
    const int children = int(members().size());
    std::optional<int> least = constrainedCells(axis, children), preferred = least;
    if (!least && axis == Axis::Horizontal)
        least = 1, preferred = int(std::ceil(std::sqrt(children)));
    else if (!least)
        least = preferred = linesFor(children, cellsThatFit(Axis::Horizontal));
    return {lengthOf(axis, *least) + paddingAlong(axis), lengthOf(axis, *preferred) + paddingAlong(axis), -1};
}

// The cells get their widths first, and their places only when the grid's own height is known as well.
void GridLayoutGroup::arrange(Axis axis) {
    const std::vector<RectTransform*> children = members();
    if (axis == Axis::Horizontal) {
        for (RectTransform* child : children)
            if (!child->destroyed()) child->SetSizeWithCurrentAnchors(axis, m_cellSize.x);
        return;
    }
    const int count = int(children.size());
    if (count == 0) return;
    const Axis line = m_startAxis == Axis::Horizontal ? Axis::Horizontal : Axis::Vertical;
    // Capped at the number of children, so that the alignment counts only cells in use and an
    // INT_MAX from cellsThatFit() goes no further.
    const int perLine = std::min(constrainedCells(line, count).value_or(cellsThatFit(line)), count);

    const Vector2 room{innerSize(Axis::Horizontal), innerSize(Axis::Vertical)};
    for (const Axis each : {Axis::Horizontal, Axis::Vertical}) {
        const int cells = each == line ? perLine : linesFor(count, perLine);
        // The block of cells is aligned as a whole; a last line that is only partly filled begins
        // at the same side as the others.
        const float start = startOf(each, along(each, room) - lengthOf(each, cells));
        const float size = along(each, m_cellSize), step = size + along(each, m_spacing);
        for (int i = 0; RectTransform * child : children) {
            const int cell = each == line ? i++ % perLine : i++ / perLine;
            // From the far end the cells are counted backwards: of 3, cell 0 lands in place 2.
            place(*child, each, start + step * float(startsAtEnd(each) ? cells - 1 - cell : cell), size);
        }
    }
}

} // namespace OmbraEngine::UI
