/*
 * Keeps the options and the chosen index, shows that option in the caption, and opens and closes
 * the list that DropDownList builds. A new value is stored, shown by RefreshShownValue and only
 * then told to the listeners. Show checks the template, clears what is left of an earlier list,
 * and stores the new list and its blocker in m_open. Both Hide and OnDisable take them down
 * through close.
 */
#include "ui/controls/DropDown.h"

#include "engine/Log.h"
#include "engine/ui/Canvas.h"
#include "ui/controls/DropDownList.h"
#include "util/object/Field.h"
#include "util/object/Message.h"

#include <fmt/format.h>

namespace OmbraEngine::UI {

constexpr Message dropDownMessages[]{
    message<&DropDown::setValue>("set_value"),
    message<&DropDown::Show>("Show"),
    message<&DropDown::Hide>("Hide"),
};
constinit TypeInfo DropDown::Type{
    describe<DropDown, Selectable>("OmbraEngine.UI.DropDown", dropDownMessages)};
constinit TypeInfo DropDown::OptionData::Type{
    describe<OptionData, Object>("OmbraEngine.UI.DropDown+OptionData")};

std::span<const Field> DropDown::fields() {
    static constexpr Field all[]{
        stored<&DropDown::listTemplate>("template"),
        stored<&DropDown::m_captionText>("captionText"),
        stored<&DropDown::m_captionImage>("captionImage"),
        stored<&DropDown::itemText>("itemText"),
        stored<&DropDown::itemImage>("itemImage"),
        stored<&DropDown::m_options>("options"),
        stored<&DropDown::m_value>("value"),
        stored<&DropDown::onValueChanged>("onValueChanged"),
    };
    return all;
}

std::span<const Field> DropDown::OptionData::fields() {
    static constexpr Field all[]{
        stored<&OptionData::text>("text"),
        stored<&OptionData::image>("image"),
    };
    return all;
}

void DropDown::Awake() {
    Selectable::Awake();
    // A template that the drop-down itself lies in is left active, as switching it off would
    // switch off the drop-down too.
    if (listTemplate && !transform()->IsChildOf(listTemplate.get()))
        listTemplate->sceneNode()->SetActive(false);
}

void DropDown::OnDisable() {
    close();
    Selectable::OnDisable();
}

// ---- The options

void DropDown::setOptions(const Options& options) {
    // m_value stays as it is, even if it now lies past the end; RefreshShownValue looks up the
    // nearest option instead.
    m_options = options;
    showOption(nullptr, captionText(), captionImage());
}

void DropDown::AddOptions(const Options& options) {
    m_options.insert(m_options.end(), options.begin(), options.end());
    RefreshShownValue();
}

void DropDown::addTexts(const std::vector<std::string>& texts) {
    for (const std::string& text : texts) m_options.emplace_back(make<OptionData>())->text = text;
    RefreshShownValue();
}

void DropDown::addSprites(const std::vector<Sprite*>& sprites) {
    for (Sprite* sprite : sprites) m_options.emplace_back(make<OptionData>())->image = sprite;
    RefreshShownValue();
}

// With 3 options, 7 becomes 2 and -1 becomes 0. There must be at least one option, as std::clamp
// doesn't allow an upper limit below the lower one; the callers check that first.
int DropDown::nearestIndex(int index) const {
    return std::clamp(index, 0, static_cast<int>(m_options.size()) - 1);
}

void DropDown::setValue(int index) {
    // The nearest index is what is compared: with 3 options and the last one chosen, setting 9
    // raises no event.
    if (m_options.empty() || nearestIndex(index) == m_value) return;
    m_value = nearestIndex(index);
    RefreshShownValue();
    raise(onValueChanged, m_value);
}

// ---- The caption

void DropDown::setCaptionText(Text* text) {
    m_captionText = text;
    RefreshShownValue();
}

void DropDown::setCaptionImage(Image* image) {
    m_captionImage = image;
    RefreshShownValue();
}

void DropDown::RefreshShownValue() {
    const Ref<OptionData> option =
        m_options.empty() ? nullptr : m_options[static_cast<std::size_t>(nearestIndex(m_value))];
    showOption(option.get(), captionText(), captionImage());
}

void DropDown::showOption(const OptionData* option, Text* text, Image* image) {
    if (text) text->setText(option ? option->text : "");
    if (isNull(image)) return;
    image->setSprite(option ? option->image.get() : nullptr);
    // Enabled only while it has a sprite, so an option without one hides the image.
    image->setEnabled(image->sprite());
}

// ---- The list

void DropDown::Show() {
    // While a list is open, a second Show does nothing. A canvas is required because the list
    // takes its sorting layer from it and the blocker is laid over its root.
    const Canvas* canvas = isUsable() && !m_open.list ? Canvas::of(*sceneNode()) : nullptr;
    if (!canvas) return;
    // Checked before anything is cloned, since DropDownList uses the template's toggle without
    // testing for it.
    if (const char* fault = DropDownList::faultOfTemplate(*this))
        return Log::error(fmt::format("{} cannot open its list: {}", ToString(), fault));
    close(); // a script may have destroyed the list, and left its blocker

    const Canvas& root = *canvas->rootCanvas();
    SceneNode& list = DropDownList::cloneTemplate(*this);
    // Stored before the list is filled, so that close can already find it.
    m_open.list = &list;
    m_open.blocker = &DropDownList::addBlocker(*this, list, root);
    DropDownList::fill(*this, list, root);
}

void DropDown::Hide() {
    // Selects the drop-down only if something was closed, so a Hide without a list doesn't move
    // the selection.
    if (close() && IsActive()) Select();
}

bool DropDown::close() {
    // m_open is emptied first, so a close that is called while the nodes go down finds nothing
    // left to do.
    const Open open = std::exchange(static_cast<Open&>(m_open), {});
    for (const Weak<SceneNode>& node : {open.list, open.blocker}) {
        Destroy(node.get());
        // A node that is still there after Destroy is switched off, so that it disappears at once.
        if (node) node->SetActive(false);
    }
    return open.list || open.blocker;
}

} // namespace OmbraEngine::UI
