/*
 * Looks up the colour, sprite or trigger name that belongs to a selection state, and lists the
 * stored fields of the three records. Each lookup lines up its four looks in the order of
 * SelectionState and lets pick index them, so a moved or added state needs the same change in each
 * of these arrays.
 */
#include "ui/controls/StateLooks.h"

#include "util/math/Stored.h"
#include "util/object/Box.h"

namespace OmbraEngine::UI {

constinit TypeInfo ColorBlock::Type{describeValue<ColorBlock>("OmbraEngine.UI.ColorBlock")};
constinit TypeInfo SpriteState::Type{describeValue<SpriteState>("OmbraEngine.UI.SpriteState")};
constinit TypeInfo AnimationTriggers::Type{
    describe<AnimationTriggers, Object>("OmbraEngine.UI.AnimationTriggers")};

std::span<const Field> ColorBlock::fields() {
    static constexpr Field all[]{
        stored<&ColorBlock::normalColor>("normalColor"),
        stored<&ColorBlock::highlightedColor>("highlightedColor"),
        stored<&ColorBlock::pressedColor>("pressedColor"),
        stored<&ColorBlock::disabledColor>("disabledColor"),
        stored<&ColorBlock::colorMultiplier>("colorMultiplier"),
        stored<&ColorBlock::fadeDuration>("fadeDuration"),
    };
    return all;
}

std::span<const Field> SpriteState::fields() {
    static constexpr Field all[]{
        stored<&SpriteState::highlightedSprite>("highlightedSprite"),
        stored<&SpriteState::pressedSprite>("pressedSprite"),
        stored<&SpriteState::disabledSprite>("disabledSprite"),
    };
    return all;
}

std::span<const Field> AnimationTriggers::fields() {
    static constexpr Field all[]{
        stored<&AnimationTriggers::normalTrigger>("normalTrigger"),
        stored<&AnimationTriggers::highlightedTrigger>("highlightedTrigger"),
        stored<&AnimationTriggers::pressedTrigger>("pressedTrigger"),
        stored<&AnimationTriggers::disabledTrigger>("disabledTrigger"),
    };
    return all;
}

// Pressed has the number 2 and so takes the third look. The look is returned by value, because
// callers pass arrays that end with the call.
template <class Look> static Look pick(SelectionState state, const std::array<Look, 4>& looks) {
    return looks[static_cast<std::size_t>(state)];
}

Color ColorBlock::of(SelectionState state) const {
    return pick<Color>(state, {normalColor, highlightedColor, pressedColor, disabledColor}) * colorMultiplier;
}

// The null for Normal holds place 0, so that Highlighted stays at 1.
Sprite* SpriteState::of(SelectionState state) const {
    return pick<Sprite*>(state,
                         {nullptr, highlightedSprite.get(), pressedSprite.get(), disabledSprite.get()});
}

// The views point into this object's strings, so they last only until a trigger is changed or the
// object goes.
std::array<std::string_view, 4> AnimationTriggers::all() const {
    return {normalTrigger, highlightedTrigger, pressedTrigger, disabledTrigger};
}

std::string_view AnimationTriggers::of(SelectionState state) const { return pick(state, all()); }

} // namespace OmbraEngine::UI
