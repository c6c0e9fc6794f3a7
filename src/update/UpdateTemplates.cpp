/*
 * Builds the update's windows in code and registers a function for each under its asset path.
 * addWindow makes the root with its canvas and leaves the content to one of the build functions,
 * which are put together from part, paint, label and button. The names of the nodes are a
 * contract: the panels' Awake methods and UpdateChooseBox look widgets up by these paths, so a
 * node renamed here must be renamed there too.
 */
#include "update/UpdateTemplates.h"

#include "animation/UIAnimator.h"
#include "engine/Engine.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/text/Font.h"
#include "engine/ui/Canvas.h"
#include "host/scene/LayerDef.h"
#include "ui/controls/Button.h"
#include "ui/controls/ScrollRect.h"
#include "ui/controls/Slider.h"
#include "ui/controls/Toggle.h"
#include "ui/graphics/Image.h"
#include "ui/graphics/RectMask.h"
#include "ui/layout/ContentSizeFitter.h"
#include "ui/text/Text.h"

using namespace OmbraEngine;

namespace UpdateTemplates {
namespace {

constexpr Color night{0, 0, 0, 1}, shade{0, 0, 0, 0.6f}, slate{0.16f, 0.18f, 0.22f, 1},
    steel{0.3f, 0.42f, 0.6f, 1};

// ---- Parts

// Where a part lies, in fractions of its parent from the lower left.
struct Area {
    float left = 0, bottom = 0, right = 1, top = 1;
};
// The halves leave a tenth of the row free at each side and between them, from 0.45 to 0.55.
constexpr Area leftHalf{0.1f, 0, 0.45f, 1}, rightHalf{0.55f, 0, 0.9f, 1}, buttonRow{0, 0.05f, 1, 0.2f};

SceneNode& place(SceneNode& node, Area area) {
    node.setLayer(OmbraAssist::LayerDef::UI);
    // With a sizeDelta of 0 the anchors alone set the size, so a part scales with its parent:
    // leftHalf in a row 1000 wide runs from 100 to 450.
    node.AddComponent<RectTransform>()->setPlacement(
        {.anchorMin{area.left, area.bottom}, .anchorMax{area.right, area.top}, .sizeDelta{0, 0}});
    return node;
}

// The result is a reference that outlives the local Ref, so the node relies on its parent to hold
// it. It must therefore be attached before this returns.
SceneNode& part(SceneNode& parent, const char* name, Area area = {}) {
    const Ref<SceneNode> node = SceneNode::CreateTemplate(name);
    node->transform()->SetParent(parent.transform(), false);
    return place(*node, area);
}

UI::Image* paint(SceneNode& node, Color color, bool takesTouches = true) {
    auto* image = node.AddComponent<UI::Image>();
    image->setColor(color);
    // The shade behind a dialog keeps the default and catches touches meant for what lies below
    // it, while the background and the progress bar let them through.
    image->raycastTarget = takesTouches;
    return image;
}

UI::Text* label(SceneNode& node, const char* text = "", TextAnchor alignment = TextAnchor::MiddleCenter) {
    auto* made = node.AddComponent<UI::Text>();
    made->setFont(Engine::current().resources.Load<Font>("Arial"));
    made->setFontSize(24);
    made->setAlignment(alignment);
    // Messages are shown as they stand, even if they contain something that looks like formatting.
    made->setSupportRichText(false);
    made->setText(text);
    // A label lets touches through, so a click on a button's caption reaches the face beneath it.
    made->raycastTarget = false;
    return made;
}

void button(SceneNode& row, const char* name, const char* text, Area area) {
    SceneNode& node = part(row, name, area);
    UI::Image* face = paint(node, steel);
    node.AddComponent<UI::Button>()->setTargetGraphic(face);
    label(part(node, "Text"), text);
}

// ---- Windows

// A game that never destroys these two still gets its touches.
void buildBackground(SceneNode& root) {
    paint(root, night, false);
    label(part(part(root, "InitTip", {0.1f, 0.25f, 0.9f, 0.45f}), "Txt_InitTip"));
}

void buildErrorTip(SceneNode& root) {
    label(part(root, "TipText", {0.02f, 0.5f, 0.98f, 0.98f}), "", TextAnchor::UpperLeft)
        ->setColor(Color::red());
}

void buildPanel(SceneNode& root) {
    SceneNode& progress = part(part(root, "Widget"), "Progress", {0.1f, 0.05f, 0.9f, 0.17f});
    SceneNode& bar = part(progress, "ProgressBar", {0, 0, 1, 0.3f});
    paint(bar, slate, false);
    RectTransform* fill = paint(part(bar, "Fill"), steel, false)->rectTransform();
    auto* slider = bar.AddComponent<UI::Slider>();
    // The slider sizes this rectangle by its value. It is not interactable, so the player can't
    // drag the progress.
    slider->setFillRect(fill);
    slider->setInteractable(false);
    label(part(progress, "Txt_State", {0, 0.4f, 0.6f, 1}), "", TextAnchor::MiddleLeft);
    label(part(progress, "Txt_Progress", {0.6f, 0.4f, 1, 1}), "", TextAnchor::MiddleRight);
}

void buildMessageBox(SceneNode& root) {
    paint(root, shade);
    SceneNode& widget = part(root, "Widget", {0.25f, 0.25f, 0.75f, 0.75f});
    paint(widget, slate);
    label(part(part(widget, "Content", {0.05f, 0.25f, 0.95f, 0.95f}), "Txt_Content"));
    SceneNode& buttons = part(widget, "BtnGroup", buttonRow);
    // OK shares its place with Yes, and Cancel with No. They don't collide, because Show displays
    // either the first pair or the second, or just OK, or none.
    button(buttons, "Btn_OK", "OK", rightHalf);
    button(buttons, "Btn_Cancel", "Cancel", leftHalf);
    button(buttons, "Btn_Yes", "Yes", rightHalf);
    button(buttons, "Btn_No", "No", leftHalf);

    const Ref<AnimatorController> controller = make<AnimatorController>();
    controller->parameters = {{"Close", AnimatorParameter::Trigger}};
    // The Close trigger leads from Shown to Closed. Closed has no transition of its own, so a box
    // doesn't come back once it is closing.
    const AnimatorTransition closes{.destination = "Closed", .conditions = {{"Close"}}};
    controller->layers = {
        {.name = "Base", .states = {{.name = "Shown", .transitions = {closes}}, {.name = "Closed"}}}};
    root.AddComponent<Animator>()->controller = controller;
    root.AddComponent<OmbraAssist::UIAnimator>();
}

void buildNotes(SceneNode& view) {
    label(part(part(view, "Title", {0, 0.85f, 1, 1}), "Txt_Title"));
    SceneNode& viewport = part(view, "Viewport", {0, 0, 1, 0.85f});
    paint(viewport, shade);
    viewport.AddComponent<UI::RectMask>();
    // This area has no height: both vertical anchors lie on the upper edge of the parent. The text
    // takes its width from the parent and its height from the size fitter.
    UI::Text* notes =
        label(part(part(viewport, "Content"), "Txt_Detail", {0, 1, 1, 1}), "", TextAnchor::UpperLeft);
    // With the pivot on the upper edge, longer notes grow downwards and the first line stays at
    // the top.
    notes->rectTransform()->setPivot({0.5f, 1});
    notes->sceneNode()->AddComponent<UI::ContentSizeFitter>()->setVerticalMode(
        UI::ContentSizeFitter::Mode::PreferredSize);
    auto* scroll = view.AddComponent<UI::ScrollRect>();
    scroll->setViewport(viewport.GetComponent<RectTransform>());
    // The text itself is what scrolls. The part named Content around it fills the viewport and is
    // there for the path to Txt_Detail.
    scroll->content = notes->rectTransform();
    scroll->horizontal = false;
}

void buildChoice(SceneNode& root) {
    paint(root, shade);
    SceneNode& detail = part(root, "Detail", {0.2f, 0.12f, 0.8f, 0.88f});
    paint(detail, slate);

    SceneNode& whether = part(detail, "Group_UpdateChoose");
    buildNotes(part(whether, "Scroll View_Content", {0.05f, 0.35f, 0.95f, 0.97f}));
    SceneNode& reminder = part(whether, "NoRemind", {0.05f, 0.23f, 0.95f, 0.32f});
    // The outer NoRemind is the row and the inner one the box with the toggle, hence the path
    // "NoRemind/NoRemind" in ChooseWhetherUpdate.
    SceneNode& box = part(reminder, "NoRemind", {0, 0, 0.07f, 1});
    paint(box, steel);
    box.AddComponent<UI::Toggle>()->graphic =
        paint(part(box, "Checkmark", {0.2f, 0.2f, 0.8f, 0.8f}), Color::white());
    label(part(reminder, "Text", {0.1f, 0, 1, 1}), "don't remind me of this version", TextAnchor::MiddleLeft);
    // waitForClick looks for the buttons under "Function/Content" in whichever group is shown, so
    // both groups need this same nesting.
    SceneNode& answers = part(part(whether, "Function", buttonRow), "Content");
    button(answers, "Btn_Confirm", "Update", rightHalf);
    button(answers, "Btn_Cancel", "Cancel", leftHalf);

    SceneNode& style = part(detail, "Group_UpdateTypeChoose");
    label(part(style, "Txt_Title", {0.05f, 0.3f, 0.95f, 0.95f}), styleTitle);
    SceneNode& styles = part(part(style, "Function", buttonRow), "Content");
    // The order of meaning matters here: ChooseWRMUpdateStyle takes a click on Btn_Type01 as the
    // store and one on Btn_Type02 as the game.
    button(styles, "Btn_Type01", "In the store", leftHalf);
    button(styles, "Btn_Type02", "In the game", rightHalf);
}

void addWindow(std::string_view path, int sortingOrder, void (*build)(SceneNode& root)) {
    // The function keeps path as a view, without a copy of its letters, so the text must live as
    // long as the registration. The constants passed by add do.
    Engine::current().resources.add(path, [=]() -> Ref<EngineObject> {
        // The root is named after the last piece of the path: "ui/prefab/UI_Update" gives
        // "UI_Update". Without a slash rfind returns npos, adding 1 wraps it to 0, and the whole
        // path is the name.
        const Ref<SceneNode> root = SceneNode::CreateTemplate(std::string(path.substr(path.rfind('/') + 1)));
        auto* canvas = place(*root, {}).AddComponent<Canvas>();
        canvas->setOverrideSorting(true);
        canvas->setSortingOrder(sortingOrder);
        build(*root);
        return root;
    });
}

} // namespace

void add() {
    // A higher order lies in front, so a message box covers a choice, and both cover the error
    // tip, the panel and the background.
    addWindow(background, 0, buildBackground);
    addWindow(panel, 1, buildPanel);
    addWindow(errorTip, 2, buildErrorTip);
    addWindow(choice, 3, buildChoice);
    addWindow(messageBox, 4, buildMessageBox);
}

} // namespace UpdateTemplates
