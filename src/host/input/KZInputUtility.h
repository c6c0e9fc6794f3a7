#pragma once

#include "util/math/Vector.h"

#include <optional>

// The desktop's cursor, which only an active assistant can tell of and move. Its pixels count from the top
// left.
namespace KZInputUtility {

int ShowCursor(bool show);         // 0 without an assistant
bool SetCursorPos(int x, int y);   // whether it was moved
bool GetCursorPos(int& x, int& y); // false, and zeros, without an assistant

// The region around the screen's centre in which a dragging mouse is kept.
inline constexpr OmbraEngine::Vector2 DragRegionExtent{200, 200};

// Where a point outside of that region comes in again; none for a point inside.
std::optional<OmbraEngine::Vector2> CalcPositionInDragRegion(OmbraEngine::Vector2 point);

} // namespace KZInputUtility
