#pragma once

#include "engine/graphics/Sprite.h"

namespace OmbraEngine::UI {

// An entry of a component that keeps sprites under names. Each such component has a type of its own for it.
struct NamedSprite {
    static std::span<const Field> fields();

    std::optional<std::string> name;
    Ref<Sprite> sprite;

    bool operator==(const NamedSprite&) const = default;
};

// The entries of such a component. It has no list, not even an empty one, until it is given one.
template <class Entry>
const std::vector<Entry>& givenEntries(const std::optional<std::vector<Entry>>& entries) {
    return entries ? *entries : throw NullReferenceException("the component was given no sprites");
}

} // namespace OmbraEngine::UI
