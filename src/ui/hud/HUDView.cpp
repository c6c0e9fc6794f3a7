/*
 * Works out how a game camera's view maps onto a canvas, and keeps the results as an engine part
 * for one frame. A request first looks for a known view of the same camera and root canvas, and
 * only then checks what is lacking and computes the matrices. They show the camera as it was at
 * the frame's first request.
 */
#include "ui/hud/HUDView.h"

#include "engine/Engine.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/Canvas.h"
#include "host/lua/EntryPoint.h"
#include "ui/root/UIHelper.h"

#include <fmt/format.h>

#include <map>

using namespace OmbraEngine;

namespace {

// A part of the engine. Addresses are safe as keys, since nothing is freed before the frame's end.
struct ViewsOfFrame {
    int frame = -1;
    std::vector<HUDView> views;
    std::map<std::pair<const TypeInfo*, std::string_view>, int> lastMissed; // in which frame

    std::nullptr_t miss(const TypeInfo& user, std::string_view what) {
        const EntryPoint* game = EntryPoint::Instance();
        if (!game || !game->IsInited()) return nullptr; // it has ended, and its elements have one more update
        const auto [last, isFirst] = lastMissed.try_emplace({&user, what}, frame);
        // Logs only when the last miss is older than the previous frame: missing in frames 10 to
        // 12 logs at 10, and missing again at 20 logs anew. Elements of one type share the entry.
        // The map keeps only a view of `what`, so that has to be a literal or live as long.
        if (std::exchange(last->second, frame) < frame - 1 || isFirst)
            Log::error(fmt::format("{} shows nothing without {}", user.fullName, what));
        return nullptr;
    }
};

} // namespace

const HUDView* HUDView::of(const TypeInfo& user, const Camera* gameCamera, const Canvas* canvas) {
    // Canvases nested in the same root thereby share one view.
    if (canvas) canvas = canvas->rootCanvas(); // which lies before the camera
    Engine& engine = Engine::current();
    ViewsOfFrame& known = engine.part<ViewsOfFrame>();
    if (known.frame != engine.time.frameCount) known.views.clear();
    known.frame = engine.time.frameCount;
    for (const HUDView& view : known.views)
        if (view.canvas == canvas && view.gameCamera == gameCamera && !view.uiCamera->destroyed())
            return &view;

    if (!gameCamera) return known.miss(user, "a gameCamera");
    if (!canvas) return known.miss(user, "a canvas");
    const Camera* uiCamera = canvas->worldCamera();
    if (!uiCamera) return known.miss(user, "a camera on its canvas");

    const bool isSeparate = uiCamera != gameCamera;
    // Growing the vector can move the views, which ends the life of pointers handed out before.
    return &known.views.emplace_back(HUDView{
        .gameCamera = gameCamera,
        .canvas = canvas,
        .uiCamera = uiCamera,
        .isSeparate = isSeparate,
        .isOrthographic = uiCamera->orthographic,
        .planeDistance = canvas->planeDistance(),
        .worldToClip = gameCamera->worldToClipMatrix(),
        .uiClipToWorld = isSeparate ? uiCamera->worldToClipMatrix().inverse() : Matrix4x4{},
        .correction = isSeparate ? Matrix4x4{} : UI::UIHelper::MakeScreenSpaceCanvasCorrectionMatrix(*canvas),
    });
}
