#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/text/TextGenerationSettings.h"
#include "host/events/Subscription.h"

#include <deque>

namespace OmbraEngine::UI {

class ScrollRect;
class Text;

// A log of paragraphs in the scroll view of its node. The content is as high as all of them, but its one text
// holds only those in and near the view.
class AutoResizeScrollText final : public ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum class Style { Text, Chat }; // it is read from the top, or from the bottom
    Style style = Style::Text;       // counts when it starts
    Weak<Text> m_Text;               // else the first one below the scroll view
    int paragraphHistory = 100;      // with so many in it, each new one pushes the oldest out

    // These throw when there is no scroll view with a content and a text.
    void Add(std::string paragraph);
    void Clear();
    float scrollValue() const { return m_state.scroll; } // from 0 at the bottom to 1 at the top
    void setScrollValue(float value);                    // only with a vertical bar

    void Start() override;
    void Update() override;

private:
    void setUp();
    RectTransform& content() const;
    float canvasScale() const;
    TextGenerationSettings measuringSettings() const;
    void rebuild();
    void updateVisibleText();

    struct Paragraph {
        std::string text;
        int lines = 0; // 0: not counted yet
    };
    struct State {
        Weak<ScrollRect> view;
        OmbraEngineEx::Events::Subscription bar;
        std::deque<Paragraph> paragraphs; // the oldest first
        float scroll = 0;

        // At the last rebuild.
        TextGenerationSettings settings;
        Vector2 size;
        float scale = 1;
    };
    NotCopied<State> m_state;
};

} // namespace OmbraEngine::UI
