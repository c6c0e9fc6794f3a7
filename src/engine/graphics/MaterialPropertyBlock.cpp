/*
 * Describes the block to the object system; its values come from ShaderValues.
 */
#include "engine/graphics/MaterialPropertyBlock.h"

namespace OmbraEngine {

constinit TypeInfo MaterialPropertyBlock::Type{
    describe<MaterialPropertyBlock, Object>("OmbraEngine.MaterialPropertyBlock")};

} // namespace OmbraEngine
