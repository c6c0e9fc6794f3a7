#pragma once

#include "engine/graphics/Sprite.h"

// How a selectable looks in each of its states. Its transition picks one of these three records.
namespace OmbraEngine::UI {

enum class SelectionState { Normal, Highlighted, Pressed, Disabled };

struct ColorBlock {
    static TypeInfo Type;
    static std::span<const Field> fields();

    Color normalColor = Color::white();
    Color highlightedColor{0.96f, 0.96f, 0.96f, 1};
    Color pressedColor{0.78f, 0.78f, 0.78f, 1};
    Color disabledColor{0.78f, 0.78f, 0.78f, 0.5f};
    float colorMultiplier = 1;
    float fadeDuration = 0.1f;

    Color of(SelectionState state) const; // multiplied
    bool operator==(const ColorBlock&) const = default;
};

struct SpriteState {
    static TypeInfo Type;
    static std::span<const Field> fields();

    Ref<Sprite> highlightedSprite, pressedSprite, disabledSprite;

    Sprite* of(SelectionState state) const; // null: the image's own
    bool operator==(const SpriteState&) const = default;
};

// The names of an animator's triggers, or of clips.
class AnimationTriggers final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    std::string normalTrigger = "Normal", highlightedTrigger = "Highlighted";
    std::string pressedTrigger = "Pressed", disabledTrigger = "Disabled";

    std::array<std::string_view, 4> all() const; // in the order of the states
    std::string_view of(SelectionState state) const;
};

} // namespace OmbraEngine::UI
