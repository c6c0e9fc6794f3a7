/*
 * Registers the component type, and ties the stored name "duration" to its field.
 */
#include "effects/FxDuration.h"

#include "util/object/Field.h"

constinit TypeInfo FxDuration::Type{describe<FxDuration, OmbraEngine::ScriptBehaviour>("FxDuration")};

std::span<const Field> FxDuration::fields() {
    static constexpr Field all[]{stored<&FxDuration::duration>("duration")};
    return all;
}
