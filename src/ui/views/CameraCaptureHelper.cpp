/*
 * Takes still pictures of a camera by rendering it into a temporary target and copying the pixels
 * out. The version with alpha renders twice, over black and over white, and works the opacity out
 * of the difference, so the scene must not change between the two.
 */
#include "ui/views/CameraCaptureHelper.h"

#include "engine/rendering/Camera.h"
#include "util/Restore.h"

using namespace OmbraEngine;

CameraCaptureHelper::Picture CameraCaptureHelper::CaptureWithBackgroundColor(Camera& camera,
                                                                             Color background) {
    const auto picture = make<RenderTexture>(camera.pixelWidth(), camera.pixelHeight(), 32);
    // Each guard puts its setting back when the method returns or throws. The pixels on the last
    // line are read before that happens.
    const Restore target(camera.targetTexture, picture);
    const Restore viewport(camera.viewportRect, {0, 0, 1, 1});
    const Restore clearing(camera.clearFlags, CameraClearFlags::SolidColor);
    const Restore color(camera.backgroundColor, background);
    camera.Render();
    return make<Texture2D>(picture->image(), TextureFormat::RGB24);
}

CameraCaptureHelper::Picture CameraCaptureHelper::CaptureWithAlpha(Camera& camera) {
    ColorImage picture = CaptureWithBackgroundColor(camera, Color::black())->image();
    const Picture onWhite = CaptureWithBackgroundColor(camera, Color::white());
    // The loop below walks both pictures with one step per pixel, which needs equal sizes.
    if (onWhite->width() != picture.width || onWhite->height() != picture.height)
        throw InvalidOperationException("the camera changed its size while it was captured");
    for (const Color32* white = onWhite->image().pixels.data(); Color32 & pixel : picture.pixels) {
        // Over black a pixel is colour times alpha; over white, 255 times (1 - alpha) is added.
        // Red 100 and 155 differ by 55, so alpha is 200 / 255 = 0.78, and dividing by it restores
        // a red of about 128. The clamp catches a pixel that is darker over white.
        const float alpha = clamp01(float(255 - (white++->r - pixel.r)) / 255);
        // Alpha 0 is handled apart, as it would be a divisor of zero.
        pixel = alpha == 0 ? Color32{} : (pixel.toColor() / alpha).withAlpha(alpha).toColor32();
    }
    return make<Texture2D>(std::move(picture), TextureFormat::ARGB32);
}
