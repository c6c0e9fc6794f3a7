#pragma once

#include "util/math/Matrix4x4.h"

namespace OmbraEngine {
class Camera;
class Canvas;
} // namespace OmbraEngine

// How what the game's camera sees is laid over a canvas. It is worked out once a frame for each pair of them.
struct HUDView {
    // What is put there is out of sight.
    static constexpr OmbraEngine::Vector3 s_invisiblePos{-100000, -100000, -100000};

    // Good until the next call. Without either of them, or the canvas's camera, it is null, and the log says
    // so once for as long as that lasts.
    static const HUDView* of(const TypeInfo& user, const OmbraEngine::Camera* gameCamera,
                             const OmbraEngine::Canvas* canvas);

    // By how much a thing at that depth must grow to look as if it lay on the canvas.
    float growthAt(float depth) const { return isOrthographic ? 1 : depth / planeDistance; }

    const OmbraEngine::Camera* gameCamera;
    const OmbraEngine::Canvas* canvas;
    const OmbraEngine::Camera* uiCamera;
    bool isSeparate;     // the UI's camera is not the game's
    bool isOrthographic; // of the UI's camera
    float planeDistance;
    OmbraEngine::Matrix4x4 worldToClip;   // of the game's camera
    OmbraEngine::Matrix4x4 uiClipToWorld; // only when the cameras are separate
    OmbraEngine::Matrix4x4 correction;    // only when they are one
};
