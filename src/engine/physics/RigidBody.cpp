/*
 * Supplies the type description of a rigid body, based on Component.
 */
#include "engine/physics/RigidBody.h"

namespace OmbraEngine {

constinit TypeInfo RigidBody::Type{describe<RigidBody, Component>("OmbraEngine.RigidBody")};

} // namespace OmbraEngine
