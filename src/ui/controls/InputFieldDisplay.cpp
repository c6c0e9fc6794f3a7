/*
 * Shows the part of an input field's text that fits its label, draws the caret or selection on a
 * node of its own, and turns pointer positions into text positions. ForceLabelUpdate composes the
 * whole text, has show pick and set the visible part, and tells the listeners. The caret is only
 * queued there; its mesh is filled when the canvas pass calls Rebuild. Drawing and pointer code
 * both measure the label's last drawn lines and shift by the start of the displayed range, so that
 * range and the label's text have to change together.
 */
#include "engine/Engine.h"
#include "engine/graphics/Texture2D.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransformUtility.h"
#include "ui/BaseInput.h"
#include "ui/EventSystem.h"
#include "ui/controls/InputField.h"
#include "ui/graphics/VertexHelper.h"
#include "ui/layout/LayoutElement.h"
#include "util/Restore.h"
#include "util/Utf8.h"
#include "util/text/Utf16.h"

#include <cmath>

// What an input field shows, and how a pointer finds its way into the text.
namespace OmbraEngine::UI {

// Unscaled, so blinking and scrolling keep their pace when game time is slowed or paused.
static double now() { return Engine::current().time.unscaledTime; }

// ---- The label

void InputField::setTextComponent(Text* label) {
    if (m_label == label) return;
    // Must come before the swap, as the callbacks are registered with the old label. The overflow
    // is set before listening to the new one, so it triggers no redraw through them.
    listenToLabel(false);
    m_label = label;
    setLabelOverflow();
    listenToLabel(true);
}

void InputField::listenToLabel(bool listens) {
    using enum Graphic::Dirt;
    if (!m_label) return;
    // Always taken off first, so listening twice still leaves one registration each. That needs
    // the very objects that were registered, which is why the state keeps them.
    m_label->UnregisterDirtyCallback<Vertices>(m_state.onLabelVertices.get());
    m_label->UnregisterDirtyCallback<Material>(m_state.onLabelMaterial.get());
    if (!listens) return;

    const auto calling = [this](void (InputField::*method)()) {
        // Holds the field weakly, so a label that outlives it calls into nothing.
        return make<OmbraAction>([field = Weak(this), method] {
            if (field) (field.get()->*method)();
        });
    };
    m_state.onLabelVertices = calling(&InputField::ForceLabelUpdate);
    m_state.onLabelMaterial = calling(&InputField::updateCaretMaterial);
    m_label->RegisterDirtyCallback<Vertices>(m_state.onLabelVertices.get());
    m_label->RegisterDirtyCallback<Material>(m_state.onLabelMaterial.get());
}

void InputField::setLabelOverflow() {
    if (m_label)
        m_label->setHorizontalOverflow(multiLine() ? HorizontalWrapMode::Wrap : HorizontalWrapMode::Overflow);
}

void InputField::setAsteriskChar(char16_t mask) {
    if (std::exchange(m_asterisk, mask) != mask) ForceLabelUpdate();
}

void InputField::showPlaceholder(bool shown) {
    if (placeholder) placeholder->setEnabled(shown);
}

// A listener that sets the text has it shown in another round. One that never stops doing so doesn't hear of
// the last.
void InputField::ForceLabelUpdate() {
    constexpr int mostRounds = 8;
    // Ahead of the test below, so that a nested call still gets the caret redrawn.
    markCaretDirty();
    // Setting the label's text makes it dirty and leads back here through its callback. A
    // listener's change ends here as well, and the loop picks it up by comparing the text.
    if (m_state.isRefreshing) return;
    // Listeners may destroy the field; this keeps the object in being until the loop has seen
    // that.
    const Ref<Object> held = this;
    const Restore refreshing(m_state.isRefreshing, true);
    for (int round = 0; !destroyed() && hasFont(); ++round) {
        const std::u16string text = m_edit.text(), whole = wholeText();
        const std::string part = show(whole);
        // Rounds 0 to 7 show the text and tell the listeners, round 8 only shows it.
        if (round == mostRounds) return;
        if (onDisplayRangeChanged)
            onDisplayRangeChanged->Invoke(displayRangeStart(), displayRangeEnd(), part,
                                          utf8::fromUtf16(whole));
        if (m_edit.text() == text) return;
    }
}

// As the player may see it.
std::u16string InputField::wholeText() const {
    std::u16string text = m_edit.text();
    // With the caret between "ab" and "cd", composing "xy" gives "abxycd".
    text.insert(static_cast<std::size_t>(m_edit.anchor()), composition());
    // One mask character for each UTF-16 unit, the composed ones included, so positions in the
    // masked text and in the real one agree.
    if (m_inputType == InputType::Password) text.assign(text.size(), m_asterisk);
    return text;
}

InputLines InputField::layOut(std::u16string_view text) {
    TextGenerationSettings settings = m_label->GetGenerationSettings(m_label->rectTransform()->size());
    // Lines beyond the label's rectangle are needed too, since fitAround chooses among all of
    // them.
    settings.generateOutOfBounds = true;
    if (!multiLine()) settings.horizontalOverflow = HorizontalWrapMode::Overflow;
    if (!m_state.generator) m_state.generator = m_label->newGenerator();
    // New glyphs may make the label dirty, and that must not lead back here.
    const Restore refreshing(m_state.isRefreshing, true);
    m_state.generator->Populate(text, settings);
    return {*m_state.generator, multiLine()};
}

// The label may wrap a part otherwise than the whole text was, and need more lines than it has. Then lines go
// from the top until the caret's is among those that fit.
int InputField::startThatShows(int caret, std::u16string_view whole, InputLines::Range range) {
    // Each round lays out just the remaining part and cuts what is hidden above the caret's line.
    // With 0 to 40 and the caret at 35, a hidden 12 leaves 12 to 40, where the caret is at 23. The
    // start grows by at least 1 a round, so the loop ends.
    while (range.start < caret && caret <= range.end) {
        const int length = range.end - range.start;
        const std::u16string_view part = whole.substr(std::size_t(range.start), std::size_t(length));
        const int hidden = layOut(part).fitAround(caret - range.start, {0, length}).start;
        if (hidden <= 0) break;
        range.start += hidden;
    }
    return range.start;
}

// Gives the part that the label has got: that around the caret during an edit, else the beginning.
std::string InputField::show(std::u16string_view whole) {
    InputLines::Range& range = m_state.displayed;
    const int length = static_cast<int>(whole.size());
    // The last range is kept as a starting point, so the view needn't jump while typing, but it
    // may be too long by now: 4 to 12 becomes 4 to 9 in a text of 9 units.
    range = isFocused() ? InputLines::Range{std::min(range.start, length), std::min(range.end, length)}
                        : InputLines::Range{0, length};
    if (!whole.empty()) {
        range = layOut(whole).fitAround(isFocused() ? selectionFocusPosition() : 0, range);
        if (isFocused() && multiLine() && range.end - range.start < length)
            range.start = startThatShows(selectionFocusPosition(), whole, range);
        const auto splitsPair = [&](int at) {
            return utf16::splitsPair(whole, static_cast<std::size_t>(at));
        };
        // Half a surrogate pair can't be turned into UTF-8. For a pair at units 4 and 5, a start
        // of 5 moves on to 6 and an end of 5 back to 4; the max keeps the end from falling before
        // the start.
        range.start += splitsPair(range.start);
        range.end = std::max(range.start, range.end - splitsPair(range.end));
        restartBlink();
    }
    const std::string part = utf8::fromUtf16({whole.begin() + range.start, whole.begin() + range.end});
    // Goes by the text with its composition, so the placeholder vanishes with the first composed
    // character.
    showPlaceholder(whole.empty());
    if (m_label) m_label->setText(part);
    return part;
}

float InputField::preferredWidth() {
    if (!m_label) return 0;
    const TextGenerationSettings settings = m_label->GetGenerationSettings({});
    // Measures the full text, not the part on show. The generator works in pixels, hence the
    // division: 300 at 2 pixels per unit is 150.
    return m_label->cachedTextGeneratorForLayout()->GetPreferredWidth(m_edit.text(), settings) /
           m_label->pixelsPerUnit();
}

float InputField::preferredHeight() {
    if (!m_label) return 0;
    // The height depends on where lines wrap, so the label's present width goes in.
    const TextGenerationSettings settings =
        m_label->GetGenerationSettings({m_label->rectTransform()->size().x, 0});
    return m_label->cachedTextGeneratorForLayout()->GetPreferredHeight(m_edit.text(), settings) /
           m_label->pixelsPerUnit();
}

// ---- The caret

void InputField::restartBlink() {
    m_state.isCaretOn = true;
    m_state.blinkStart = now();
}

void InputField::blink() {
    if (!isFocused()) return;
    // The caret is on for the first half of each cycle. At a rate of 2, 0.3 seconds give 0.6 of a
    // cycle, which is off.
    const bool isOff =
        caretBlinkRate > 0 && std::fmod((now() - m_state.blinkStart) * caretBlinkRate, 1) >= 0.5;
    // The old "on" equals the new "off" just when the state flips, so the mesh is rebuilt twice a
    // cycle and not each frame. A selection hides the caret and needs no blinking.
    if (std::exchange(m_state.isCaretOn, !isOff) == isOff && !m_edit.hasSelection()) markCaretDirty();
}

void InputField::markCaretDirty() {
    if (IsActive()) CanvasUpdateRegistry::instance().queueGraphics(*this);
}

void InputField::Rebuild(CanvasUpdate stage) {
    // While the soft keyboard shows its own line of text, the field draws no caret.
    if (stage != CanvasUpdate::LatePreRender || !shouldHideMobileInput()) return;
    if (!m_caret && m_label) makeCaretNode();
    placeCaretNode();
    if (!m_caret) return;

    const Ref<VertexHelper> mesh = make<VertexHelper>();
    // Without focus the mesh stays empty, and filling the drawn one with it wipes the former caret
    // or selection.
    if (isFocused() && m_label) m_edit.hasSelection() ? addSelection(*mesh) : addCaret(*mesh);
    Ref<Mesh>& drawn = m_caret->mesh;
    if (!drawn) drawn = make<Mesh>();
    mesh->FillMesh(*drawn);
}

void InputField::makeCaretNode() {
    SceneNode* node =
        SceneNode::Create(sceneNode()->name().value_or("") + " Input Caret", m_label->transform()->parent());
    node->setHideFlags(DontSave);
    node->setLayer(sceneNode()->layer());
    m_caret = node->AddComponent<CanvasRenderer>();
    m_state.madeCaret = true;
    // First among its siblings, it is drawn before the label, so a selection lies behind the
    // letters.
    node->transform()->SetAsFirstSibling();
    // Keeps a layout group on the parent from giving the caret a place of its own.
    node->AddComponent<LayoutElement>()->setIgnoreLayout(true);
    updateCaretMaterial();
}

void InputField::placeCaretNode() {
    if (m_caret && m_label) m_caret->rectTransform()->copyPlacement(*m_label->rectTransform());
}

void InputField::updateCaretMaterial() {
    if (!m_caret || !m_label) return;
    // Taken through the label, so that what modifies its material, such as a mask, applies to the
    // caret too. The white texture leaves the vertex colour as it is.
    m_caret->material = m_label->GetModifiedMaterial(Graphic::defaultGraphicMaterial());
    m_caret->texture = Texture2D::whiteTexture();
}

static void addBox(VertexHelper& mesh, const Rect& box, Color color, const Text& label) {
    // Moves the box by the label's own pixel adjustment and keeps its size.
    const Rect rounded = Rect::fromSize(box.min() + label.PixelAdjustPoint({}), box.size());
    const Vector2 low = rounded.min(), high = rounded.max();
    const auto corner = [&](float x, float y) { return UIVertex{{x, y, 0}, color.toColor32(), {}}; };
    mesh.AddUIVertexQuad(std::array{corner(low.x, low.y), corner(high.x, low.y), corner(high.x, high.y),
                                    corner(low.x, high.y)});
}

void InputField::addCaret(VertexHelper& mesh) {
    // The label's lines know only the visible part: position 12 with a range that starts at 10 is
    // 2 there.
    const std::optional<Rect> place =
        labelLines().caretAt(std::max(0, selectionFocusPosition() - displayRangeStart()));
    if (!place || !m_state.isCaretOn) return;
    Rect box = *place;
    // Keeps the caret from starting beyond the right edge when a line runs past it.
    box.x = std::min(box.x, m_label->rectTransform()->rect().xMax());
    box.width = static_cast<float>(m_caretWidth);
    addBox(mesh, box, caretColor(), *m_label);

    const Vector2 cursor{box.x, static_cast<float>(Engine::current().screen.height) - box.yMax()};
    auto* source = inputSource();
    source ? source->setCompositionCursorPos(cursor) : InputEx::setCompositionCursorPos(cursor);
}

void InputField::addSelection(VertexHelper& mesh) {
    const auto inLabel = [this](int at) {
        return std::max(0, at + compositionLength() - displayRangeStart());
    };
    const Rect room = m_label->rectTransform()->rect();
    for (Rect box :
         labelLines().boxesOf({inLabel(m_edit.selectionStart()), inLabel(m_edit.selectionEnd())})) {
        // With the label ending at 100, a box from 80 to 130 is cut to a width of 20.
        if (box.xMax() > room.xMax() || box.xMax() < room.xMin()) box.width = room.xMax() - box.x;
        addBox(mesh, box, m_selectionColor, *m_label);
    }
}

// ---- The pointer

Vector2 InputField::ScreenToLocal(Vector2 screenPoint) const {
    const Canvas* canvas = m_label->canvas();
    if (!canvas) return screenPoint;
    // An overlay canvas has no camera, and its points are in screen pixels already. Other canvases
    // need theirs, and without it the result is the origin.
    if (canvas->renderMode() == RenderMode::ScreenSpaceOverlay)
        return m_label->transform()->InverseTransformPoint(screenPoint.withZ()).xy();
    if (!canvas->worldCamera()) return {};
    return RectTransformUtility::screenToLocal(*m_label->rectTransform(), screenPoint, canvas->worldCamera())
        .value_or(Vector2());
}

// Callers test this before they use localPoint or positionUnder, which both need a label. While a
// soft keyboard is open, the pointer doesn't move the caret.
bool InputField::mayDrag(const PointerEventData& pointer) const {
    return isUsable() && isPrimary(pointer) && m_label && !m_state.keyboard;
}

Vector2 InputField::localPoint(const PointerEventData& pointer) const {
    return RectTransformUtility::screenToLocal(*m_label->rectTransform(), pointer.position,
                                               pointer.pressCamera())
        .value_or(Vector2());
}

int InputField::positionUnder(const PointerEventData& pointer) const {
    return displayRangeStart() + labelLines().positionAt(localPoint(pointer));
}

void InputField::OnPointerDown(PointerEventData& pointer) {
    if (!mayDrag(pointer)) return;
    auto* system = EventSystems::EventSystem::current();
    if (!system) throw NullReferenceException("there is no event system");
    const Ref<Object> held = this;
    system->SetSelectedSceneNode(sceneNode(), &pointer);
    // Tested again because selecting the node runs listeners that can disable the field or take
    // its label.
    if (!mayDrag(pointer)) return; // a listener's doing
    Selectable::OnPointerDown(pointer);
    if (TouchScreenKeyboard::isSupported()) return OnSelect(&pointer);

    // The press that selects the field doesn't place the caret, since the edit begins only in a
    // later update; one during the edit does.
    if (isFocused()) m_edit.moveTo(positionUnder(pointer));
    ForceLabelUpdate();
    pointer.used = true;
}

void InputField::OnBeginDrag(PointerEventData& pointer) {
    if (mayDrag(pointer)) m_state.isDragging = true;
}

void InputField::OnEndDrag(PointerEventData& pointer) {
    // Doesn't ask mayDrag, so the drag also ends in a field that has become unusable meanwhile.
    if (isPrimary(pointer)) m_state.isDragging = false;
}

void InputField::OnDrag(PointerEventData& pointer) {
    if (!mayDrag(pointer)) return;
    // Moves only the focus; the anchor stays where the press put it, and the text between them is
    // selected.
    m_edit.setFocus(positionUnder(pointer));
    markCaretDirty();
    m_state.pointerOutside =
        m_label->rectTransform()->rect().contains(localPoint(pointer)) ? nullptr : &pointer;
    pointer.used = true;
    scrollWithDrag();
}

// The selection grows towards a pointer that has left the label, a step at a time.
void InputField::scrollWithDrag() {
    constexpr double secondsForLine = 0.1, secondsForCharacter = 0.05;
    Ref<PointerEventData>& pointer = m_state.pointerOutside;
    // Dropped once the drag is over, or the selection would go on growing.
    if (pointer && !(m_state.isDragging && mayDrag(*pointer))) pointer = nullptr;
    if (!pointer || now() < m_state.nextScroll) return;
    // At most ten lines or twenty characters a second, however often this is called.
    m_state.nextScroll = now() + (multiLine() ? secondsForLine : secondsForCharacter);

    const Vector2 point = localPoint(*pointer);
    const Rect room = m_label->rectTransform()->rect();
    if (multiLine()) {
        if (point.y > room.yMax() || point.y < room.yMin()) moveByLine(point.y > room.yMax(), true);
    } else if (point.x < room.xMin()) {
        m_edit.moveLeft(EditedText::Step::Character, true);
    } else if (point.x > room.xMax()) {
        m_edit.moveRight(EditedText::Step::Character, true);
    }
    // Shifts the visible part along with the focus, so the next step again starts at the label's
    // edge.
    ForceLabelUpdate();
}

} // namespace OmbraEngine::UI
