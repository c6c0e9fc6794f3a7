/*
 * Draws a model once into a texture of its own and gives that texture to a script's callback. The
 * request in m_state.capture ties the steps together: CaptureHeadIcon stores it, prepareCapture
 * turns the camera to the icon's texture, and finishCapture takes the request out and hands the
 * icon over. Cancelling, replacing and failing all go through replaceCapture, which answers the
 * old callback with a null texture.
 */
#include "engine/Log.h"
#include "host/lua/Callback.h"
#include "ui/views/ModelView.h"

#include <fmt/format.h>

// A head icon is asked for at any time, prepared in the next late update, drawn in that frame, and finished
// in the update after it. A request is taken out before its callback is called, which may ask for another.
namespace OmbraEngine::UI {

using LuaInterface::callBack;

// The spare one if it has that size. Null when no texture can.
Ref<RenderTexture> ModelView::textureOfSize(int level, Ref<RenderTexture> spare, const char* name,
                                            bool warns) const {
    const Vector2 size = rectTransform()->sizeDelta();
    // The size is cut to whole units before it is multiplied: 100.7 at level 2 gives 200, not 201.
    const double width = std::trunc(double{size.x}) * level, height = std::trunc(double{size.y}) * level;
    if (spare && spare->width() == width && spare->height() == height) return spare;
    Destroy(spare.get());
    // Written as a negation so that NaN, for which every comparison is false, is refused too. It
    // must come before the casts to int, which are undefined for values out of range.
    if (!(width >= 1 && height >= 1 && width <= maxImageSide && height <= maxImageSide)) {
        if (warns) Log::warning(fmt::format("{} can have no texture of {} x {}", ToString(), width, height));
        return nullptr;
    }
    const auto texture = make<RenderTexture>(int(width), int(height), 16, RenderTextureFormat::ARGB32);
    texture->setName(name);
    texture->Create();
    return texture;
}

void ModelView::CaptureHeadIcon(Vector3 offset, Vector3 rotate, float fov, int level,
                                bool destroyUIModelAfterCapture, bool handOver,
                                LuaInterface::LuaRegistryRef onFinish) {
    checkAlive();
    replaceCapture(
        Capture{offset, rotate, fov, level, destroyUIModelAfterCapture, handOver, std::move(onFinish)});
}

void ModelView::CancelCurCapturing() { replaceCapture(std::nullopt); }

void ModelView::replaceCapture(std::optional<Capture> next) {
    const std::optional<Capture> ended = std::exchange(m_state.capture, std::move(next));
    if (!ended) return;
    // Only a prepared capture has turned the camera away, so a request still waiting leaves the
    // view as it is.
    if (ended->isDrawn) {
        aimCamera(liveTexture());
        show(liveTexture());
    }
    callBack(ended->callback, Ref<RenderTexture>());
}

void ModelView::prepareCapture() {
    TryInit();
    if (!m_state.model || !m_state.live) return CancelCurCapturing();
    m_state.drawnIcon =
        textureOfSize(m_state.capture->level, m_state.drawnIcon, "ModelView_CapturedRenderTexture", true);
    // A cancelled capture leaves its texture in drawnIcon, where the next one takes it up as its
    // spare.
    if (!m_state.drawnIcon) return CancelCurCapturing();

    Capture& capture = *m_state.capture;
    setOffset(capture.offset);
    setRotate(capture.rotate);
    setFOV(capture.fov);
    capture.isDrawn = true;
    aimCamera(m_state.drawnIcon.get());
    m_state.rawImage->setEnabled(false);
}

void ModelView::finishCapture() {
    const Capture capture = *std::exchange(m_state.capture, std::nullopt);
    const Ref<RenderTexture> icon = std::exchange(m_state.drawnIcon, nullptr);
    // An icon that is handed over is not kept here, so the callback's receiver has to look after
    // it.
    m_state.capturedIcon = capture.handsOver ? nullptr : icon;
    aimCamera(nullptr);
    show(icon.get());
    if (capture.destroysUIModel) destroyUIModel();
    // Comes last, when the view is back in order and holds no request, so that a new one made
    // inside the callback stays.
    callBack(capture.callback, icon);
}

Ref<Texture2D> ModelView::GetTexture2dFromHeadIcon() const {
    Texture* shown = m_state.rawImage ? m_state.rawImage->texture() : nullptr;
    if (!shown) return nullptr;
    if (!as<RenderTexture>(shown)) throw InvalidCastException(shown->ToString() + " is no render texture");
    return make<Texture2D>(shown->image(), TextureFormat::ARGB32);
}

} // namespace OmbraEngine::UI
