/*
 * Registers the reflection probe's type, with its intensity as the one stored field that the class
 * itself lists.
 */
#include "engine/rendering/ReflectionProbe.h"

#include "util/object/Field.h"

namespace OmbraEngine {

constinit TypeInfo ReflectionProbe::Type{describe<ReflectionProbe, Behaviour>("OmbraEngine.ReflectionProbe")};

std::span<const Field> ReflectionProbe::fields() {
    static constexpr Field all[]{
        stored<&ReflectionProbe::intensity>("intensity"),
    };
    return all;
}

} // namespace OmbraEngine
