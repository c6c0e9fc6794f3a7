/*
 * Lays out one page of text in three stacked grids and reports what is left over. Everything
 * happens inside setText: it measures a line, sizes the grids, lets the pictures narrow them, then
 * pours the text through the grids from top to bottom. That order matters, since each step reads
 * the sizes that the one before has set. Grids and picture cells are child nodes made on first
 * need and used again for the next text.
 */
#include "ui/text/TextTypesetting.h"

#include "engine/SceneNode.h"
#include "engine/graphics/Texture2D.h"
#include "engine/ui/Canvas.h"
#include "ui/graphics/RawImage.h"
#include "ui/text/LineMetrics.h"
#include "ui/text/Text.h"
#include "util/Utf8.h"
#include "util/math/Stored.h"
#include "util/text/GridWrap.h"
#include "util/text/LineBreaker.h"

#include <fmt/format.h>

#include <cmath>

namespace OmbraEngineEx {

using namespace OmbraEngine;
using Edge = RectTransform::Edge;

constinit TypeInfo TextTypesetting::Type{
    describe<TextTypesetting, ScriptBehaviour>("OmbraEngineEx.TextTypesetting")};
constinit TypeInfo TextTypesetting::ImageInfo::Type{
    describe<ImageInfo, Object>("OmbraEngineEx.TextTypesetting+ImageInfo")};

std::span<const Field> TextTypesetting::fields() {
    // Static, because the returned span points into it.
    static constexpr Field all[]{
        stored<&TextTypesetting::m_fontData>("m_FontData"),
        stored<&TextTypesetting::m_text>("m_Text"),
        stored<&TextTypesetting::color>("m_Color"),
    };
    return all;
}

Canvas* TextTypesetting::canvas() const { return Canvas::of(*sceneNode()); }

// Unlike OnDestroy, this also comes to a page that was filled but never shown.
void TextTypesetting::sayFarewell() {
    ScriptBehaviour::sayFarewell();
    m_state.loaded.releaseAll();
    m_fontData.font = nullptr;
}

void TextTypesetting::setText(std::optional<std::string> text) {
    m_text = std::move(text);
    // A copy of the list keeps the infos alive and the loops valid, even if the list changes
    // during the layout.
    const std::vector<Ref<ImageInfo>> images = m_state.images;
    // All the pictures are checked before the first grid or cell is touched, so a throw leaves no
    // half-made layout. The loop in placeImage relies on this range.
    for (const Ref<ImageInfo>& info : images)
        for (const int grid : {info->verticalGridStart, info->verticalGridEnd})
            if (grid < 0 || grid >= gridCount)
                throw HostException("IndexOutOfRangeException",
                                    fmt::format("a picture lies beside grid {}; there are 0 to 2", grid));

    const RectTransform& page = *rectTransform();
    const TextGenerationSettings settings =
        m_fontData.generationSettings(canvas(), color, page.size(), page.pivot());
    const UI::LineMetrics line = UI::LineMetrics::of(*make<TextGeneratorEx>(), settings);
    layOutGrids(line);
    // This has to come before placeImage starts the new loads, or it would apply to those as well.
    m_state.loaded.ignorePending();
    // Pictures come before text, because fill wraps to the width that they leave. Picture i always
    // takes cell i.
    for (std::size_t i = 0; i < images.size(); ++i) placeImage(*images[i], cellAt(i));

    const std::u16string whole = utf8::toUtf16(m_text.value_or(""));
    std::u16string_view rest = whole;
    // Each grid takes a prefix and the next one goes on from there. Without a font nothing is
    // taken: the whole text remains and the count is 0.
    if (settings.font)
        for (const Weak<UI::Text>& grid : m_grids) rest.remove_prefix(fill(*grid, rest, settings, line));
    // Both lengths are in UTF-16 units, and the count refers to the source text, not to the
    // wrapped text in the grids.
    m_state.placed = static_cast<int>(whole.size() - rest.size());
    m_state.remaining = utf8::fromUtf16(rest);
}

// ---- The grids

// Each has the same whole number of lines; those left over stay empty at the bottom.
void TextTypesetting::layOutGrids(const UI::LineMetrics& line) {
    const Vector2 size = rectTransform()->size();
    // The first line needs its own height and each further one a step. A page 300 high with a
    // first line of 20 and a step of 28 has 280 / 28 + 1 = 11 lines, so each grid gets 3 lines, a
    // height of 84, and 48 stay empty. A step of 0 gives grids without height instead of a
    // division by zero.
    const float lines = line.step > 0 ? std::nearbyint((size.y - line.first) / line.step) + 1 : 0;
    const float height = lines > 0 ? line.step * std::floor(lines / gridCount) : 0;
    for (std::size_t i = 0; i < m_grids.size(); ++i) {
        if (!m_grids[i]) {
            SceneNode* node = SceneNode::Create("text", transform());
            // The grids are made again on demand, so they needn't be saved with the page.
            node->setHideFlags(DontSave);
            m_grids[i] = node->AddComponent<UI::Text>();
        }
        UI::Text& grid = *m_grids[i];
        grid.setColor(color);
        grid.setFont(m_fontData.font.get());
        grid.setFontSize(m_fontData.fontSize);
        grid.setFontStyle(m_fontData.fontStyle);
        grid.setLineSpacing(m_fontData.lineSpacing);
        // The text arrives already wrapped by fill, so the component must neither wrap nor cut it
        // a second time.
        grid.setHorizontalOverflow(HorizontalWrapMode::Overflow);
        grid.setVerticalOverflow(VerticalWrapMode::Overflow);
        grid.rectTransform()->SetInsetAndSizeFromParentEdge(Edge::Top, height * float(i), height);
        // Back to the full width, which undoes the narrowing by the pictures of an earlier layout.
        grid.rectTransform()->SetInsetAndSizeFromParentEdge(Edge::Left, 0, size.x);
    }
}

std::size_t TextTypesetting::fill(UI::Text& grid, std::u16string_view text,
                                  const TextGenerationSettings& settings, const UI::LineMetrics& line) {
    const Vector2 size = grid.rectTransform()->size();
    const float scale = settings.scaleFactor;
    // A font size of 0 stands for the font's own size.
    const int fontSize = settings.fontSize != 0 ? settings.fontSize : settings.font->fontSize();
    FilledGrid filled;
    // A grid that pictures have narrowed to less than one unit takes nothing and is emptied; its
    // text goes on to the next grid. The measures are multiplied by the scale because the wrapping
    // works in pixels.
    if (size.x >= 1)
        filled = fillGrid(text, {*settings.font, pixelsOfSize(fontSize, scale), settings.fontStyle,
                                 pixelsOfRoom(size.x, scale), size.y * scale, line.first * scale,
                                 line.step * scale});
    grid.setText(utf8::fromUtf16(filled.text));
    return filled.taken;
}

// ---- The pictures

void TextTypesetting::ClearImageInfo() {
    // Only the list is emptied. The cells stay, hidden, for the next pictures.
    m_state.images.clear();
    // The loop runs over a copy, so that a change to m_cells while an image is switched off can't
    // upset it.
    for (const Cell& cell : std::vector(m_cells))
        if (cell.image) cell.image->setEnabled(false);
}

TextTypesetting::Cell TextTypesetting::cellAt(std::size_t index) {
    if (index >= m_cells.size()) m_cells.resize(index + 1);
    // Worked on as a copy and stored at the end: a reference into the vector would dangle if it
    // grew while the nodes are made.
    Cell cell = m_cells[index];
    if (!cell.holder)
        cell.holder = SceneNode::Create("ImageRoot", transform())->AddComponent<RectTransform>();
    if (!cell.image)
        cell.image = SceneNode::Create("RawImage", cell.holder.get())->AddComponent<UI::RawImage>();
    return m_cells[index] = cell;
}

void TextTypesetting::placeImage(ImageInfo& info, const Cell& cell) {
    info.rawImage = cell.image;
    info.rectTransform = cell.image->rectTransform();
    // ClearImageInfo may have hidden this cell. The old texture goes at once, so that it doesn't
    // show while the new one loads.
    cell.image->setEnabled(true);
    cell.image->raycastTarget = false;
    cell.image->setTexture(nullptr);

    // A cell goes by thirds of the page, not by the height of the grids.
    const Vector2 page = rectTransform()->size();
    const int start = info.verticalGridStart, end = info.verticalGridEnd;
    // Both grids count, hence the + 1: on a page 900 high, grids 1 to 2 give a top inset of 300
    // and a height of 600.
    const float third = page.y / gridCount, height = third * (float(end) - float(start) + 1),
                width = info.width;
    cell.holder->SetInsetAndSizeFromParentEdge(Edge::Left, info.attachLeft ? 0 : page.x - width, width);
    cell.holder->SetInsetAndSizeFromParentEdge(Edge::Top, third * float(start), height);
    const auto [left, bottom, right, top] = info.edgeOffset;
    // With a width of 200, a left offset of 10 and a right one of 20, the picture is 170 wide.
    info.rectTransform->SetInsetAndSizeFromParentEdge(Edge::Left, left, width - left - right);
    info.rectTransform->SetInsetAndSizeFromParentEdge(Edge::Bottom, bottom, height - bottom - top);

    for (int i = start; i <= end; ++i) {
        RectTransform& grid = *m_grids.at(static_cast<std::size_t>(i))->rectTransform();
        // Narrowing starts from the grid's present width, so pictures at opposite edges add up:
        // 600 less 200 at the left leaves 400, and less 100 at the right leaves 300, from 200 to
        // 500.
        grid.SetInsetAndSizeFromParentEdge(info.attachLeft ? Edge::Left : Edge::Right, width,
                                           grid.size().x - width);
    }

    // Without a path the cell still keeps its room beside the text.
    if (!info.imagePath || info.imagePath->empty()) return;
    m_state.loaded.load(UI::PictureLoader::ofResourceManager(), *info.imagePath,
                        [image = cell.image](EngineObject& asset) {
                            // The image is held weakly, as it may be gone by the time the texture
                            // arrives.
                            if (image) image->setTexture(as<Texture2D>(&asset));
                        });
}

} // namespace OmbraEngineEx
