/*
 * Shows a scrolling log by giving the text only the paragraphs near the view, while the content is
 * as tall as all of them. Add, Clear and a changed size or scale lead to rebuild, which counts the
 * lines of each paragraph and then calls updateVisibleText; scrolling calls that directly. The
 * paragraphs, their line counts and the scroll value live in m_state.
 */
#include "ui/controls/AutoResizeScrollText.h"

#include "engine/SceneNode.h"
#include "engine/ui/Canvas.h"
#include "ui/controls/ScrollRect.h"
#include "ui/text/LineMetrics.h"
#include "ui/text/Text.h"
#include "util/Utf8.h"
#include "util/object/Field.h"

#include <algorithm>

namespace OmbraEngine::UI {

constinit TypeInfo AutoResizeScrollText::Type{
    describe<AutoResizeScrollText, ScriptBehaviour>("OmbraEngine.UI.AutoResizeScrollText")};

std::span<const Field> AutoResizeScrollText::fields() {
    static constexpr Field all[]{
        stored<&AutoResizeScrollText::m_Text>("m_Text"),
        stored<&AutoResizeScrollText::style>("style"),
        stored<&AutoResizeScrollText::paragraphHistory>("paragraphHistory"),
    };
    return all;
}

// Can be called again and again: the bar's listener is attached only when the view is first found.
// Whatever is missing and can't be found throws.
void AutoResizeScrollText::setUp() {
    if (!m_state.view) {
        m_state.view = sceneNode()->GetComponent<ScrollRect>();
        if (!m_state.view) throw NullReferenceException("the log's node has no scroll view");
        if (ScrollBar* bar = m_state.view->scrollBar<Axis::Vertical>())
            m_state.bar.begin(bar->onValueChanged, this, [this](float value) { setScrollValue(value); });
    }
    if (!m_state.view->content) throw NullReferenceException("the log's scroll view has no content");
    if (!m_Text) m_Text = sceneNode()->GetComponentInChildren<Text>(true);
    if (!m_Text) throw NullReferenceException("the log has no text");
}

RectTransform& AutoResizeScrollText::content() const { return *m_state.view->content; }

float AutoResizeScrollText::canvasScale() const {
    const Canvas* canvas = m_Text->canvas();
    return canvas ? canvas->scaleFactor() : 1;
}

void AutoResizeScrollText::Start() {
    setUp();
    const bool isChat = style == Style::Chat;
    m_Text->setAlignment(isChat ? TextAnchor::LowerLeft : TextAnchor::UpperLeft);
    RectTransform::Placement placement = content().placement();
    // A chat is anchored at its bottom edge and so grows upwards; other logs hang from the top.
    placement.anchorMin = placement.anchorMax = placement.pivot = {0, isChat ? 0.f : 1.f};
    content().setPlacement(placement);
    setScrollValue(isChat ? 0 : 1);
}

void AutoResizeScrollText::Update() {
    setUp();
    // The height set by updateVisibleText may bring one more rebuild, which keeps the line counts
    // if the settings are equal.
    if (content().size() != m_state.size || canvasScale() != m_state.scale) rebuild();
}

void AutoResizeScrollText::Add(std::string paragraph) {
    setUp();
    // A history of 0 or less still keeps one paragraph, and pop_front is not reached on an empty
    // deque.
    if (std::ssize(m_state.paragraphs) >= std::max(paragraphHistory, 1)) m_state.paragraphs.pop_front();
    m_state.paragraphs.push_back({std::move(paragraph)});
    rebuild();
}

void AutoResizeScrollText::Clear() {
    setUp();
    m_state.paragraphs.clear();
    rebuild();
}

void AutoResizeScrollText::setScrollValue(float value) {
    setUp();
    value = clamp01(value);
    ScrollBar* bar = m_state.view->scrollBar<Axis::Vertical>();
    if (value == m_state.scroll || !bar) return;
    // When the bar reports the value, the nested call finds it equal and returns, which ends the
    // circle.
    m_state.scroll = value; // first, for the bar tells it back
    bar->setValue(value);
    if (!destroyed()) updateVisibleText();
}

// The content's height follows from what is measured, so it has no say in it.
TextGenerationSettings AutoResizeScrollText::measuringSettings() const {
    TextGenerationSettings settings = m_Text->GetGenerationSettings({content().size().x, 0});
    settings.verticalOverflow = VerticalWrapMode::Overflow;
    // Best fit would pick another font size and so spoil the line counts.
    settings.resizeTextForBestFit = false;
    return settings;
}

void AutoResizeScrollText::rebuild() {
    m_state.size = content().size();
    m_state.scale = canvasScale();
    const TextGenerationSettings settings = measuringSettings();
    // Counts from earlier are kept only if the settings they were measured with equal the new
    // ones.
    const bool countsHold = std::exchange(m_state.settings, settings) == settings;
    OmbraEngineEx::TextGeneratorEx& generator = *m_Text->cachedTextGeneratorForLayout();
    std::deque<Paragraph>& paragraphs = m_state.paragraphs;
    for (std::size_t i = 0; i < paragraphs.size(); ++i) { // a font that is packed anew tells other widgets
        if (countsHold && paragraphs[i].lines > 0) continue;
        generator.Populate(utf8::toUtf16(paragraphs[i].text), settings);
        // Looked up again with a checked index, as the deque may have changed during Populate.
        paragraphs.at(i).lines = generator.lineCount();
    }
    updateVisibleText();
}

void AutoResizeScrollText::updateVisibleText() {
    const std::deque<Paragraph>& paragraphs = m_state.paragraphs;
    if (paragraphs.empty()) return m_Text->setText("");
    const float lineStep = LineMetrics::of(*m_Text->cachedTextGeneratorForLayout(), measuringSettings()).step;
    const auto heightOf = [&](std::size_t index) { return float(paragraphs[index].lines) * lineStep; };
    float total = 0;
    for (std::size_t i = 0; i < paragraphs.size(); ++i) total += heightOf(i);

    // The view begins somewhere within its own height before this point.
    const float middle = total * (1 - m_state.scroll), reach = m_state.view->viewRect().size().y;
    // With paragraphs 50 high, the example skips five and starts at 250; the loop below then adds
    // ten, up to 750.
    std::size_t first = 0;
    float top = 0;
    while (first < paragraphs.size() && middle - reach - top > heightOf(first)) top += heightOf(first++);
    // The loop below reads its first paragraph unasked, so the index must be a valid one.
    if (first == paragraphs.size()) first = 0, top = 0;

    std::size_t end = first;
    float height = 0;
    do height += heightOf(end++);
    while (end < paragraphs.size() && top + height <= middle + reach);
    if (end == 1) end = paragraphs.size();

    std::string shown;
    for (std::size_t i = first; i < end; ++i) (shown += paragraphs[i].text) += '\n';
    m_Text->setText(shown);
    RectTransform& place = *m_Text->rectTransform();
    // The full height goes to the content, so the scroll range matches the whole log; the text
    // covers only its own part, in the example 500 high and 250 below the top.
    content().SetSizeWithCurrentAnchors(Axis::Vertical, total);
    place.SetInsetAndSizeFromParentEdge(RectTransform::Edge::Top, top, height);
    place.SetInsetAndSizeFromParentEdge(RectTransform::Edge::Left, 0, content().size().x);
}

} // namespace OmbraEngine::UI
