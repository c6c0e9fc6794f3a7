/*
 * Registers the type under its name, with ScriptBehaviour as its base.
 */
#include "world/objects/DynamicObj.h"

constinit TypeInfo DynamicObj::Type{describe<DynamicObj, ScriptBehaviour>("DynamicObj")};
