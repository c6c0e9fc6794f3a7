/*
 * Registers the base type of what a state can play.
 */
#include "engine/animation/Motion.h"

namespace OmbraEngine {

constinit TypeInfo Motion::Type{describe<Motion, EngineObject>("OmbraEngine.Motion")};

} // namespace OmbraEngine
