#pragma once

#include "engine/Routine.h"
#include "host/lua/LuaRegistryRef.h"
#include "util/image/Image.h"

// A picture of a part of the screen for a script. It is taken at the end of the frame; what lies beyond the
// screen's edge is black.
struct ScreenShot {
    PixelRect area;
    int limit = 0; // a picture with a longer side is scaled down to it; 0: none is
    LuaInterface::LuaRegistryRef callback;

    static OmbraEngine::Routine ofScreen(ScreenShot shot);

    // What the main camera would see of these layers; this throws at once without one. If it is destroyed
    // before the frame's end, the callback gets nil.
    static OmbraEngine::Routine ofLayers(ScreenShot shot, int layerMask);
};
