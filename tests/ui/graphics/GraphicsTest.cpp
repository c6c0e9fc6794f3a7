/*
 * Tests the drawing side of the UI: meshes, images, masks, raycasts, fades and the view that shows
 * renderers inside a canvas. The fixture holds an engine with one canvas, places nodes by their
 * offset from the middle, and reads a raycast as a string of node names with the front one first.
 * Much of the work is put off until a frame, so tests call frame() where a mesh, a clip rectangle
 * or a material has to be current, and leave it out where a change must count at once. Log
 * messages are collected too, and several tests demand that there are none.
 */
#include "engine/physics/BoxCollider.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/MeshRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "tests/support/Bundle.h"
#include "ui/PointerEventData.h"
#include "ui/graphics/BaseMeshEffect.h"
#include "ui/graphics/GraphicRaycaster.h"
#include "ui/graphics/Image.h"
#include "ui/graphics/ImageSpriteSelector.h"
#include "ui/graphics/Mask.h"
#include "ui/graphics/RawImage.h"
#include "ui/graphics/RectMask.h"
#include "ui/graphics/RendererView.h"
#include "ui/graphics/SpriteListAnimator.h"
#include "ui/graphics/VertexHelper.h"
#include "ui/layout/ContentSizeFitter.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;
using namespace OmbraEngine::EventSystems;
using namespace OmbraEngine::UI;

namespace {

using ImageType = UI::Image::ImageType;

// Lets a test change the mesh with a function of its own, which must be set before the next frame
// builds it.
struct Effect : BaseMeshEffect {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    void ModifyMesh(VertexHelper& mesh) override { modify(mesh); }
    std::function<void(VertexHelper&)> modify;
};
constinit TypeInfo Effect::Type{describe<Effect, BaseMeshEffect>("Test.Effect")};

// An overlay canvas of 1280 x 720.
struct Graphics : testing::Test {
    Graphics() {
        heard = Log::received().add([this](const LogEntry& entry) { log += entry.text; });
        raycaster = canvas->sceneNode()->AddComponent<GraphicRaycaster>();
    }
    // The listener writes to `log` of this fixture, so it must not outlive it.
    ~Graphics() override { Log::received().remove(heard); }

    template <class T = UI::Image>
    T* add(const char* name, Component* parent, Vector2 at = {}, Vector2 size = {100, 100}) {
        SceneNode* node = SceneNode::Create(name, parent->transform());
        // The rectangle is there before the component itself is added.
        node->AddComponent<RectTransform>()->setPlacement({.anchoredPosition = at, .sizeDelta = size});
        return node->AddComponent<T>();
    }
    void frame(float seconds = 0.1f) { engine.Step(seconds); }

    std::vector<RaycastResult> resultsAt(Vector2 fromMiddle) {
        const auto pointer = make<PointerEventData>(nullptr);
        // The middle of 1280 x 720, so that tests can use the same offsets as add().
        pointer->position = Vector2{640, 360} + fromMiddle;
        std::vector<RaycastResult> results;
        raycaster->Raycast(*pointer, results);
        return results;
    }
    std::string hits(Vector2 fromMiddle = {}) {
        std::string names;
        for (const RaycastResult& result : resultsAt(fromMiddle)) names += *result.sceneNode->name();
        return names;
    }

    // 8 x 4 pixels with borders of 2 at the sides; only the columns 0, 1 and 2 are opaque.
    static Ref<Sprite> sprite() {
        // The sprite is the right half of the texture. A lookup that forgot this offset would land
        // in the left half, which is wholly transparent.
        const auto texture = make<Texture2D>(16, 4);
        texture->filterMode = FilterMode::Point;
        for (int x = 0; x < 16; ++x)
            for (int y = 0; y < 4; ++y) texture->SetPixel(x, y, Color::white().withAlpha(x >= 8 && x < 11));
        // With 10 pixels to the unit, a pixel of the sprite measures 10 on the canvas at its
        // native size.
        return Sprite::Create(texture.get(), {8, 0, 8, 4}, {}, 10, {2, 0, 2, 0});
    }

    Engine engine;
    Canvas* canvas = SceneNode::Create()->AddComponent<Canvas>();
    GraphicRaycaster* raycaster;
    std::string log;
    Signal<const LogEntry&>::Id heard;
};

TEST_F(Graphics, VertexHelperBuildsStreamsAndRefusesTooManyVertices) {
    const auto helper = make<VertexHelper>();
    helper->addRectangle({0, 0, 2, 1}, {1, 2, 3, 4});
    const std::vector<UIVertex> stream = helper->GetUIVertexStream();
    // The stream repeats shared corners, so its first four are the corners 0, 1, 2 and 2. Scaled
    // by 10 they become the vertices 4 to 7, and vertex 6 is the corner (2, 1) moved to (20, 10).
    helper->AddUIVertexQuad(std::span(stream).first<4>(), 10);
    helper->AddUIVertexTriangleStream(std::span(stream).first(3));
    // These indices are taken as they are, not counted from the vertices added with them: 11 is
    // the new vertex, 0 and 1 are the first two of the helper.
    helper->AddUIVertexStream(std::span(stream).first(1), std::array{11, 0, 1});
    EXPECT_EQ(helper->GetIndexs(), (std::vector{0, 1, 2, 2, 3, 0, 4, 5, 6, 6, 7, 4, 8, 9, 10, 11, 0, 1}));
    EXPECT_EQ(helper->GetUIVertext(6), (UIVertex{{20, 10, 0}, {1, 2, 3, 4}, {1, 1}}));
    // There are 4 + 4 + 3 + 1 = 12 vertices, so 12 is the first index out of range.
    EXPECT_THROW(helper->SetUIVertex({}, 12), ArgumentOutOfRangeException);

    const auto mesh = make<Mesh>();
    helper->FillMesh(*mesh);
    EXPECT_EQ(make<VertexHelper>(*mesh)->GetUIVertexStream(), helper->GetUIVertexStream());
    while (helper->currentVertCount() < 65000) helper->AddVert({});
    EXPECT_THROW(helper->FillMesh(*mesh), ArgumentException);
    // A refused mesh is left empty and doesn't keep its earlier contents.
    EXPECT_EQ(mesh->vertexCount(), 0);
}

TEST_F(Graphics, OnlyWhatIsDirtyIsBuiltAndEffectsFollowInComponentOrder) {
    UI::Image* image = add("a", canvas);
    int builds = 0, told = 0;
    // The change is applied to the x of the first vertex alone, which is enough to tell the order
    // of the effects.
    const auto addEffect = [&](auto change) {
        Effect* effect = image->sceneNode()->AddComponent<Effect>();
        effect->modify = [change](VertexHelper& mesh) { change(mesh.GetPositions()[0].x); };
        return effect;
    };
    addEffect([&](float& x) { x += 10, ++builds; });
    Effect* doubling = addEffect([](float& x) { x *= 2; });
    // Plays a frame first, so that the mesh is up to date when it is read.
    const auto left = [&] { return frame(), image->canvasRenderer()->mesh->vertices()[0].x; };
    // The left edge of a width of 100 is -50: (-50 + 10) * 2 = -80. The other order would give
    // -90.
    EXPECT_EQ(left(), -80);

    const auto callback = make<OmbraAction>([&] { ++told; });
    image->RegisterDirtyCallback<Graphic::Dirt::Vertices>(callback.get());
    // White is the colour it already has, so this isn't a change. Neither a new material nor a new
    // position concerns the vertices either, so the mesh isn't rebuilt and the callback isn't
    // told.
    image->setColor(Color::white());
    image->SetMaterialDirty();
    image->rectTransform()->setAnchoredPosition({5, 5});
    frame();
    EXPECT_EQ(std::pair(builds, told), std::pair(1, 0));

    image->setColor(Color::red());
    image->rectTransform()->setSizeDelta({40, 40});
    // From here on the callback hears nothing, so switching off the effect isn't counted: it was
    // told of the colour and of the size, which makes 2. The three changes together cost a single
    // build.
    image->UnregisterDirtyCallback<Graphic::Dirt::Vertices>(callback.get());
    doubling->setEnabled(false);
    // Without the doubling, the new left edge of -20 moves to -10.
    EXPECT_EQ(left(), -10);
    EXPECT_EQ(std::pair(builds, told), std::pair(2, 2));
    EXPECT_EQ(image->canvasRenderer()->mesh->colors[0], Color::red());

    // An effect may destroy the image whose mesh is being built, and the frame has to get through
    // that without a message. `image` is gone afterwards.
    addEffect([&](float&) { EngineObject::DestroyImmediate(image->sceneNode()); });
    frame();
    EXPECT_EQ(hits() + log, "");
}

TEST_F(Graphics, AnImageHasTheSizesOfItsSprite) {
    UI::Image* image = add("a", canvas);
    image->setSprite(sprite().get());
    image->setPreserveAspect(true);
    image->rectTransform()->setPivot({0, 1});
    frame();
    const Mesh& mesh = *image->canvasRenderer()->mesh;
    // The sprite is twice as wide as high, so it fills 100 x 50 of the square. The pivot at the
    // top left keeps it at the top, with its lower left corner at (0, -50).
    EXPECT_EQ(mesh.vertices()[0], (Vector3{0, -50, 0}));
    // The sprite starts at column 8 of 16.
    EXPECT_EQ(mesh.uv[0], (Vector2{0.5f, 0}));

    // The anchors now span a quarter of the canvas, 640 x 360. A sizeDelta of 80 x 40 on top of
    // that would give 720 x 400, so SetNativeSize must not leave it at setting that.
    image->rectTransform()->setAnchorMax({1, 1});
    image->SetNativeSize();
    EXPECT_EQ(image->rectTransform()->size(), (Vector2{80, 40}));

    image->sceneNode()->AddComponent<ContentSizeFitter>()->setHorizontalMode(
        ContentSizeFitter::Mode::PreferredSize);
    frame();
    image->setImageType(ImageType::Sliced);
    frame();
    // The preferred width of a sliced image is that of its borders, 2 + 2 pixels of 10 each. The
    // new type has to cause a new layout for this to show.
    EXPECT_EQ(image->rectTransform()->size().x, 40);
}

TEST_F(Graphics, ThePointTestFindsThePixelOfTheSprite) {
    UI::Image* image = add("a", canvas, {}, {160, 40});
    image->setSprite(sprite().get());
    image->hitTestMinimumAlpha = 0.5f;
    frame();
    // The rows sample 160 units in steps of 10. Simple stretches a pixel to 20, so three opaque
    // ones give six hits. Sliced keeps two of them in the border at 10 each and stretches the
    // third to 30: 2 + 3 = 5. Tiled repeats the four middle columns three times, and the first of
    // them is opaque.
    const std::pair<ImageType, std::string_view> cases[]{{ImageType::Simple, "aaaaaa.........."},
                                                         {ImageType::Sliced, "aaaaa..........."},
                                                         {ImageType::Tiled, "aaa...a...a....."}};
    for (const auto& [type, expected] : cases) {
        // No frame follows, so the point test must go by the type that is set now, not by the mesh
        // built earlier.
        image->setImageType(type);
        std::string row;
        for (float x = -75; x < 80; x += 10) row += hits({x, 0}).empty() ? '.' : 'a';
        EXPECT_EQ(row, expected);
    }
    // After this the pixels can't be consulted. The point was transparent in the three rows above,
    // but now counts as hit, and a message is logged.
    image->sprite()->texture()->Apply(true, true);
    EXPECT_EQ(hits({75, 0}), "a");
    EXPECT_NE(log, "");
}

TEST_F(Graphics, ARaycastFindsWhatIsDrawnAndLetsItThrough) {
    UI::Image* back = add("b", canvas, {}, {2000, 2000});
    UI::Image* window = add("w", canvas);
    UI::Image* child = add("c", window, {50, 0});
    // Before the first frame nothing has been drawn, so nothing can be hit.
    EXPECT_EQ(hits(), "");
    frame();
    EXPECT_EQ(hits({10, 0}), "cwb");
    // The picture behind reaches 1000 to each side, but 700 from the middle is already off the
    // screen. A position that isn't a number hits nothing.
    EXPECT_EQ(hits({700, 0}) + hits({NAN, 0}), "");

    Mask* mask = window->sceneNode()->AddComponent<Mask>();
    // The child covers 0 to 100 and the window -50 to 50, so at 80 the mask cuts the child off.
    EXPECT_EQ(hits({80, 0}), "b");
    mask->setEnabled(false);
    EXPECT_EQ(hits({80, 0}), "cb");

    window->sceneNode()->AddComponent<CanvasGroup>()->setBlocksRaycasts(false);
    // The group on the window lets touches through for the window and for the child below it.
    EXPECT_EQ(hits({10, 0}), "b");
    // Its own group frees the child from the window's, while the window itself still lets touches
    // through.
    child->sceneNode()->AddComponent<CanvasGroup>()->setIgnoreParentGroups(true);
    back->raycastTarget = false;
    EXPECT_EQ(hits({10, 0}), "c");

    // Half a turn about y shows the back of the child. It still covers the same place, but
    // reversed graphics are skipped until that is switched off.
    child->transform()->setLocalEulerAngles({0, 180, 0});
    EXPECT_EQ(hits({10, 0}), "");
    raycaster->ignoreReversedGraphics = false;
    EXPECT_EQ(hits({10, 0}), "c");

    // The window and its child now belong to the nested canvas, and this raycaster looks only at
    // the graphics of its own.
    Canvas* nested = window->sceneNode()->AddComponent<Canvas>();
    EXPECT_EQ(hits({10, 0}), "");
    EngineObject::DestroyImmediate(nested);
    frame();
    EXPECT_EQ(hits({10, 0}), "c");
}

TEST_F(Graphics, UnderACameraHitsHaveDistancesAndCollidersMayHideThem) {
    Camera* camera = SceneNode::Create()->AddComponent<Camera>();
    canvas->setRenderMode(RenderMode::ScreenSpaceCamera);
    // A camera exists, but the canvas hasn't been given one yet.
    EXPECT_EQ(raycaster->eventCamera(), nullptr);
    canvas->setWorldCamera(camera);
    add("a", canvas);
    frame();
    EXPECT_NEAR(resultsAt({}).at(0).distance, 100, 1e-3);

    SceneNode* wall = SceneNode::Create();
    wall->transform()->setPosition({0, 0, 50});
    wall->AddComponent<BoxCollider>();
    // The wall stands halfway to the canvas, but colliders don't block unless blockingObjects says
    // so.
    EXPECT_EQ(hits(), "a");
    raycaster->blockingObjects = GraphicRaycaster::BlockingObjects::All;
    // The wall hides the middle; 40 pixels beside it the way is free.
    EXPECT_EQ(hits() + "," + hits({40, 0}), ",a");
    // The canvas is 100 away, which is now beyond what the camera shows.
    camera->farClipPlane = 90;
    EXPECT_EQ(hits({40, 0}), "");

    Camera* second = SceneNode::Create()->AddComponent<Camera>();
    canvas->setWorldCamera(second);
    // The raycaster stays with the camera it found first for as long as that exists, even when the
    // canvas gets another.
    EXPECT_EQ(raycaster->eventCamera(), camera);
    EngineObject::DestroyImmediate(camera);
    EXPECT_EQ(raycaster->eventCamera(), second);
}

TEST_F(Graphics, RectMasksClipAndCullWhatMovesOutOfThem) {
    RectMask* outer = add<RectMask>("", canvas);
    RectMask* inner = add<RectMask>("", outer, {50, 0});
    UI::Image* image = add("a", inner, {30, 0}, {20, 20});
    const CanvasRenderer& renderer = *image->canvasRenderer();
    std::string events;
    image->onCullStateChanged()->AddListener(nullptr, [&](bool culled) { events += culled ? '-' : '+'; });
    const auto isCulled = [&] { return frame(), renderer.cull; };

    // The image covers 70 to 90. The outer mask ends at 50 and the inner one starts at 0, which
    // leaves 0 to 50 to see. An image that is culled from the start doesn't get a mesh either.
    EXPECT_TRUE(isCulled());
    EXPECT_EQ(renderer.clipRect, (Rect{0, -50, 50, 100}));
    EXPECT_FALSE(renderer.mesh);
    outer->rectTransform()->setSizeDelta({200, 200});
    EXPECT_FALSE(isCulled());
    EXPECT_TRUE(renderer.mesh);
    // It now reaches from 60 to 80 in height. The inner mask ends at 50, the outer one at 100, so
    // it comes back once the inner one is disabled.
    image->rectTransform()->setAnchoredPosition({0, 70});
    EXPECT_TRUE(isCulled());
    inner->setEnabled(false);
    EXPECT_FALSE(isCulled());
    EXPECT_EQ(renderer.clipRect, (Rect{-100, -100, 200, 200}));
    inner->rectTransform()->setAnchoredPosition({500, 0});
    EXPECT_TRUE(isCulled());
    // A canvas with its own sorting cuts the image off from the masks above it, so no clip
    // rectangle is left.
    inner->sceneNode()->AddComponent<Canvas>()->setOverrideSorting(true);
    EXPECT_FALSE(isCulled() || renderer.clipRect);
    // One event for each change, beginning with the first frame in which it was culled.
    EXPECT_EQ(events, "-+-+-+");

    // Both images lie outside the mask. The first to be told that it is culled destroys the mask
    // with everything below it, the other image included, in the middle of the culling.
    add("", outer, {500, 0})->onCullStateChanged()->AddListener(nullptr, [&](bool) {
        EngineObject::DestroyImmediate(outer->sceneNode());
    });
    add("", outer, {500, 0});
    frame();
    EXPECT_EQ(log, "");
}

TEST_F(Graphics, MasksAreCountedInTheMaterials) {
    UI::Image *outer = add("", canvas), *inner = add("", outer), *image = add("", inner),
              *twin = add("", inner);
    // Plays a frame before reading, as the material is brought up to date there.
    const auto material = [&](Graphic* graphic) {
        return frame(), graphic->canvasRenderer()->material.get();
    };
    outer->sceneNode()->AddComponent<Mask>();
    inner->sceneNode()->AddComponent<Mask>()->setShowMaskGraphic(false);
    // The level counts the masks above the graphic.
    EXPECT_EQ(material(image)->GetInt("_StencilLevel"), 2);
    // Siblings under the same masks share one material object instead of having equal copies.
    EXPECT_EQ(material(image), material(twin));
    // A mask whose picture isn't shown is still drawn, but without writing colour.
    EXPECT_EQ(material(inner)->GetInt("_WritesColor"), 0);
    // Disables the image beside the mask and not the mask itself. A mask without a graphic to draw
    // doesn't count, so one level remains.
    outer->setEnabled(false);
    EXPECT_EQ(material(image)->GetInt("_StencilLevel"), 1);
    twin->setMaskable(false);
    EXPECT_EQ(material(twin), Graphic::defaultGraphicMaterial());
}

TEST_F(Graphics, ACrossFadeTintsTheRendererAndEndsTheOneBeforeIt) {
    UI::Image* image = add("", canvas);
    // A reference, so each check below sees the renderer's current tint.
    const Color& tint = image->canvasRenderer()->color;
    image->CrossFadeAlpha(0, 1, false);
    frame(0.25f);
    // A quarter of the one second has passed, so alpha is at 0.75; the colour is left alone.
    EXPECT_EQ(tint, (Color{1, 1, 1, 0.75f}));

    engine.time.timeScale = 0;
    // Time stands still, but this fade ignores the time scale. It is halfway after 0.25 of 0.5
    // seconds and leaves alpha as it is.
    image->CrossFadeColor({}, 0.5f, true, false);
    frame(0.25f);
    EXPECT_EQ(tint, (Color{0.5f, 0.5f, 0.5f, 0.75f}));
    // The target is the tint of this moment. If the fade before it went on, red would drop from
    // 0.5 to 0.
    image->CrossFadeColor(tint, 1, true, true);
    frame(0.25f);
    EXPECT_EQ(tint.r, 0.5f);

    // A duration that isn't a number sets the target at once, without a frame. The image's own
    // colour was not touched by any of the fades.
    image->CrossFadeColor(Color::red(), NAN, false, true);
    EXPECT_EQ(tint, Color::red());
    EXPECT_EQ(image->color(), Color::white());
}

TEST_F(Graphics, ARendererViewSortsClipsAndHidesItsRenderers) {
    canvas->setRenderMode(RenderMode::ScreenSpaceCamera);
    canvas->setWorldCamera(SceneNode::Create()->AddComponent<Camera>());
    canvas->setSortingOrder(10);
    CanvasGroup* group = canvas->sceneNode()->AddComponent<CanvasGroup>();
    RendererView* view = add<RendererView>("", canvas);
    MeshRenderer* renderer = add<MeshRenderer>("", view);
    // The clip range holds left, right, bottom and top as fractions of the screen.
    const auto expectClip = [&](Vector4 expected) {
        const Vector4 clip = renderer->propertyBlock.GetVector("_ClipRange");
        EXPECT_LT((clip - expected).length(), 1e-4f) << clip.ToString();
    };
    view->RelativeSortingOrder = 5;
    view->Refresh();
    // One above the sum of the canvas's 10 and the view's 5.
    EXPECT_EQ(renderer->sortingOrder, 16);
    expectClip({0, 1, 0, 1});

    // Covers the left half of the screen, 0 to 0.5. The inner mask is wider than that but only 360
    // high, which leaves 0.25 to 0.75. The new parent counts at once, without a frame or a
    // refresh.
    Mask* left = add<Mask>("", canvas, {-320, 0}, {640, 720});
    RectMask* inner = add<RectMask>("", left, {}, {2000, 360});
    view->transform()->SetParent(inner->transform(), false);
    expectClip({0, 0.5f, 0.25f, 0.75f});
    // The inner mask now starts at 680, right of where the outer one ends, so nothing remains to
    // be seen.
    inner->rectTransform()->setAnchoredPosition({2000, 0});
    frame();
    expectClip({});

    group->setAlpha(0);
    frame();
    EXPECT_FALSE(renderer->enabled());
    group->setAlpha(0.1f);
    frame();
    EXPECT_TRUE(renderer->enabled());
    // The group's alpha doesn't change after this, so the view has no reason to switch the
    // renderer on again.
    renderer->setEnabled(false); // only a change is handed on
    frame();
    EXPECT_FALSE(renderer->enabled());
}

TEST_F(Graphics, AModelThatLeavesAFadedWindowIsSeenElsewhere) {
    // Opens a window with its own canvas and group, so that the two views below fade apart from
    // each other.
    const auto open = [&](float alpha) {
        Canvas* window = add<Canvas>("window", canvas);
        window->sceneNode()->AddComponent<CanvasGroup>()->setAlpha(alpha);
        return add<RendererView>("view", window);
    };
    RendererView *view = open(0), *otherView = open(0);
    CanvasGroup* group = view->canvasGroup();
    // Gives the model a new parent, or none for null, and plays the frame in which the views
    // notice it.
    const auto put = [&](Component* where) {
        return [this, where](MeshRenderer& model) {
            model.transform()->SetParent(where ? where->transform() : nullptr, false);
            frame();
        };
    };
    const auto fade = [&](float alpha) {
        return [=, this](MeshRenderer&) { group->setAlpha(alpha), frame(); };
    };
    // Closing plays a frame and reopening doesn't, so after both the model is checked before the
    // view has had a frame to react.
    const auto close = [&](MeshRenderer&) { view->sceneNode()->SetActive(false), frame(); };
    const auto reopen = [&](MeshRenderer&) { view->sceneNode()->SetActive(true); };
    const auto turn = [&](bool on) { return [on](MeshRenderer& model) { model.setEnabled(on); }; };
    const auto refresh = [&](MeshRenderer&) { view->Refresh(); };

    // A view that hid a model must show it again once the model has left, unless another view
    // hides it or the test has switched it off itself. The fades concern the first window alone;
    // the second keeps its alpha of 0, which is why a model moved there stays hidden.
    const struct {
        const char* what;
        std::vector<std::function<void(MeshRenderer&)>> steps;
        bool isSeen;
    } cases[]{
        {"parked", {put(nullptr)}, true},
        {"parked, and the window shows again", {put(nullptr), fade(1)}, true},
        {"parked in the frame of a refresh", {refresh, put(nullptr)}, true},
        {"parked after that", {refresh, put(view), put(nullptr)}, true},
        {"taken out of a closed window", {close, put(nullptr)}, true},
        {"back in the window", {put(nullptr), put(view)}, false},
        {"back in the window, and that shows again", {put(nullptr), put(view), fade(1)}, true},
        {"still in the window when that opens anew", {close, reopen}, false},
        {"below another view that hides it", {put(otherView), fade(1)}, false},
        {"below another view, and then parked", {put(otherView), put(nullptr)}, true},
        {"switched off meanwhile", {turn(false), put(nullptr), fade(1)}, false},
        {"switched on and off elsewhere", {put(nullptr), turn(true), turn(false), refresh, fade(1)}, false},
        {"gone before the window faded", {fade(1), put(nullptr), fade(0)}, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        MeshRenderer* model = add<MeshRenderer>("model", view);
        view->Refresh();
        frame();
        // The window starts with an alpha of 0, so the model is hidden in every case before its
        // steps begin.
        EXPECT_FALSE(model->enabled());
        for (const auto& step : c.steps) step(*model);
        EXPECT_EQ(model->enabled(), c.isSeen);

        // Puts the window back as it was, since the next case uses the same view and group.
        EngineObject::DestroyImmediate(model->sceneNode());
        view->sceneNode()->SetActive(true);
        group->setAlpha(0);
    }
}

TEST_F(Graphics, ABundleHoldsPictures) {
    // The animator's prefix "r" fits "run" but not "idle", and "run" carries the sprite. That
    // sprite is listed after the node that refers to it, so the reference has to work ahead of its
    // definition.
    const TestBundle bundle(R"(<bundle name="pictures">
        <asset class="SceneNode" name="a">
          <component class="RectTransform"/>
          <component class="Image" m_Color="1 0 0 1" fillMethod="1" fillOrigin="3" fillAmount="7"/>
          <component class="SpriteList"><m_sprites><item name="idle"/><item name="run" sprite="s"/></m_sprites></component>
          <component class="SpriteListAnimator" m_spriteNamePrefix="r"/>
          <component class="ImageSpriteSelector"><Sprites><item name="x" sprite="s"/></Sprites></component>
        </asset>
        <asset class="Sprite" as="s"/>
      </bundle>)",
                            {&RectTransform::Type, &UI::Image::Type, &Sprite::Type, &SpriteList::Type,
                             &SpriteListAnimator::Type, &ImageSpriteSelector::Type});
    SceneNode* node = bundle.clone();
    node->transform()->SetParent(canvas->transform(), false);
    frame();
    const UI::Image& image = *node->GetComponent<UI::Image>();
    EXPECT_EQ(hits() + log, "a");
    // The fill values are out of range in the bundle and are corrected on loading: an origin of 3
    // becomes 0, and an amount of 7 becomes 1.
    EXPECT_EQ(std::tuple(image.color(), image.fillOrigin(), image.fillAmount()),
              std::tuple(Color::red(), 0, 1));
    // The clone refers to the bundle's own sprite, not to a copy.
    EXPECT_EQ(image.sprite(), bundle.find<Sprite>("s"));
    EXPECT_EQ(node->GetComponent<ImageSpriteSelector>()->GetSpriteByName("x"), image.sprite());
}

} // namespace
