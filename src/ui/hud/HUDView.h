#pragma once

#include "util/math/Matrix4x4.h"

namespace OmbraEngine {
class Camera;
class Canvas;
} // namespace OmbraEngine

// How what the game's camera sees is laid over a canvas. It is worked out once a frame for each pair of them.
struct HUDView {
    static constexpr OmbraEngine::Vector3 s_invisiblePos{-100000, -100000,
                                                         -100000}; // hides what is put there

    // Good until the next call. Without either of them, or the canvas's camera, it is null, and the log says
    // so once for as long as that lasts.
    static const HUDView* of(const TypeInfo& user, const OmbraEngine::Camera* gameCamera,
                             const OmbraEngine::Canvas* canvas);

    // By how much a thing at that depth must grow to look as if it lay on the canvas.
    float growthAt(float depth) const { return isOrthographic ? 1 : depth / planeDistance; }

    const OmbraEngine::Camera* gameCamera;
    const OmbraEngine::Canvas* canvas;
    const OmbraEngine::Camera* uiCamera;
    bool isSeparate, isOrthographic; // that one
    float planeDistance;
    OmbraEngine::Matrix4x4 worldToClip;   // of the game's camera
    OmbraEngine::Matrix4x4 uiClipToWorld; // with a separate one
    OmbraEngine::Matrix4x4 correction;    // without
};
