/*
 * Runs one pass over the components each time the engine's rendering calls it, and rebuilds the
 * list of controls from nothing. A control is recorded and tested against the mouse in the same
 * call, so drawing order decides who gets a press. Between passes only the colour, the mouse state
 * and the last list remain.
 */
#include "engine/gui/GUI.h"

#include "engine/Engine.h"
#include "util/Restore.h"

namespace OmbraEngine {

GUI::GUI(Engine& engine) : m_engine(engine) {
    engine.rendering.add([this] { playPass(); });
}

GUI& GUI::current() { return enginePart<GUI>(); }

void GUI::playPass() {
    const Input& input = m_engine.input;
    // The input counts y from the bottom: on a screen 600 high, 590 becomes 10.
    m_mouse = {input.mousePosition().x, float(m_engine.screen.height) - input.mousePosition().y};
    if (input.GetMouseButtonDown(0)) m_pressedAt = m_mouse;
    m_isMouseTaken = false;
    m_drawn.clear();

    const Restore playing(m_isPlaying, true);
    m_components.each([this](GUIBehaviour& component) {
        m_color = Color::white();
        component.OnGUI();
    });
    // Forgotten only after the components have run, because isClicked() needs the press in the
    // pass that sees the release.
    if (!input.GetMouseButton(0)) m_pressedAt.reset();
}

GUI::Control& GUI::add(Kind kind, Rect place, std::string_view text) {
    if (!m_isPlaying) throw InvalidOperationException("GUI can only draw in OnGUI");
    // The reference holds until the next add(), which may move the list.
    return m_drawn.emplace_back(Control{kind, place, m_color, std::string(text), 0, nullptr});
}

bool GUI::takesMouse(Rect place) {
    // The exchange comes last, so a control that the press missed doesn't take the mouse from
    // later ones.
    return m_pressedAt && place.contains(*m_pressedAt) && !std::exchange(m_isMouseTaken, true);
}

bool GUI::isClicked(Rect place) {
    // takesMouse() goes first so that a button still held down also blocks those beneath it.
    return takesMouse(place) && !m_engine.input.GetMouseButton(0) && place.contains(m_mouse);
}

float GUI::slide(Kind kind, Rect place, float value, float first, float last) {
    Control& slider = add(kind, place);
    const int axis = kind == Kind::VerticalSlider;
    // Where the press began decides, so a drag may leave the slider. From x 10 to 110 with values
    // 0 to 200, a mouse at 35 gives 50.
    if (takesMouse(place))
        value = lerp(first, last, inverseLerp(place.min()[axis], place.max()[axis], m_mouse[axis]));
    return slider.value = value;
}

bool GUI::Button(Rect place, std::string_view text) {
    current().add(Kind::Button, place, text);
    return current().isClicked(place);
}

bool GUI::Toggle(Rect place, bool value, std::string_view text) {
    Control& toggle = current().add(Kind::Toggle, place, text);
    if (current().isClicked(place)) value = !value;
    toggle.value = value;
    return value;
}

void GUI::Label(Rect place, std::string_view text) { current().add(Kind::Label, place, text); }

void GUI::DrawTexture(Rect place, Texture& texture, ScaleMode mode) {
    const Vector2 size{float(texture.width()), float(texture.height())};
    if (mode == ScaleMode::ScaleToFit && size.x > 0 && size.y > 0) {
        // The tighter side decides: 200 x 100 in a place of 100 x 100 is halved to 100 x 50 and
        // centred.
        const Vector2 fitted = size * std::min(place.width / size.x, place.height / size.y);
        place = Rect::fromSize(place.center() - fitted / 2, fitted);
    }
    current().add(Kind::Texture, place).texture = &texture;
}

float GUI::HorizontalSlider(Rect place, float value, float leftValue, float rightValue) {
    return current().slide(Kind::HorizontalSlider, place, value, leftValue, rightValue);
}

float GUI::VerticalSlider(Rect place, float value, float topValue, float bottomValue) {
    return current().slide(Kind::VerticalSlider, place, value, topValue, bottomValue);
}

} // namespace OmbraEngine
