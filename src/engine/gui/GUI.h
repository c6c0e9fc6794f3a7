#pragma once

#include "engine/LiveList.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/GUIBehaviour.h"

namespace OmbraEngine {

class Engine;

enum class ScaleMode { StretchToFill, ScaleToFit };

// The engine's immediate mode, for small debug panels: a control exists while somebody draws it in OnGUI, and
// anywhere else drawing one is an exception. Places are pixels from the screen's top left. The left mouse
// button works the controls; of those that overlap, the one drawn first.
class GUI {
public:
    explicit GUI(Engine& engine);
    static GUI& current(); // a part of the engine

    static bool Button(Rect place, std::string_view text); // when press and release both fall on it
    static bool Toggle(Rect place, bool value, std::string_view text);
    static void Label(Rect place, std::string_view text);
    static void DrawTexture(Rect place, Texture& texture, ScaleMode mode = ScaleMode::StretchToFill);

    // These follow the mouse while they are held, and otherwise give the value back as it is.
    static float HorizontalSlider(Rect place, float value, float leftValue, float rightValue);
    static float VerticalSlider(Rect place, float value, float topValue, float bottomValue);

    static Color color() { return current().m_color; } // each component starts with white
    static void setColor(Color color) { current().m_color = color; }

    // What the last pass drew, in its order.
    enum class Kind { Button, Toggle, Label, Texture, HorizontalSlider, VerticalSlider };
    struct Control {
        Kind kind;
        Rect place;
        Color color;
        std::string text;
        float value = 0; // of a slider; of a toggle 0 or 1
        Weak<Texture> texture;
    };
    static const std::vector<Control>& drawn() { return current().m_drawn; }

private:
    friend class GUIBehaviour;

    void playPass();
    Control& add(Kind kind, Rect place, std::string_view text = {});
    bool takesMouse(Rect place);
    bool isClicked(Rect place);
    float slide(Kind kind, Rect place, float value, float first, float last);

    Engine& m_engine;
    LiveList<GUIBehaviour> m_components;
    std::vector<Control> m_drawn;
    Color m_color = Color::white();
    Vector2 m_mouse;
    std::optional<Vector2> m_pressedAt; // until the pass that sees the release
    bool m_isMouseTaken = false, m_isPlaying = false;
};

} // namespace OmbraEngine
