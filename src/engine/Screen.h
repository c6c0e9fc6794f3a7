#pragma once

#include <vector>

class TypeInfo;

namespace OmbraEngine {

enum class ScreenOrientation {
    Unknown,
    Portrait,
    PortraitUpsideDown,
    LandscapeLeft,
    LandscapeRight,
    AutoRotation
};
enum class CursorLockMode { Free, Locked };

struct Resolution {
    static TypeInfo Type;
    int width = 0, height = 0, refreshRate = 0;

    bool operator==(const Resolution&) const = default;
};

// The player's screen, in pixels from its lower left corner.
struct Screen {
    static TypeInfo Type;
    static constexpr int longestSide = 16384;

    int width = 1280, height = 720;
    int refreshRate = 60;
    float dpi = 96;
    bool fullScreen = false;
    std::vector<Resolution> resolutions{{1280, 720, 60}, {1920, 1080, 60}}; // what the display offers

    ScreenOrientation orientation = ScreenOrientation::LandscapeLeft;
    bool autorotateToPortrait = false, autorotateToPortraitUpsideDown = false;
    bool autorotateToLandscapeLeft = true, autorotateToLandscapeRight = true;
    int sleepTimeout = -2; // as the system has it; -1 never

    struct {
        bool visible = true;
        CursorLockMode lockState = CursorLockMode::Free;
    } cursor;

    Resolution currentResolution() const { return {width, height, refreshRate}; }
    // Acts at once. Without a refresh rate above 0 the present one stays.
    void SetResolution(int newWidth, int newHeight, bool full, int preferredRefreshRate);

    bool lockCursor() const { return cursor.lockState == CursorLockMode::Locked; }
    void setLockCursor(bool locked); // a locked cursor is also hidden
};

} // namespace OmbraEngine
