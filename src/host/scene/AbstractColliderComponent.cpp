/*
 * Defines the run-time type of the abstract click listener, a ScriptBehaviour.
 */
#include "host/scene/AbstractColliderComponent.h"

constinit TypeInfo AbstractColliderComponent::Type{
    describe<AbstractColliderComponent, OmbraEngine::ScriptBehaviour>("AbstractColliderComponent")};
