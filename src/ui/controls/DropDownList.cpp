/*
 * Builds the open list of a drop-down from its template. The caller must first get null from
 * faultOfTemplate, because the other functions use the template's parts unchecked. Then
 * cloneTemplate records the owner, text and image in an Entry on the template's toggle and copies
 * the whole, addBlocker lays a transparent button just behind the list, and fill makes a toggle
 * for each option, places them and shows the list. Choosing an option, pressing the blocker and
 * cancelling on an entry all lead back to the owner's Hide.
 */
#include "ui/controls/DropDownList.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransformUtility.h"
#include "ui/controls/Button.h"
#include "ui/controls/Toggle.h"
#include "ui/graphics/GraphicRaycaster.h"

#include <fmt/format.h>

namespace OmbraEngine::UI::DropDownList {

namespace {

constexpr int frontOrder = 30000;

// Sits beside the template's toggle, so that each clone of it knows its own text and image.
struct Entry final : ScriptBehaviour, EventSystems::ICancelHandler {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void OnCancel(BaseEventData*) override {
        if (owner) owner->Hide();
    }

    Weak<DropDown> owner;
    Weak<Text> text;
    Weak<Image> image;
};
constinit TypeInfo Entry::Type{describe<Entry, ScriptBehaviour>("OmbraEngine.UI.DropDown+Entry")};

SceneNode& cloneBeside(SceneNode& original) {
    return *as<SceneNode>(EngineObject::Instantiate(&original, original.transform()->parent(), false));
}

Toggle* toggleOf(const SceneNode& list) { return list.GetComponentInChildren<Toggle>(true); }

// A template may bring its own canvas and raycaster: they are kept, and only the sorting is
// overwritten.
void sortAt(SceneNode& node, int order, int sortingLayer) {
    Canvas& canvas = *node.getOrAddComponent<Canvas>();
    canvas.setOverrideSorting(true);
    canvas.setSortingLayerID(sortingLayer);
    canvas.setSortingOrder(order);
    node.getOrAddComponent<GraphicRaycaster>();
}

Toggle& addEntry(DropDown& owner, SceneNode& model, int index) {
    const Ref<DropDown::OptionData> option = owner.options().at(static_cast<std::size_t>(index));
    SceneNode& node = cloneBeside(model);
    node.setName(fmt::format("Option {}", index));
    // It is there because cloneTemplate put one beside the toggle before the list was cloned.
    const Entry& entry = *node.GetComponent<Entry>();
    DropDown::showOption(option.get(), entry.text.get(), entry.image.get());

    Toggle& toggle = *node.GetComponent<Toggle>();
    // Set before the listener is added, so that marking the current option can't choose it.
    toggle.setIsOn(index == owner.value());
    toggle.onClick()->AddListener(&owner, [&owner, index] {
        // The list is closed before the value changes, so listeners of onValueChanged find it
        // closed and may open it again.
        owner.Hide();
        owner.setValue(index);
    });
    node.SetActive(true);
    return toggle;
}

// The keys stay within the list.
void link(const std::vector<Toggle*>& entries) {
    for (std::size_t i = 0; i < entries.size(); ++i) {
        Toggle *before = i > 0 ? entries[i - 1] : nullptr,
               *after = i + 1 < entries.size() ? entries[i + 1] : nullptr;
        // The neighbours serve two directions each. The first and last entries have null on their
        // outer side, so the keys don't wrap around.
        entries[i]->setNavigation({Navigation::Mode::Explicit, before, after, before, after});
    }
}

// The first stands where the model does, and the margins above and below it are kept.
void stack(const std::vector<Toggle*>& entries, const RectTransform& model, RectTransform& list) {
    RectTransform& content = *model.parentRect();
    // Both are read before the content is resized, as the model may stretch with it.
    const float height = model.size().y, oldHeight = content.size().y;
    const float topMargin = content.rect().yMax() - (model.localPosition().y + model.rect().yMax());
    // The content already has room for one entry. At a height of 20 and an old height of 28, 5
    // entries need 28 + 20 * 4 = 108; with a top margin of 4 they start at 4, 24, 44, 64 and 84,
    // and 4 remain below. Without options only the margins are left, here 8.
    content.SetSizeWithCurrentAnchors(Axis::Vertical, oldHeight + height * (float(entries.size()) - 1));
    for (std::size_t i = 0; i < entries.size(); ++i)
        entries[i]->rectTransform()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Top,
                                                                   topMargin + height * float(i), height);

    // A list higher than its entries shrinks to them, say from 150 to 108. A lower one keeps its
    // height.
    if (const float needed = content.size().y; needed < list.size().y) {
        list.SetSizeWithCurrentAnchors(Axis::Vertical, needed);
        content.SetSizeWithCurrentAnchors(Axis::Vertical, needed); // it may stretch with the list
    }
}

// The farthest that a corner of the list sticks out on this axis, or 0 if none does. The corners
// are measured in the screen's own coordinates: if it reaches from -400 to 400, a corner at 430
// gives 30.
float overhang(const RectTransform& list, const RectTransform& screen, Axis axis) {
    float most = 0;
    for (const Vector3 corner : list.GetWorldCorners()) {
        const Vector2 point = screen.InverseTransformPoint(corner).xy();
        most = std::max(
            {most, along(axis, screen.rect().min() - point), along(axis, point - screen.rect().max())});
    }
    return most;
}

void keepOnScreen(RectTransform& list, const RectTransform& screen) {
    for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        const float before = overhang(list, screen, axis);
        if (before == 0) continue;
        RectTransformUtility::FlipLayoutOnAxis(list, axis, false, false);
        // A flip that doesn't help is undone: if 30 stuck out before and 50 do now, the list goes
        // back. On a tie, too, the original layout stays.
        if (overhang(list, screen, axis) >= before)
            RectTransformUtility::FlipLayoutOnAxis(list, axis, false, false);
    }
}

} // namespace

const char* faultOfTemplate(const DropDown& owner) {
    if (!owner.listTemplate) return "it has no template";
    // Opening switches the template off and clones it, which would do the same to a drop-down
    // inside it.
    if (owner.transform()->IsChildOf(owner.listTemplate.get())) return "it lies inside its own template";
    const Toggle* toggle = toggleOf(*owner.listTemplate->sceneNode());
    // The toggle can't be the template's own node, since the clones need a parent within the list,
    // whose height stack can change.
    if (!toggle || toggle->transform() == owner.listTemplate.get() || !toggle->rectTransform()->parentRect())
        return "its template has no toggle inside a rectangle";
    // A missing text or image is accepted, as both are optional.
    const auto isAstray = [&](const Component* part) {
        return part && !part->transform()->IsChildOf(toggle->transform());
    };
    if (isAstray(owner.itemText.get()) || isAstray(owner.itemImage.get()))
        return "the item's text and image must lie on or below the template's toggle";
    return nullptr;
}

SceneNode& cloneTemplate(DropDown& owner) {
    SceneNode& original = *owner.listTemplate->sceneNode();
    // Written to the original so that its clones carry it, and anew at each opening, so a changed
    // itemText or itemImage counts the next time.
    Entry& entry = *toggleOf(original)->sceneNode()->getOrAddComponent<Entry>();
    entry.owner = &owner;
    entry.text = owner.itemText;
    entry.image = owner.itemImage;
    // Switched off before it is cloned, so that the list stays hidden until fill has finished it.
    original.SetActive(false);

    SceneNode& list = cloneBeside(original);
    list.setName("List");
    sortAt(list, frontOrder, Canvas::of(*owner.sceneNode())->sortingLayerID());
    return list;
}

SceneNode& addBlocker(DropDown& owner, const SceneNode& list, const Canvas& root) {
    SceneNode& blocker = *SceneNode::Create("Blocker", root.transform());
    blocker.setLayer(list.layer());
    // One below the list, so the blocker covers what lies behind but leaves the entries within
    // reach.
    sortAt(blocker, frontOrder - 1, list.GetComponent<Canvas>()->sortingLayerID());
    // Anchored to opposite corners with no extra size, it covers the whole root canvas.
    blocker.transform()->asRect()->setPlacement({.anchorMin{0, 0}, .anchorMax{1, 1}, .sizeDelta{0, 0}});
    blocker.AddComponent<Image>()->setColor(Color::transparent());

    Button& button = *blocker.AddComponent<Button>();
    // Without navigation the keys can't move the selection onto the blocker.
    button.setNavigation({.mode = Navigation::Mode::None});
    button.onClick()->AddListener(&owner, [&owner] { owner.Hide(); });
    return blocker;
}

void fill(DropDown& owner, SceneNode& list, const Canvas& root) {
    SceneNode& model = *toggleOf(list)->sceneNode();
    // The model stays in the list, inactive, as the pattern for the entries and the measure for
    // stack. Each clone is switched on by addEntry once it is set up.
    model.SetActive(false);
    std::vector<Toggle*> entries;
    for (int index = 0, count = static_cast<int>(owner.options().size()); index < count; ++index)
        entries.push_back(&addEntry(owner, model, index));
    link(entries);

    RectTransform& rectangle = *list.transform()->asRect();
    stack(entries, *model.transform()->asRect(), rectangle);
    keepOnScreen(rectangle, *root.rectTransform());
    // Shown only when the entries are in place, but before the selection below, which needs an
    // active entry.
    list.SetActive(true);
    const auto chosen = std::ranges::find_if(entries, &Toggle::isOn);
    // If no entry matches the owner's value, as when it lies past the last option, nothing is
    // selected.
    if (chosen != entries.end() && (*chosen)->IsActive()) (*chosen)->Select();
}

} // namespace OmbraEngine::UI::DropDownList
