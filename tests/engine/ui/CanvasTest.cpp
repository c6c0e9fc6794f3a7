/*
 * Exercises canvases by changing a small tree of nodes, letting it update and reading the outcome:
 * screen areas, render orders, element depths, rebuild order, group effects and hits. Some changes
 * show at once, while others need an engine step or a forced update first. An element component
 * writes its rebuild stages into a shared string, which the fixture clears before it steps a
 * frame, and stores the group effect when told of a change.
 */
#include "engine/ui/Canvas.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasRenderer.h"
#include "engine/ui/CanvasUpdateRegistry.h"
#include "engine/ui/RectTransformUtility.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

std::string heard;

class Element final : public Behaviour, public ICanvasElement, public UIListener {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void Rebuild(CanvasUpdate stage) override {
        heard += fmt::format("{}{} ", *name(), int(stage));
        if (work) work();
    }
    void LayoutComplete() override { heard += *name() + "! "; }
    // The effect is read only on this notice, so the group test also fails if the notice does not
    // come.
    void onCanvasGroupChanged() override { effect = CanvasGroup::effectOn(*sceneNode()); }

    std::function<void()> work;
    CanvasGroup::Effect effect;
};
constinit TypeInfo Element::Type{describe<Element, Behaviour>("Element")};

struct Canvases : testing::Test {
    template <class T> static T* add(const char* name, Component* parent = nullptr) {
        return SceneNode::Create(name, parent ? parent->transform() : nullptr)->AddComponent<T>();
    }
    static std::string area(const Component* component) {
        const RectTransform::Corners corners = component->rectTransform()->GetWorldCorners();
        return fmt::format("{} {} {} {}", corners[0].x, corners[0].y, corners[2].x, corners[2].y);
    }
    std::string heardInFrame() {
        heard.clear();
        engine.Step(0.1f);
        return heard;
    }

    Engine engine;
    CanvasUpdateRegistry& registry = CanvasUpdateRegistry::instance();
};

TEST_F(Canvases, ARootCoversTheScreenAtOnceAndFollowsIt) {
    Transform* holder = SceneNode::Create()->transform();
    holder->setLocalPosition({5, 6, 0});
    holder->setLocalScale({4, 4, 4});
    Canvas* root = add<Canvas>("root", holder);
    EXPECT_EQ(area(root), "0 0 1280 720");
    root->setScaleFactor(2);
    EXPECT_EQ(root->rectTransform()->size(), (Vector2{640, 360}));
    // 100 by 100 units at scale factor 2 cover 200 by 200 pixels around the centre (640, 360).
    EXPECT_EQ(area(add<CanvasRenderer>("child", root)), "540 260 740 460");

    engine.screen.width = 800;
    engine.Step(0.1f);
    EXPECT_EQ(area(root), "0 0 800 720");
    // lastMove also grows when a child moves. A canvas that wrote its placement anew in every
    // frame would not come to rest here.
    const std::uint64_t atRest = root->rectTransform()->lastMove();
    engine.Step(0.1f);
    EXPECT_EQ(root->rectTransform()->lastMove(), atRest);
    root->transform()->GetChild(0)->setLocalScale({2, 2, 2});
    EXPECT_GT(root->rectTransform()->lastMove(), atRest);
}

TEST_F(Canvases, ARootBeforeATurnedCameraRestsAndGetsItsOwnTurnBack) {
    Transform* rig = SceneNode::Create("rig")->transform();
    Transform* holder = SceneNode::Create("holder")->transform();
    Canvas* root = add<Canvas>("root", holder);
    root->setWorldCamera(add<Camera>("eye", rig));
    // Many uneven angles give rotations that floats hold only roughly. Placing the root again must
    // still count as no move, whatever the last bits do.
    for (int degrees = 1; degrees < 50; ++degrees) {
        rig->setEulerAngles({float(degrees), 20, 30});
        rig->GetChild(0)->setLocalEulerAngles({1, float(degrees), 2});
        holder->setEulerAngles({0, 3, float(degrees)});
        root->setRenderMode(RenderMode::ScreenSpaceCamera);
        engine.Step(0.1f);
        const std::uint64_t atRest = root->rectTransform()->lastMove();
        engine.Step(0.1f);
        EXPECT_EQ(root->rectTransform()->lastMove(), atRest) << degrees;
        root->setRenderMode(RenderMode::WorldSpace);
        EXPECT_EQ(root->transform()->localRotation(), Quaternion::identity()) << degrees;
    }
}

TEST_F(Canvases, AWindowThatStoodAloneGetsItsShapeBackAndItsSettingsFromTheRoot) {
    Canvas* root = add<Canvas>("root");
    root->setScaleFactor(2);
    root->setSortingOrder(7);
    const Ref<SceneNode> window = SceneNode::CreateTemplate("window");
    window->AddComponent<Canvas>()->rectTransform()->setPlacement({{0, 0}, {1, 1}, {0, 1}, {}, {-20, -20}});

    Canvas* nested = as<Canvas>(EngineObject::Instantiate(window->GetComponent<Canvas>()));
    nested->transform()->SetParent(root->transform(), false);
    engine.Step(0.1f);
    // The window hangs by its upper left corner and is 20 units smaller than the root's 640 by
    // 360: 620 by 340 units, or 1240 by 680 pixels, down from y = 720.
    EXPECT_EQ(area(nested), "0 40 1240 720");
    // The value is kept but stays hidden behind the root's 7 until sorting is overridden.
    nested->setSortingOrder(3);
    EXPECT_EQ(std::pair(nested->scaleFactor(), nested->sortingOrder()), std::pair(2.0f, 7));
    nested->setOverrideSorting(true);
    EXPECT_EQ(nested->sortingOrder(), 3);

    Canvas* other = add<Canvas>("other");
    const auto orders = [&] {
        engine.Step(0.1f);
        return std::vector{root->renderOrder(), nested->renderOrder(), other->renderOrder()};
    };
    // Lower sorting orders come first: other 0, nested 3, root 7. In the tie at 7 below, root
    // stays ahead of other.
    EXPECT_EQ(orders(), (std::vector{2, 1, 0}));
    other->setSortingOrder(7);
    EXPECT_EQ(orders(), (std::vector{1, 0, 2}));

    EngineObject::DestroyImmediate(root);
    // With no canvas above it any more, nested is a root itself and takes the whole screen.
    EXPECT_EQ(area(nested), "0 0 1280 720");
}

TEST_F(Canvases, DepthsRunThroughNestedCanvasesAndFollowTheTree) {
    Canvas *root = add<Canvas>("root"), *window = add<Canvas>("window", root);
    CanvasRenderer *a = add<CanvasRenderer>("a", window), *b = add<CanvasRenderer>("b", a);
    CanvasRenderer* c = add<CanvasRenderer>("c", root);
    EXPECT_EQ(c->absoluteDepth(), -1);

    // The steps build on each other, and the depths are those of a, b and c, counted through the
    // tree with parents first. A disabled window takes its elements out with it, whereas a
    // destroyed one leaves them to the root, which is why 1 and 2 come back.
    const std::pair<std::function<void()>, std::vector<int>> steps[]{
        {[] {}, {0, 1, 2}},
        {[&] { window->transform()->SetAsLastSibling(); }, {1, 2, 0}},
        {[&] { window->setEnabled(false); }, {-1, -1, 0}},
        {[&] { EngineObject::DestroyImmediate(window); }, {1, 2, 0}},
        {[&] { b->transform()->SetParent(c->transform(), false); }, {2, 1, 0}},
        {[&] { a->sceneNode()->SetActive(false); }, {-1, 1, 0}},
        {[&] { root->setEnabled(false); }, {-1, -1, -1}},
        {[&] { root->setEnabled(true), b->transform()->SetParent(nullptr, false); }, {-1, -1, 0}},
        {[&] { EngineObject::DestroyImmediate(root); }, {-1, -1, -1}},
    };
    for (int step = 0; const auto& [change, depths] : steps) {
        change();
        Canvas::ForceUpdateCanvases();
        EXPECT_EQ((std::vector{a->absoluteDepth(), b->absoluteDepth(), c->absoluteDepth()}), depths)
            << step++;
    }
}

TEST_F(Canvases, ThePassRebuildsWhatAskedInOrderAndGoesOnAfterAFailure) {
    Element *outer = add<Element>("o"), *inner = add<Element>("i", outer), *gone = add<Element>("g");
    Element* cancelled = add<Element>("c");
    for (Element* element : {inner, outer, inner, gone, cancelled}) registry.queueLayout(*element);
    EngineObject::DestroyImmediate(gone);
    registry.cancel(*cancelled);
    registry.clipping.add([] { heard += "clip "; });
    // This throws in each stage, so whatever is heard afterwards shows the pass going on. Layout
    // queued during layout waits for the next frame, graphics is still done in this one, and the
    // forced update inside starts no second pass.
    outer->work = [&] {
        EXPECT_TRUE(registry.isRebuildingLayout());
        registry.queueLayout(*inner);
        registry.queueGraphics(*inner);
        Canvas::ForceUpdateCanvases();
        throw std::runtime_error("broken");
    };
    // Stages 0 to 2 are layout, 3 and 4 graphics. The parent runs first although inner was queued
    // before it, and inner, queued twice, runs once per stage. The destroyed and the cancelled
    // element stay silent.
    EXPECT_EQ(heardInFrame(), "o0 i0 o1 i1 o2 i2 o! i! clip i3 i4 ");
    EXPECT_EQ(heardInFrame(), "i0 i1 i2 i! clip ");
    EXPECT_EQ(heardInFrame(), "clip ");
}

TEST_F(Canvases, GroupsAddUpDownTheTreeAndTellThoseBelow) {
    CanvasGroup *outer = add<CanvasGroup>("outer"), *inner = add<CanvasGroup>("inner", outer);
    const Element* element = add<Element>("element", inner);
    const auto effect = [&] { return std::pair(element->effect.alpha, element->effect.interactable); };
    inner->setAlpha(0.5f);
    outer->setAlpha(0.5f);
    outer->setInteractable(false);
    // Alphas multiply, 0.5 * 0.5, and one group that forbids interaction is enough.
    EXPECT_EQ(effect(), std::pair(0.25f, false));
    inner->setIgnoreParentGroups(true);
    EXPECT_EQ(effect(), std::pair(0.5f, true));
    EngineObject::DestroyImmediate(inner);
    EXPECT_EQ(effect(), std::pair(0.5f, false));
}

TEST_F(Canvases, APointHitsARectangleHoweverItIsTurnedOrScaled) {
    RectTransform& bar = *add<RectTransform>("bar", add<Canvas>("root"));
    bar.setSizeDelta({200, 20});
    // Unturned, the bar covers x 540 to 740 and y 350 to 370. Turned by 90 degrees it covers 630
    // to 650 and 260 to 460. A turn of 60 about y halves its width, so it ends at 690, and the
    // scale of -2 widens it to 440 to 840. Zero scale leaves nothing to hit.
    const struct {
        Vector3 angles, scale;
        Vector2 point;
        bool hits;
    } cases[]{
        {{}, {1, 1, 1}, {735, 365}, true},         {{}, {1, 1, 1}, {645, 455}, false},
        {{0, 0, 90}, {1, 1, 1}, {645, 455}, true}, {{0, 60, 0}, {1, 1, 1}, {695, 360}, false},
        {{}, {-2, 1, 0}, {835, 365}, true},        {{}, {0, 0, 0}, {640, 360}, false},
        {{}, {1, 1, 1}, {NAN, 360}, false},
    };
    for (const auto& c : cases) {
        bar.setLocalEulerAngles(c.angles);
        bar.setLocalScale(c.scale);
        EXPECT_EQ(RectTransformUtility::RectangleContainsScreenPoint(bar, c.point, nullptr), c.hits)
            << &c - cases;
    }
}

} // namespace
