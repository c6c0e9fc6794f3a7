/*
 * Copies the main camera's position onto its node at each update, and moves nothing while there is
 * none.
 */
#include "environment/sky/SkyBoxBehavior.h"

#include "engine/Transform.h"
#include "engine/rendering/Camera.h"

using namespace OmbraEngine;

constinit TypeInfo SkyBoxBehavior::Type{describe<SkyBoxBehavior, ScriptBehaviour>("SkyBoxBehavior")};

void SkyBoxBehavior::Update() {
    if (const Camera* camera = Camera::main()) transform()->setPosition(camera->transform()->position());
}
