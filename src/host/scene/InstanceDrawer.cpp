/*
 * Defines the run-time type of a marker component without behaviour.
 */
#include "host/scene/InstanceDrawer.h"

constinit TypeInfo InstanceDrawer::Type{
    describe<InstanceDrawer, OmbraEngine::ScriptBehaviour>("InstanceDrawer")};
