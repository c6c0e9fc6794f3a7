/*
 * Gives a script a part of the screen, or of what a temporary camera sees, as an RGB24 texture.
 * Both ways wait for the frame and the Lua job to finish, cut and scale in cutOut, then call back.
 * ofLayers sets up its camera before that wait, and shootWith draws with it by hand.
 */
#include "ui/views/ScreenShot.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/graphics/Graphics.h"
#include "engine/rendering/Camera.h"
#include "host/lua/Callback.h"
#include "util/image/Downscale.h"

using namespace OmbraEngine;

namespace {

// The callback needs Lua, which the scripts' job has until then.
Routine frameAndJobFinished() {
    co_await endOfFrame();
    if (ThreadJobForLua* job = ThreadJobForLua::Instance()) job->WaitForJobFinish();
}

Ref<Texture2D> cutOut(const ColorImage& whole, const ScreenShot& shot) {
    ColorImage part(shot.area.width, shot.area.height);
    copyPixels(whole, shot.area, part, 0, 0);
    return make<Texture2D>(limited(std::move(part), std::max(shot.area.width, shot.area.height), shot.limit),
                           TextureFormat::RGB24);
}

Routine shootWith(Weak<Camera> camera, ScreenShot shot) {
    co_await frameAndJobFinished();
    Ref<Texture2D> picture;
    if (camera) {
        // Asked for before the drawing, so that no later step can leave the node behind. The lines
        // below rely on the camera outliving this call.
        EngineObject::Destroy(camera->sceneNode());
        const Screen& screen = Engine::current().screen;
        // An area that starts at 0, 0 gets a target of its own size, which the camera's whole view
        // fills. Any other is cut from a target as large as the screen, where its coordinates
        // hold.
        const auto target = shot.area.x == 0 && shot.area.y == 0
                                ? make<RenderTexture>(shot.area.width, shot.area.height, 0)
                                : make<RenderTexture>(screen.width, screen.height, 0);
        camera->targetTexture = target;
        camera->Render();
        // Tested again, since the camera may be gone after drawing; the picture then stays null.
        if (camera) picture = cutOut(target->image(), shot);
    }
    LuaInterface::callBack(shot.callback, picture);
}

} // namespace

Routine ScreenShot::ofScreen(ScreenShot shot) {
    co_await frameAndJobFinished();
    LuaInterface::callBack(shot.callback, cutOut(Graphics::current().screen().read(), shot));
}

Routine ScreenShot::ofLayers(ScreenShot shot, int layerMask) {
    const Camera* main = Camera::main();
    if (!main) throw InvalidOperationException("a screenshot of some layers needs a main camera");
    SceneNode* node = SceneNode::Create({}, main->transform());
    // Switched off before the camera is added, so that it draws only when shootWith tells it to.
    node->SetActive(false);
    Camera* camera = node->AddComponent<Camera>();
    camera->setEnabled(false);
    camera->setAspectRatio(main->aspectRatio());
    camera->fieldOfView = main->fieldOfView;
    camera->orthographic = main->orthographic;
    camera->orthographicSize = main->orthographicSize;
    camera->backgroundColor = main->backgroundColor;
    camera->clearFlags = CameraClearFlags::SolidColor;
    camera->cullingMask = layerMask;
    return shootWith(camera, std::move(shot));
}
