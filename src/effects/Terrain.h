#pragma once

#include "engine/Engine.h"
#include "engine/physics/Physics.h"
#include "host/scene/LayerDef.h"
#include "util/math/Ray.h"

// The first collider of the terrain's layer that lies straight below a place, within that distance.
inline std::optional<OmbraEngine::RaycastHit> castOntoTerrain(OmbraEngine::Vector3 from, float distance) {
    using namespace OmbraEngine;
    return enginePart<Physics>().Raycast({from, -Vector3::up()}, distance,
                                         1 << OmbraAssist::LayerDef::Terrain);
}
