/*
 * Describes a class without data of its own to the object system.
 */
#include "engine/graphics/ComputeBuffer.h"

namespace OmbraEngine {

constinit TypeInfo ComputeBuffer::Type{describe<ComputeBuffer, Object>("OmbraEngine.ComputeBuffer")};

} // namespace OmbraEngine
