#pragma once

#include "engine/RectTransform.h"
#include "engine/ScriptBehaviour.h"
#include "ui/text/FontData.h"
#include "ui/text/LoadedPictures.h"

#include <array>

namespace OmbraEngine {
class Canvas;
}
namespace OmbraEngine::UI {
struct LineMetrics;
class RawImage;
class Text;
} // namespace OmbraEngine::UI

namespace OmbraEngineEx {

// One page of a long plain text: three grids from top to bottom, which pictures at the left or the right edge
// make narrower. What doesn't fit remains for the next page.
class TextTypesetting final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static constexpr int gridCount = 3;

    // Setting the text lays the page out, with the colour and the pictures that it has then. A picture beside
    // a grid that doesn't exist throws, and leaves the page as it was.
    const std::optional<std::string>& text() const { return m_text; }
    void setText(std::optional<std::string> text);
    OmbraEngine::Color color = OmbraEngine::Color::white();

    const std::optional<std::string>& RemainingText() const { return m_state.remaining; } // none at first
    int WrapCharCount() const { return m_state.placed; }                                  // in UTF-16 units

    struct ImageInfo final : Object {
        static TypeInfo Type;
        TypeInfo& type() const override { return Type; }

        std::optional<std::string> imagePath;           // of a texture
        int verticalGridStart = 0, verticalGridEnd = 0; // both included
        bool attachLeft = true;
        float width = 0;
        OmbraEngine::Vector4 edgeOffset; // of the picture within its cell: left, bottom, right, top

        Weak<OmbraEngine::UI::RawImage> rawImage; // once it was laid out
        Weak<OmbraEngine::RectTransform> rectTransform;
    };
    const std::vector<Ref<ImageInfo>>& ImageInfoList() const { return m_state.images; }
    void AddImageInfo(Ref<ImageInfo> info) { m_state.images.push_back(std::move(info)); }
    void ClearImageInfo(); // and hides their pictures at once

    OmbraEngine::Canvas* canvas() const;
    float pixelsPerUnit() const { return m_fontData.pixelsPerUnit(canvas()); }

    void OnLoaded() override { m_fontData.OnAfterDeserialize(); }

protected:
    bool needsRectangle() const override { return true; }
    void sayFarewell() override;

private:
    struct Cell {
        Weak<OmbraEngine::RectTransform> holder;
        Weak<OmbraEngine::UI::RawImage> image;
    };

    void layOutGrids(const OmbraEngine::UI::LineMetrics& line);
    static std::size_t fill(OmbraEngine::UI::Text& grid, std::u16string_view text,
                            const OmbraEngine::TextGenerationSettings& settings,
                            const OmbraEngine::UI::LineMetrics& line); // how much of the text it took
    Cell cellAt(std::size_t index);
    void placeImage(ImageInfo& info, const Cell& cell);

    OmbraEngine::UI::FontData m_fontData;
    std::optional<std::string> m_text = "";
    std::array<Weak<OmbraEngine::UI::Text>, gridCount> m_grids;
    std::vector<Cell> m_cells;

    struct State {
        std::vector<Ref<ImageInfo>> images;
        OmbraEngine::UI::LoadedPictures loaded;
        std::optional<std::string> remaining;
        int placed = 0;
    };
    NotCopied<State> m_state;
};

} // namespace OmbraEngineEx
