/*
 * Passes cursor requests to the active assistant, with a plain answer when there is none, and
 * works out where a dragging mouse that left its region goes on.
 */
#include "host/input/KZInputUtility.h"

#include "engine/Engine.h"
#include "host/input/InputAssistant.h"
#include "util/Numbers.h"

using namespace OmbraEngine;

int KZInputUtility::ShowCursor(bool show) {
    InputAssistant* assistant = InputAssistant::active();
    return assistant ? assistant->ShowCursor(show) : 0;
}

bool KZInputUtility::SetCursorPos(int x, int y) {
    InputAssistant* assistant = InputAssistant::active();
    return assistant && assistant->SetCursorPos(x, y);
}

bool KZInputUtility::GetCursorPos(int& x, int& y) {
    const InputAssistant* assistant = InputAssistant::active();
    const Vector2 position = assistant ? assistant->GetMousePositionRaw() : Vector2{};
    x = toInteger<int>(position.x);
    y = toInteger<int>(position.y);
    return assistant != nullptr;
}

std::optional<Vector2> KZInputUtility::CalcPositionInDragRegion(Vector2 point) {
    const Screen& screen = Engine::current().screen;
    const Vector2 centre{float(screen.width / 2), float(screen.height / 2)};
    bool wrapped = false;
    for (const int axis : {0, 1}) {
        const float offset = point[axis] - centre[axis];
        // Each axis is judged alone, and an offset of exactly the extent is still inside.
        if (std::abs(offset) <= DragRegionExtent[axis]) continue;
        // The remainder keeps the sign of the offset. With the centre at 960 and the extent 200, x
        // = 1170 is off by 210 and comes in at 970, while 750 comes in at 950.
        point[axis] = centre[axis] + std::fmod(offset, DragRegionExtent[axis]);
        wrapped = true;
    }
    return wrapped ? std::optional(point) : std::nullopt;
}
