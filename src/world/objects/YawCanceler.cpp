/*
 * Rebuilds the node's rotation from its up vector alone, which holds no yaw.
 */
#include "world/objects/YawCanceler.h"

#include "engine/Transform.h"

constinit TypeInfo YawCanceler::Type{describe<YawCanceler, ScriptBehaviour>("YawCanceler")};

void YawCanceler::LateUpdate() { transform()->setUp(transform()->up()); }
