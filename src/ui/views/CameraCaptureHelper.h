#pragma once

#include "engine/graphics/Texture2D.h"

namespace OmbraEngine {
class Camera;
}

// Renders a camera once into a new texture of its pixel size. The camera is left as it was.
struct CameraCaptureHelper {
    using Picture = Ref<OmbraEngine::Texture2D>;

    static Picture CaptureWithBackgroundColor(OmbraEngine::Camera& camera, OmbraEngine::Color background);

    // The opacity is what red differs by, over black and over white.
    static Picture CaptureWithAlpha(OmbraEngine::Camera& camera);
};
