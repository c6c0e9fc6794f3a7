/*
 * Checks where rectangles lie in the world, how their setters and changes of parent move them, and
 * which callbacks listeners hear. Each Widget writes its node's name and the callback into one
 * shared string, which heardDuring clears before a change and returns after it, so the order of
 * calls is tested along with their number. Corners are likewise compared as text. The last test
 * follows plain transforms too, through the list of watched ones that moved.
 */
#include "engine/RectTransform.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/UIListener.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

std::string calls;

class Widget final : public Behaviour, public UIListener {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    // Makes a node that gets this component have a RectTransform, which widget() below relies on.
    bool needsRectangle() const override { return true; }

    void onSizeChanged() override { note("size"); }
    void onBeforeParentChanged() override { note("before"); }
    void onParentChanged() override { note("parent"); }
    void onChildrenChanged() override { note("children"); }
    void onOrderChanged() override { note("order"); }

    std::function<void()> reaction;

private:
    void note(const char* what) {
        calls += fmt::format("{}.{} ", *name(), what);
        // Runs after the note is taken, so a reaction that destroys the node still leaves its call
        // in the record.
        if (reaction) reaction();
    }
};
constinit TypeInfo Widget::Type{describe<Widget, Behaviour>("Widget")};

struct Rectangles : testing::Test {
    static RectTransform* widget(const char* name, Transform* parent = nullptr) {
        return SceneNode::Create(name, parent)->AddComponent<Widget>()->rectTransform();
    }
    // Gives left, bottom, right and top in world units, from two opposite corners.
    static std::string area(const RectTransform* rectangle) {
        const RectTransform::Corners corners = rectangle->GetWorldCorners();
        return fmt::format("{} {} {} {}", corners[0].x, corners[0].y, corners[2].x, corners[2].y);
    }
    static std::string heardDuring(const std::function<void()>& change) {
        calls.clear();
        change();
        return calls;
    }

    Engine engine;
    // Anchored to the parent's corners with nothing added, so it has exactly the parent's area.
    static constexpr RectTransform::Placement filling{.anchorMin{0, 0}, .anchorMax{1, 1}, .sizeDelta{0, 0}};
    // With the pivot in the lower left corner and no parent, world coordinates run from 0 0 to 800
    // 600.
    static constexpr RectTransform::Placement screen{.pivot{0, 0}, .sizeDelta{800, 600}};
};

TEST_F(Rectangles, LieWhereAnchorsPivotAndParentPutThem) {
    // In the last case the anchors span 200 to 600, so the width is 400 - 20 = 380. The pivot is
    // at the right edge, 600 - 5 = 595, which puts the left one at 215. Below a point the anchors
    // span nothing and the width is -20: left lies right of right, and nothing clamps it.
    const struct {
        RectTransform::Placement placement;
        const char *inScreen, *inPoint;
    } cases[]{
        {{}, "350 250 450 350", "-50 -50 50 50"},
        {filling, "0 0 800 600", "0 0 0 0"},
        {{{0, 1}, {0, 1}, {0, 1}, {10, -20}, {30, 40}}, "10 540 40 580", "10 -60 40 -20"},
        {{{0.25f, 0}, {0.75f, 0}, {1, 0}, {-5, 5}, {-20, 50}}, "215 5 595 55", "15 5 -5 55"},
    };
    RectTransform* parent = widget("parent");
    parent->setPlacement(screen);
    for (const auto& c : cases) {
        RectTransform* child = widget("child", parent);
        child->setPlacement(c.placement);
        EXPECT_EQ(area(child), c.inScreen);
        // A parent without a rectangle counts as one of no size at its origin. Passing false keeps
        // the placement rather than the place in the world.
        child->SetParent(SceneNode::Create()->transform(), false);
        EXPECT_EQ(area(child), c.inPoint);
    }
}

TEST_F(Rectangles, AreSetByOffsetsEdgesSizesAndPositions) {
    RectTransform* parent = widget("parent");
    parent->setPlacement(screen);
    RectTransform* child = widget("child", parent);
    child->setPlacement(filling);
    child->setOffsetMin({10, 20});
    child->setOffsetMax({-30, -40});
    EXPECT_EQ(area(child), "10 20 770 560");
    // The pivot stays where the offsets put it, at (10 + 770) / 2 = 390, so a width of 100 reaches
    // from 340 to 440. The inset then puts the top at 600 - 15 = 585.
    child->SetSizeWithCurrentAnchors(Axis::Horizontal, 100);
    child->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Top, 15, 50);
    EXPECT_EQ(area(child), "340 535 440 585");

    child->setPosition({400, 500, 0});
    // Horizontally the anchors still stretch, so the width grows by 200 to 300. Vertically the
    // inset tied the child to the top edge, so it keeps its height and its pivot rises by 100 to
    // 600.
    parent->setSizeDelta({1000, 700});
    EXPECT_EQ(area(child), "350 575 650 625");

    RectTransform* copy = widget("copy", parent);
    // A pivot unlike the child's shows that copying takes the pivot along; otherwise the areas
    // would differ.
    copy->setPivot({0, 1});
    copy->copyPlacement(*child);
    EXPECT_EQ(area(copy), area(child));

    RectTransform* other = widget("other");
    copy->setPlacement({});
    // Passing true keeps the world area. The new parent is centred on the origin, so the anchored
    // position becomes the world centre, 500 350.
    copy->SetParent(other, true);
    EXPECT_EQ(area(copy), "450 300 550 400");
    EXPECT_EQ(copy->anchoredPosition(), (Vector2{500, 350}));
}

TEST_F(Rectangles, ReplaceThePlainTransformInItsPlace) {
    RectTransform* parent = widget("parent");
    parent->setPlacement(screen);
    SceneNode* node = SceneNode::Create("node", parent);
    SceneNode::Create("next", parent);
    // The reference keeps the replaced transform's object, so that it can still be asked whether
    // it was destroyed.
    const Ref<Transform> old = node->transform();
    old->setLocalPosition({1, 2, 3});
    RectTransform* child = widget("child", old.get());
    child->setPlacement(filling);

    RectTransform* rectangle = node->AddComponent<RectTransform>();
    EXPECT_TRUE(old->destroyed());
    EXPECT_EQ(parent->GetChild(0), rectangle);
    EXPECT_EQ(child->parent(), rectangle);
    EXPECT_EQ(rectangle->position(), (Vector3{1, 2, 3}));
    // The new rectangle is 100 by 100 around 1 2, and the child that fills it follows without
    // being placed again.
    EXPECT_EQ(area(child), "-49 -48 51 52");
    EXPECT_EQ(node->AddComponent<RectTransform>(), rectangle);
    // A node whose position was never set goes to the middle of its parent instead of keeping
    // local 0 0.
    EXPECT_EQ(area(widget("untouched", parent)), "350 250 450 350");
}

TEST_F(Rectangles, OfAClonedTemplateFillTheirNewParent) {
    const Ref<SceneNode> window = SceneNode::CreateTemplate("window");
    window->AddComponent<Widget>()->rectTransform()->setPlacement(filling);
    widget("back", window->transform())->setPlacement(filling);
    RectTransform* parent = widget("parent");
    parent->setPlacement(screen);

    // The clones hear nothing of their own making; only the parent learns that it has a new child.
    EXPECT_EQ(heardDuring([&] { EngineObject::Instantiate(window.get(), parent, false); }),
              "parent.children ");
    EXPECT_EQ(area(parent->Find("window/back")->asRect()), "0 0 800 600");
    EXPECT_EQ(heardDuring([&] { parent->setSizeDelta({5, 5}); }), "parent.size window.size back.size ");
}

TEST_F(Rectangles, TellListenersOfChangesAndOfNothingElse) {
    RectTransform *a = widget("a"), *b = widget("b"), *c = widget("c", a);
    Transform* plain = SceneNode::Create("plain", c)->transform();
    RectTransform* d = widget("d", plain);
    c->setPlacement(filling);
    // NaN differs from itself, so a plain comparison would take setting the same size again,
    // below, for a change.
    b->setSizeDelta({7, std::nanf("")});

    EXPECT_EQ(heardDuring([&] { a->setSizeDelta({100, 100}), a->setAnchoredPosition({3, 4}); }), "");
    EXPECT_EQ(heardDuring([&] { b->setSizeDelta(b->sizeDelta()); }), "");
    // The news passes through the plain node to d, parents first. Only c changes size: it fills
    // its parent, and b is not as large as a.
    EXPECT_EQ(heardDuring([&] { c->SetParent(b, false); }),
              "c.before d.before c.parent d.parent c.size a.children b.children ");
    // Order is told to the listeners above the moved node, not to the node itself.
    EXPECT_EQ(heardDuring([&] { d->SetAsFirstSibling(); }), "c.order b.order ");
    EXPECT_EQ(heardDuring([&] { c->sceneNode()->SetActive(false), c->setSizeDelta({1, 1}); }), "b.children ");
    EXPECT_EQ(heardDuring([&] { EngineObject::DestroyImmediate(c->sceneNode()); }), "b.children ");

    SceneNode* doomed = widget("doomed", a)->sceneNode();
    // The first callback of the move, before the parent changes, already destroys the node.
    // SetParent has to cope with that and leave it below neither parent.
    doomed->GetComponent<Widget>()->reaction = [&] { EngineObject::DestroyImmediate(doomed); };
    doomed->transform()->SetParent(b, false);
    EXPECT_EQ(a->childCount() + b->childCount(), 0);
    EXPECT_EQ(a->sceneNode()->GetComponentsInChildren<UIListener>().size(), 1u);
}

TEST_F(Rectangles, WatchedTransformsAreListedOnceWhenTheyOrThoseAboveMove) {
    using Moved = std::vector<Transform*>;
    Transform *top = SceneNode::Create()->transform(), *other = SceneNode::Create()->transform();
    Transform *watched = SceneNode::Create({}, top)->transform(),
              *beside = SceneNode::Create({}, top)->transform();
    watched->addMoveWatcher();
    beside->setLocalScale({2, 2, 2});
    EXPECT_EQ(Transform::takeMoved(), Moved{});

    watched->setLocalPosition({1, 0, 0});
    top->Rotate({0, 90, 0}, Space::Self);
    // Moved twice, once by itself and once by its parent, yet listed once. Taking the list also
    // empties it.
    EXPECT_EQ(Transform::takeMoved(), Moved{watched});
    watched->SetParent(other, false);
    EXPECT_EQ(Transform::takeMoved(), Moved{watched});
    top->setPosition({1, 1, 1});
    EXPECT_EQ(Transform::takeMoved(), Moved{});

    watched = watched->sceneNode()->AddComponent<RectTransform>();
    // Drops whatever the replacement itself has listed, so that the next check sees only the
    // parent's move. The watcher has passed to the new transform and is removed there.
    Transform::takeMoved();
    other->setPosition({1, 1, 1});
    EXPECT_EQ(Transform::takeMoved(), Moved{watched});
    watched->removeMoveWatcher();
    other->setPosition({2, 2, 2});
    EXPECT_EQ(Transform::takeMoved(), Moved{});
}

} // namespace
