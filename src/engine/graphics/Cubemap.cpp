/*
 * Keeps six faces at one square size, which is the only field that it lists itself.
 */
#include "engine/graphics/Cubemap.h"

#include "util/object/Field.h"

namespace OmbraEngine {

constinit TypeInfo Cubemap::Type{describe<Cubemap, Texture>("OmbraEngine.Cubemap")};

std::span<const Field> Cubemap::fields() {
    static constexpr Field all[]{
        stored<&Cubemap::setWidth>("size"),
    };
    return all;
}

void Cubemap::setWidth(int size) {
    for (Surface& face : faces) face.resize(size, size);
}

void Cubemap::die() {
    // Takes all six faces down to 0 by 0.
    setWidth(0);
    Texture::die();
}

} // namespace OmbraEngine
