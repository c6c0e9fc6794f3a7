/*
 * Registers the common base type under its namespaced name, without adding behaviour.
 */
#include "world/paths/WEventBase.h"

namespace WDE {

constinit TypeInfo WEventBase::Type{describe<WEventBase, OmbraEngine::ScriptBehaviour>("WDE.WEventBase")};

} // namespace WDE
