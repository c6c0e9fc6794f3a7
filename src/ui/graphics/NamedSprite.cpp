/*
 * Lists the two stored members of a named sprite entry, each under its own name.
 */
#include "ui/graphics/NamedSprite.h"

#include "util/object/Field.h"

namespace OmbraEngine::UI {

std::span<const Field> NamedSprite::fields() {
    static constexpr Field all[]{
        stored<&NamedSprite::name>("name"),
        stored<&NamedSprite::sprite>("sprite"),
    };
    return all;
}

} // namespace OmbraEngine::UI
