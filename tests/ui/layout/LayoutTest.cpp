/*
 * Opens small windows from markup, lets a frame or an immediate rebuild lay them out, and compares
 * the rectangles with literal strings. An area reads as x, y, width and height, measured from the
 * parent's top left corner. Changes made through setters are followed by frame() where the rebuild
 * may wait, and by no frame where the result has to be there at once. A probe component counts
 * rebuilds and can run a callback on a change of size, which shows whether a layout settles and
 * whether it survives being changed while it is computed.
 */
#include "tests/ui/layout/Screens.h"
#include "ui/layout/LayoutRebuilder.h"

namespace {

// Counts the rebuilds that reach it, and does something when its size changes.
class Witness final : public EventSystems::UIBehaviour, public ILayoutController {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    // Counting in the horizontal pass alone makes one rebuild add one, although it has a vertical
    // pass too.
    void SetLayoutHorizontal() override { ++rebuilds; }
    void SetLayoutVertical() override {}
    void onSizeChanged() override {
        // Calling an empty std::function throws, and some witnesses are added only to count.
        if (reaction) reaction();
    }
    int rebuilds = 0;
    std::function<void()> reaction;
};
constinit TypeInfo Witness::Type{describe<Witness, EventSystems::UIBehaviour>("Witness")};

struct Layouts : Screens {
    // The spaces at both ends let callers append further attributes directly.
    const std::string tight = " childForceExpandWidth='0' childForceExpandHeight='0' ";
    const std::string fitter = component("ContentSizeFitter", "horizontalMode='2' verticalMode='2'");
};

// Below the summed minimum the children keep their minimum and overflow. Between minimum and
// preferred they grow in proportion: at width 110 the sums are 60 and 160, so each child gets half
// of its own range, 20 + 40 = 60 and 40 + 10 = 50. Beyond preferred, flexible weights share the
// surplus: at 250 it is 200 over a weight of 4, giving 50 + 50 and 0 + 150.
TEST_F(Layouts, ARowGivesMinimumThenPreferredThenByWeight) {
    const std::string two = wish("minWidth='20' preferredWidth='100' preferredHeight='30'") +
                            wish("minWidth='40' preferredWidth='60' minHeight='120'");
    const std::string weighted =
        wish("preferredWidth='50' flexibleWidth='1'") + wish("flexibleWidth='3' flexibleHeight='1'");
    // Each property is settled by itself. The element with priority 2 wins the width with 30,
    // though 90 is larger, the height of 5 comes from the first element because the second sets
    // none, and the disabled one has no say despite its higher priority.
    const std::string ranked =
        child("ranked", component("LayoutElement", "minWidth='10' preferredWidth='90' preferredHeight='5'") +
                            component("LayoutElement", "preferredWidth='30' layoutPriority='2'") +
                            component("LayoutElement", "preferredWidth='70' layoutPriority='3' enabled='0'"));
    // With spacing 10 these margins make 190 of the 200 wide row, and centring adds half of the
    // remaining 10 to the left margin, hence x = 10. The child 120 high exceeds the inner height
    // of 60 by 60, so it starts at 10 - 30 = -20.
    const std::string margins = "<padding left='5' right='15' top='10' bottom='30'/>";
    const struct {
        int width;
        std::string group, children, expected, padding = "";
    } cases[]{
        {40, tight, two, "0 0 20x30, 20 0 40x120"},
        {110, tight, two, "0 0 60x30, 60 0 50x120"},
        {200, tight + "childAlignment='8'", two, "40 70 100x30, 140 -20 60x120"},
        {200, "", two, "0 0 120x100, 120 0 80x120"},
        {200, tight + "spacing='10' childAlignment='4'", two, "10 25 100x30, 120 -20 60x120", margins},
        {250, tight, weighted, "0 0 100x0, 100 0 150x100"},
        {300, "childControlWidth='0' childControlHeight='0' childAlignment='1'", two,
         "25 0 100x100, 175 0 100x100"},
        {200, tight, wish("ignoreLayout='1'") + ranked, "50 0 100x100, 0 0 30x5"},
    };
    for (const auto& c : cases) {
        open(rectangle(fmt::format("sizeDelta='{} 100'", c.width)) +
             component("HorizontalLayoutGroup", c.group, c.padding) + c.children);
        // The pointer difference is the index of the failing row.
        EXPECT_EQ(childAreas(), c.expected) << &c - cases;
    }
}

// Three cells of 40x20 in a 100x100 window. Without a constraint the preferred size assumes a
// nearly square grid, two columns and two rows: 2 * 40 + 10 = 90 by 2 * 20 + 5 = 45. It stays so
// even when the actual height lets all three stand in one column. A fixed count of 5 asks for 5 *
// 40 + 4 * 10 = 240 although there are three cells, and a count of -4 works as 1.
TEST_F(Layouts, AGridFillsItsLinesFromTheStartCorner) {
    const struct {
        const char *grid, *expected;
        Vector2 preferred;
    } cases[]{
        {"", "0 0 40x20, 50 0 40x20, 0 25 40x20", {90, 45}},
        {"startCorner='3' childAlignment='8'", "60 80 40x20, 10 80 40x20, 60 55 40x20", {90, 45}},
        {"startAxis='1'", "0 0 40x20, 0 25 40x20, 0 50 40x20", {90, 45}},
        {"constraint='1' constraintCount='5'", "0 0 40x20, 50 0 40x20, 100 0 40x20", {240, 20}},
        {"constraint='2' startAxis='1' startCorner='1'", "50 0 40x20, 50 25 40x20, 0 0 40x20", {90, 45}},
        {"constraint='1' constraintCount='-4' startCorner='7'",
         "0 0 40x20, 0 25 40x20, 0 50 40x20",
         {40, 70}},
    };
    for (const auto& c : cases) {
        open(component("GridLayoutGroup", std::string("cellSize='40 20' spacing='10 5' ") + c.grid) +
             wish("") + wish("") + wish(""));
        EXPECT_EQ(childAreas(), c.expected) << c.grid;
        auto* grid = at<GridLayoutGroup>("");
        EXPECT_EQ((Vector2{grid->preferredWidth(), grid->preferredHeight()}), c.preferred) << c.grid;
    }
    at<GridLayoutGroup>("")->setConstraint(GridLayoutGroup::Constraint::Flexible);
    // Nothing is compared here, the frames just have to end. With the spacing of 10, a width of
    // -10 makes the step from cell to cell zero, which a count of cells per line would divide by.
    for (const float odd : {0.0f, -10.0f, NAN, INFINITY}) {
        at<GridLayoutGroup>("")->setCellSize({odd, odd});
        frame();
    }
}

TEST_F(Layouts, NestedGroupsFollowEveryChangeInOnePassAndThenRest) {
    const std::string box = wish("preferredWidth='30' preferredHeight='20'");
    open(component("VerticalLayoutGroup", tight + "spacing='2'") + fitter +
         child("row", component("HorizontalLayoutGroup", tight) + box + box) + box);
    const Witness* witness = window->AddComponent<Witness>();
    EXPECT_EQ(at("")->size(), (Vector2{60, 42}));

    // The steps build on each other. After the third, the row's child 0 is the inactive box, so
    // GetChild(1) in the sixth is an active one and the row shrinks from 90 to 60. The last step
    // sets a size that the window's fitter has to overrule.
    const std::pair<std::function<void()>, const char*> steps[]{
        {[&] { at<LayoutElement>("row/wish")->setPreferredHeight(50); }, "0 0 60x50, 0 52 30x20"},
        {[&] { at("row")->SetAsLastSibling(); }, "0 0 30x20, 0 22 60x50"},
        {[&] { at("row/wish")->sceneNode()->SetActive(false); }, "0 0 30x20, 0 22 30x20"},
        {[&] { EngineObject::Instantiate(at("wish"), at("row"), false); }, "0 0 30x20, 0 22 60x20"},
        {[&] { at("wish")->SetParent(at("row"), false); }, "0 0 90x20"},
        {[&] { EngineObject::DestroyImmediate(at("row")->GetChild(1)->sceneNode()); }, "0 0 60x20"},
        {[&] {
             at("")->setSizeDelta({1, 1});
         },
         "0 0 60x20"},
    };
    for (const auto& [change, expected] : steps) {
        const int before = witness->rebuilds;
        change();
        frame();
        EXPECT_EQ(childAreas(), expected);
        // The second frame must add no rebuild, so a layout that keeps marking itself as changed
        // fails the count below.
        frame();
        EXPECT_EQ(witness->rebuilds, before + 1) << expected;
    }
}

// When the group controls sizes, it first gives each line a slot of 100x50, and the line's fitter
// then shrinks it to 30x20 around its centre: x = (100 - 30) / 2 = 35, y = (50 - 20) / 2 = 15. The
// two must not go on correcting each other in later frames.
TEST_F(Layouts, AFitterInAGroupComesToRestWhoeverSetsItsSize) {
    for (const auto& [controls, expected] :
         {std::pair{0, "0 0 30x20, 0 20 30x20"}, {1, "35 15 30x20, 35 65 30x20"}}) {
        const std::string line =
            child("line", component("LayoutElement", "preferredWidth='30' preferredHeight='20'") + fitter);
        open(component(
                 "VerticalLayoutGroup",
                 fmt::format("childControlWidth='{0}' childControlHeight='{0}' childForceExpandHeight='{0}'",
                             controls)) +
             line + line);
        EXPECT_EQ(childAreas(), expected);
        at("line")->setSizeDelta({70, 70});
        frame();
        EXPECT_EQ(childAreas(), expected);
        const Witness* witness = window->AddComponent<Witness>();
        frame();
        EXPECT_EQ(witness->rebuilds, 0);
    }
}

// A group that leaves sizes alone reads its children's actual sizes, so inner fitters have to be
// done before the outer group measures. One rebuild must carry the new 50 upwards: 50 + 20 = 70
// for the inner column, 70 + 20 = 90 for the window.
TEST_F(Layouts, FittersInGroupsThatLeaveThemTheirSizesNeedOneRebuild) {
    const std::string column =
        component("VerticalLayoutGroup", tight + "childControlWidth='0' childControlHeight='0'") + fitter;
    const std::string line =
        child("line", component("LayoutElement", "preferredWidth='30' preferredHeight='20'") + fitter);
    open(column + child("inner", column + line + line) + line);
    at<LayoutElement>("inner/line")->setPreferredHeight(50);
    LayoutRebuilder::RebuildImmediately(at(""));
    EXPECT_EQ(childAreas(), "0 0 30x70, 0 70 30x20");
    EXPECT_EQ(at("")->size(), (Vector2{30, 90}));
}

TEST_F(Layouts, WhoeverHearsOfASizeMayRebuildOrDestroyTheLayout) {
    open(component("HorizontalLayoutGroup") + wish("") + wish("") + wish(""));
    // The reaction starts a rebuild from within a change of size and then destroys the window,
    // including the witness whose callback is running.
    at("wish")->sceneNode()->AddComponent<Witness>()->reaction = [&] {
        LayoutRebuilder::RebuildImmediately(at(""));
        EngineObject::DestroyImmediate(window);
    };
    at("")->setSizeDelta({300, 300});
    frame();
    EXPECT_EQ(canvas->transform()->childCount(), 0);
}

TEST_F(Layouts, ALinearGroupTurnsWithTheScreenAndItsClonesHaveTheirOwnMargins) {
    open(component("LinearLayoutGroup", "m_SplitSetting='1' m_VerticalSpacing='20'",
                   "<m_HorizontalPadding left='10'/>") +
         wish("") + wish(""));
    EXPECT_EQ(childAreas(), "10 0 45x100, 55 0 45x100");
    auto* group = at<LinearLayoutGroup>("");
    // Padding is held by pointer, so a clone that shared it would change the original's margin as
    // well.
    as<LinearLayoutGroup>(EngineObject::Instantiate(group))->padding()->left = 50;
    EXPECT_EQ(group->padding()->left, 10);
    turnScreen();
    EXPECT_EQ(childAreas(), "0 0 100x40, 0 60 100x40");
    // The screen is upright now, so its short side runs horizontally. The portrait spacing of 20
    // still applies and the left margin of 10 does not: (100 - 20) / 2 = 40 for each child.
    group->setSplitSetting(false);
    group->setOrientation(LinearLayoutOrientation::ScreenShortSide);
    frame();
    EXPECT_EQ(childAreas(), "0 0 40x100, 60 0 40x100");
}

TEST_F(Layouts, AFrameFollowsTheContentItRefersTo) {
    open(child("frame",
               component("ReferLayoutElement",
                         "m_ReferRectContent='text' m_WidthBias='10' m_EnableMaxWidth='1' m_MaxWidth='250'") +
                   fitter) +
         child("text", component("RectContent", "as='text'") + fitter +
                           component("LayoutElement", "preferredWidth='300' preferredHeight='40'")));
    // The limit applies before the bias: 300 is cut to 250, then 10 is added.
    EXPECT_EQ(at("frame")->size(), (Vector2{260, 40}));
    at<LayoutElement>("text")->setPreferredWidth(100);
    frame(), frame();
    EXPECT_EQ(at("frame")->size(), (Vector2{110, 40}));

    auto* element = at<ReferLayoutElement>("frame");
    EngineObject::DestroyImmediate(at("text")->sceneNode());
    EXPECT_EQ(std::pair(element->minWidth(), element->preferredWidth()), std::pair(10.0f, 20.0f));
    element->setReferRectContent(element->sceneNode()->AddComponent<RectContent>());
    frame();
    EXPECT_EQ(at("frame")->size().x, 20); // it refers to itself, and that has an end
}

// The modes run from 0 to 5, and 5 leaves the size alone as 0 does. The window is resized after
// the mode is set and no frame follows, so the fitter has to answer the parent's change itself.
// With ratio 4 in 200x100, fitting inside gives 200x50 and covering gives 400x100.
TEST_F(Layouts, AnAspectRatioIsKeptAtOnce) {
    const char* expected[]{"50 0 100x100", "50 37.5 100x25", "-100 0 400x100",
                           "0 25 200x50",  "-100 0 400x100", "50 0 100x100"};
    for (int mode = 0; const char* each : expected) {
        open(rectangle("sizeDelta='40 40'") + child("picture", component("AspectRatioFitter", "ratio='4'")));
        at<AspectRatioFitter>("picture")->setMode(AspectRatioFitter::Mode(mode++));
        at("")->setSizeDelta({200, 100});
        EXPECT_EQ(childAreas(), each) << mode - 1;
    }
}

} // namespace
