/*
 * Gathers the physics classes and enums for scripts into one Module, built on the first call and
 * shared by all later ones.
 */
#include "bindings/engine/physics/module.h"

#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/SphereCollider.h"
#include "engine/physics/Terrain.h"
#include "engine/physics/TerrainCollider.h"
#include "engine/physics/TerrainData.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

// Declared here without a header, so a signature that differs from its definition is noticed only
// when linking.
ClassTable boxCollider();
ClassTable collider();
ClassTable meshCollider();
ClassTable physics();
ClassTable raycastHit();
ClassTable rigidBody();
ClassTable terrain();
ClassTable treeInstance();

// The types under storedOnly have no class table in the list above them; the module holds just the
// addresses of their Type objects. In TerrainRenderFlags the values are bits: Heightmap is 1,
// Trees follows as 2, and Details is 4.
const Module& enginePhysicsModule() {
    static const Module module{
        .classes{
            boxCollider(),
            collider(),
            meshCollider(),
            physics(),
            raycastHit(),
            rigidBody(),
            terrain(),
            treeInstance(),
        },
        .enums{
            {"OmbraEngine.DetailRenderMode", "Billboard VertexLit Grass"},
            enumeration<TerrainRenderFlags::Details>("OmbraEngine.TerrainRenderFlags",
                                                     "Heightmap=1 Trees Details=4"),
            enumeration<TriggerInteraction::Report>("OmbraEngine.TriggerInteraction", "Global Ignore Report"),
        },
        .storedOnly{
            &CapsuleCollider::Type,
            &PhysicsMaterial::Type,
            &SphereCollider::Type,
            &TerrainCollider::Type,
            &TerrainData::Type,
        },
    };
    return module;
}

} // namespace Bindings
