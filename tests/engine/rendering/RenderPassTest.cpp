/*
 * Steps small scenes through the render pass and compares what was announced, and in which order,
 * with what was drawn. A spy component writes each callback it gets into one shared string and
 * then calls a shared hook, through which a test can throw, destroy objects or start another
 * render in the middle of a pass. The fixture clears that string, steps one frame on an 8 by 8
 * screen and returns what was heard, while log entries are gathered separately so that tests can
 * look for errors.
 */
#include "engine/rendering/RenderPass.h"

#include "engine/Engine.h"
#include "engine/graphics/Cubemap.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/Primitives.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/CameraListener.h"
#include "engine/rendering/MeshRenderer.h"
#include "engine/rendering/RendererWatcher.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

std::string heard;
std::function<void(std::string_view what)> afterHearing;

// Takes part in everything, and notes what it hears. As an effect it adds 1 to the green of the lowest pixel.
struct Spy : RendererWatcher, CameraListener, ImageEffect {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void hear(const std::string& what) {
        heard += *name() + ":" + what + " ";
        if (afterHearing) afterHearing(what);
    }
    void OnWillRenderObject(Camera& camera) override { hear("seen-by-" + *camera.name()); }
    void OnBecameVisible() override { hear("visible"); }
    void OnBecameInvisible() override { hear("invisible"); }
    void OnPreRender() override { hear("pre"); }
    void OnPostRender() override { hear("post"); }
    void OnRenderImage(RenderTexture& source, RenderTexture* destination) override {
        hear("effect");
        if (destination && destination->destroyed()) return;
        Graphics::Blit(&source, destination);
        ++Graphics::current().surfaceOf(destination).write().at(0, 0).g;
    }
};
constinit TypeInfo Spy::Type{describe<Spy, ScriptBehaviour>("Test.Spy")};

constexpr Color32 red{255, 0, 0, 255}, blue{0, 0, 255, 255};

struct RenderPassTest : testing::Test {
    RenderPassTest() {
        engine.screen.width = engine.screen.height = 8;
        logged = Log::received().add([this](const LogEntry& entry) { log += entry.text; });
    }
    ~RenderPassTest() override {
        // Members die in reverse order, so log goes before engine. Without this removal an entry
        // logged during the engine's shutdown would be appended to a dead string.
        Log::received().remove(logged);
        // The hook outlives the fixture and may hold references to a test's locals, so it must not
        // reach the next test.
        afterHearing = nullptr;
    }

    static Camera& addCamera(const char* name, Color32 color = red) {
        Camera& camera = *SceneNode::Create(name)->AddComponent<Camera>();
        camera.backgroundColor = color.toColor();
        return camera;
    }
    static SceneNode& addWatchedCube() {
        SceneNode& cube = *MeshRenderer::CreatePrimitive(PrimitiveType::Cube);
        cube.transform()->setPosition({0, 0, 10});
        cube.AddComponent<Spy>();
        return cube;
    }
    std::string frame() {
        heard.clear();
        engine.Step(0.1f);
        return heard;
    }
    static Color32 onScreen(int x, int y) { return Graphics::current().screen().read().at(x, y); }

    Engine engine;
    std::string log;
    Signal<const LogEntry&>::Id logged;
};

TEST_F(RenderPassTest, CamerasRenderByDepthAndWatchersHearOfChangesOnce) {
    Camera &late = addCamera("late"), &early = addCamera("early");
    late.depth = 1;
    late.sceneNode()->AddComponent<Spy>();
    SceneNode& cube = addWatchedCube();
    RenderPass::current().beforeAnyCamera.add([](Camera&) { heard += *Camera::current()->name() + " "; });
    // Depth decides the order, not creation: late was made first but has depth 1. The cube is
    // announced to each camera, yet becomes visible just once, after both are done.
    EXPECT_EQ(frame(),
              "early Cube:seen-by-early late Cube:seen-by-late late:pre late:post late:effect Cube:visible ");
    EXPECT_EQ(Camera::current(), nullptr);

    late.setEnabled(false);
    EXPECT_EQ(frame(), "early Cube:seen-by-early ");
    // ~1 clears bit 0, the layer the cube starts on. Layer 31 is still in the mask, so moving the
    // cube there brings it back.
    early.cullingMask = ~1;
    EXPECT_EQ(frame(), "early Cube:invisible ");
    cube.setLayer(31);
    EXPECT_EQ(frame(), "early Cube:seen-by-early Cube:visible ");
    EngineObject::Instantiate(&cube)->setName("copy");
    cube.SetActive(false);
    EXPECT_EQ(frame(), "early copy:seen-by-early Cube:invisible copy:visible ");
}

TEST_F(RenderPassTest, EffectsFollowEachOtherWithinTheViewport) {
    addCamera("whole", blue);
    Camera& corner = addCamera("corner");
    corner.viewportRect = {0.5f, 0.5f, 0.5f, 0.5f};
    for (int i = 0; i < 3; ++i) corner.sceneNode()->AddComponent<Spy>();
    frame();
    EXPECT_EQ(onScreen(3, 3), blue);
    // The corner covers pixels 4 to 7, and (4, 4) is the lowest of its own picture. Three effects
    // each add 1 to the green there: 0 + 3.
    EXPECT_EQ(onScreen(4, 4), (Color32{255, 3, 0, 255}));
    EXPECT_EQ(onScreen(7, 7), red);

    corner.viewportRect = {0, 0, 1, 1};
    // Without a colour clear the corner camera starts from the blue that the first camera left.
    // The second of its three effects throws before its blit, so just the first and third add
    // green, giving 2.
    corner.clearFlags = CameraClearFlags::Depth;
    afterHearing = [effects = 0](std::string_view what) mutable {
        if (what == "effect" && ++effects == 2) throw InvalidOperationException("broken");
    };
    frame();
    EXPECT_EQ(onScreen(0, 0), (Color32{0, 2, 255, 255}));
    EXPECT_NE(log.find("broken"), log.npos);
}

TEST_F(RenderPassTest, CommandBuffersRunByEventAfterTheClear) {
    using enum CommandBuffer::BuiltIn;
    Camera& camera = addCamera("camera");
    const auto grab = make<CommandBuffer>(), paint = make<CommandBuffer>(), broken = make<CommandBuffer>();
    const auto plain = make<RenderTexture>(1, 1, 0);
    plain->surface().clear(blue);
    grab->GetTemporary("copy", -1, 2);
    grab->Blit(CurrentActive, PropertyId("copy"));
    grab->SetGlobalTexture("grabbed", PropertyId("copy"));
    // The target set here stays active beyond this buffer: paint, run later at event 12, finds the
    // blue picture as CurrentActive and copies it to the screen.
    grab->SetRenderTarget(plain);
    paint->Blit(CurrentActive, CameraTarget);
    broken->Blit(PropertyId("never taken"), CameraTarget);
    camera.commandBuffers.add(12, *paint);
    // Event 12 was added first but runs after 11. This buffer names a picture that was not taken,
    // which is logged while grab and paint still run.
    camera.commandBuffers.add(11, *broken);
    camera.commandBuffers.add(11, *grab);
    frame();

    const Texture* grabbed = Shader::globals().GetTexture("grabbed");
    // -1 stands for the camera's full width, 8 pixels, and the height is taken as given, 2. Red
    // shows that the clear came before event 11.
    EXPECT_EQ(grabbed->image(), ColorImage(8, 2, red));
    EXPECT_EQ(onScreen(5, 5), blue);
    EXPECT_EQ(RenderTexture::active(), nullptr);
    EXPECT_EQ(RenderTexture::GetTemporary(8, 2).get(), grabbed); // it was given back
    EXPECT_NE(log.find("no temporary picture"), log.npos);
}

TEST_F(RenderPassTest, CallbacksMayDestroyWhatRenders) {
    for (const std::string moment : {"seen-by-camera", "pre", "post", "effect", "visible"})
        for (const std::string victim : {"camera", "its node", "target", "renderer", "watcher"}) {
            SCOPED_TRACE(moment + " destroys " + victim);
            Camera& camera = addCamera("camera");
            SceneNode &node = *camera.sceneNode(), &cube = addWatchedCube();
            // These keep the nodes reachable after a callback has destroyed them, so that the end
            // of the round can clear up for the next one.
            const Ref<SceneNode> held[]{&node, &cube};
            camera.targetTexture = make<RenderTexture>(4, 4, 0);
            node.AddComponent<Spy>();
            node.AddComponent<Spy>();
            const std::map<std::string, Ref<EngineObject>> objects{
                {"camera", &camera},
                {"its node", &node},
                {"target", camera.targetTexture},
                {"renderer", cube.GetComponent<Renderer>()},
                {"watcher", &cube}};
            afterHearing = [&](std::string_view what) {
                if (what == moment) EngineObject::DestroyImmediate(objects.at(victim).get());
            };
            frame();
            EXPECT_TRUE(objects.at(victim)->destroyed());
            EXPECT_EQ(log, "");
            EXPECT_EQ(Graphics::current().screen().plainColor(), Color32{}); // it never draws there instead
            for (const Ref<SceneNode>& each : held) EngineObject::DestroyImmediate(each.get());
        }
}

TEST_F(RenderPassTest, AShellKeepsNoAssetInUseHoweverItDied) {
    const Ref<Material> material = make<Material>();
    for (const bool withItsNode : {false, true}) {
        const Ref<MeshRenderer> shell = SceneNode::Create()->AddComponent<MeshRenderer>();
        shell->sharedMaterials = {material};
        EngineObject::DestroyImmediate(withItsNode ? shell->sceneNode()
                                                   : static_cast<EngineObject*>(shell.get()));
        // What remains is the local Ref: the destroyed renderer, though still held by shell, has
        // let go of its material.
        EXPECT_EQ(material->references(), 1) << withItsNode;
    }
}

TEST_F(RenderPassTest, ACameraMayRenderAnotherButNotItself) {
    Camera &outer = addCamera("outer"), &inner = addCamera("inner", blue);
    inner.setEnabled(false);
    inner.targetTexture = make<RenderTexture>(2, 2, 0);
    outer.sceneNode()->AddComponent<Spy>();
    afterHearing = [&](std::string_view what) {
        if (what != "pre") return;
        // Render works on a disabled camera, and the nested pass must put back the outer camera
        // and the active target before the outer pass goes on.
        inner.Render();
        EXPECT_EQ(Camera::current(), &outer);
        EXPECT_EQ(RenderTexture::active(), nullptr);
        outer.Render();
    };
    EXPECT_EQ(frame(), "outer:pre outer:post outer:effect ");
    EXPECT_EQ(inner.targetTexture->image(), ColorImage(2, 2, blue));
    EXPECT_NE(log.find("outer (OmbraEngine.Camera) is rendering already"), log.npos) << log;
}

TEST_F(RenderPassTest, ACubemapIsRenderedFaceByFace) {
    Camera& camera = addCamera("camera");
    addWatchedCube().transform()->setPosition({-10, 0, 0});
    const auto cubemap = make<Cubemap>(2);
    heard.clear();
    // Bit 1 is off, which leaves out face 1, the one towards -x. The cube at x = -10 is in view of
    // that face alone, so nothing is heard and the face keeps its empty colour.
    EXPECT_TRUE(camera.RenderToCubemap(cubemap.get(), 0b111101));
    EXPECT_EQ(heard, "");
    EXPECT_EQ(cubemap->faces[0].plainColor(), red);
    EXPECT_EQ(cubemap->faces[1].plainColor(), Color32{});
    EXPECT_TRUE(camera.RenderToCubemap(cubemap.get()));
    EXPECT_EQ(heard, "Cube:seen-by-camera ");
    EXPECT_EQ(camera.targetTexture, nullptr);
    EXPECT_EQ(camera.worldToCameraMatrix(), Matrix4x4::identity());
    EXPECT_FALSE(camera.RenderToCubeTexture(make<RenderTexture>(2, 2, 0).get()));
}

} // namespace
