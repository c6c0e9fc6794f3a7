#pragma once

#include "ui/EventHandlers.h"
#include "ui/text/InlinePictures.h"
#include "ui/text/Text.h"

namespace OmbraEngine::UI {

// A text with links and pictures, such as a chat message; HyperMarkup shows how they are written. A link is
// tinted while it is pressed.
class HyperText final : public Text,
                        public EventSystems::IPointerDownHandler,
                        public EventSystems::IPointerUpHandler,
                        public EventSystems::IPointerClickHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // The source, which becomes the text while it is enabled. One with a bad colour throws and changes
    // nothing.
    const std::optional<std::string>& hyperText() const { return m_source; }
    void setHyperText(std::optional<std::string> source);

    std::optional<std::string> activeLinkColorCode = "blue";
    Color activeImageColor = Color::gray(); // multiplies the pictures of the pressed link
    bool passNonLinkClick = false;          // to the nodes above

    using LinkClickedEvent =
        OmbraEngineEx::Events::NamedEvent<"OmbraEngine.UI.HyperText+LinkClickedEvent", std::string>;
    LinkClickedEvent* onClick(); // tells the link's target; never null
    void setOnClick(LinkClickedEvent* event) { m_onClick = event; }

    // For all hyper texts. A picture is raised by the fixed offset, and by the ratio of the font's size.
    static inline float ImageYOffsetRatio = -0.125f, ImageYOffsetFixed = 0;
    static void SetResourceLoader(ResourceLoadFunc* load, ResourceUnloadFunc* unload); // until the game stops
    static void SetRectTemplate(SceneNode* node); // the pictures' nodes are clones of it

    void OnPointerDown(EventSystems::PointerEventData& pointer) override;
    void OnPointerUp(EventSystems::PointerEventData& pointer) override;
    void OnPointerClick(EventSystems::PointerEventData& pointer) override;

    void OnEnable() override;
    void OnDestroy() override;

protected:
    void OnPopulateMesh(VertexHelper& mesh) override;

private:
    void rebuild();
    void press(std::optional<std::size_t> link);
    void showPress();
    std::optional<std::size_t> linkUnder(const EventSystems::PointerEventData& pointer) const;
    Routine switchPicturesLater();

    std::optional<std::string> m_source = "";
    HyperMarkup m_markup;
    InlinePictures m_pictures;
    OmbraEngineEx::Events::OwnEvent<LinkClickedEvent> m_onClick;

    struct State {
        std::vector<std::vector<Rect>> boxes; // of each link, as the last mesh had it: one for each line
        std::optional<std::size_t> pressed, released;
        bool switchesPictures = false; // at the end of this frame
    };
    BeginsAnew<State> m_state;
};

} // namespace OmbraEngine::UI
