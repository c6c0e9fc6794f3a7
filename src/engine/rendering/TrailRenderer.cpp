/*
 * Describes the trail's type and lists its two widths as stored fields; the count that Clear
 * raises isn't in that list.
 */
#include "engine/rendering/TrailRenderer.h"

#include "util/object/Field.h"

namespace OmbraEngine {

constinit TypeInfo TrailRenderer::Type{describe<TrailRenderer, Renderer>("OmbraEngine.TrailRenderer")};

std::span<const Field> TrailRenderer::fields() {
    static constexpr Field all[]{
        stored<&TrailRenderer::startWidth>("startWidth"),
        stored<&TrailRenderer::endWidth>("endWidth"),
    };
    return all;
}

} // namespace OmbraEngine
