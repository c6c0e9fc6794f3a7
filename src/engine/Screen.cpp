#include "engine/Screen.h"

#include "util/Exceptions.h"
#include "util/object/Box.h"

#include <fmt/format.h>

#include <algorithm>

namespace OmbraEngine {

constinit TypeInfo Resolution::Type{describeValue<Resolution>("OmbraEngine.Resolution")};
constinit TypeInfo Screen::Type{describeStatic("OmbraEngine.Screen")};

void Screen::SetResolution(int newWidth, int newHeight, bool full, int preferredRefreshRate) {
    if (std::min(newWidth, newHeight) < 1 || std::max(newWidth, newHeight) > longestSide)
        throw ArgumentException(fmt::format("a screen can't be {} x {}: each side has 1 to {} pixels",
                                            newWidth, newHeight, longestSide));
    width = newWidth;
    height = newHeight;
    fullScreen = full;
    if (preferredRefreshRate > 0) refreshRate = preferredRefreshRate;
}

void Screen::setLockCursor(bool locked) {
    cursor.lockState = locked ? CursorLockMode::Locked : CursorLockMode::Free;
    cursor.visible = !locked;
}

} // namespace OmbraEngine
