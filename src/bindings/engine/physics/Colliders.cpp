/*
 * Exposes ray casts, hit records and colliders to scripts. There are two ways to cast:
 * RayCastByVec asks the whole physics part and works on the Lua stack by hand, while RayCast asks
 * a single collider and fills a record that the caller passes in. The other functions only
 * describe which members of the engine's classes a script may read, write or call.
 */
#include "engine/Engine.h"
#include "engine/Transform.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "host/lua/Class.h"
#include "host/scene/BoxColliderExtension.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

// Arguments 1 and 2 are the vectors that make up the ray, 3 is a float and 4 an integer; further
// ones are ignored. A hit returns true and a table.
int RayCastByVec(lua_State* L) {
    if (lua_gettop(L) < 4) raiseWithTraceback(L, "RayCastByVec must be >= 4 params");
    const Ray ray{LuaValue<Vector3>::read(L, 1), LuaValue<Vector3>::read(L, 2)};
    const auto hit = enginePart<Physics>().Raycast(ray, LuaValue<Unchecked<float>>::read(L, 3),
                                                   LuaValue<Unchecked<int>>::read(L, 4).value);
    // A miss returns no values at all, so both variables of an assignment become nil and the first
    // still tests as false.
    if (!hit) return 0;
    lua_pushboolean(L, true);
    // The true is already on the stack, as results are returned in the order they were pushed. The
    // table has room for the five keys set below and no array part.
    lua_createtable(L, 0, 5);
    setKey(L, "barycentricCoordinate", hit->barycentricCoordinate);
    setKey(L, "collider", hit->collider);
    setKey(L, "distance", hit->distance);
    setKey(L, "normal", hit->normal);
    setKey(L, "point", hit->point);
    return 2;
}

bool RayCast(Collider& collider, const Ray& ray, float maxDistance, Out<RaycastHit>& record) {
    const std::optional<RaycastHit> hit = collider.RayCast(ray, maxDistance);
    // A miss overwrites the record with a default one, so a record used again doesn't show the hit
    // of an earlier cast.
    record.value = hit.value_or(RaycastHit());
    return hit.has_value();
}

} // namespace

ClassTable physics() { return Class<Physics>().raw<&RayCastByVec>("RayCastByVec", true); }

// Both textureCoordinate2 and secondTextureCoordinate read the same getter. The collider and
// triangleIndex can be read but not assigned.
ClassTable raycastHit() {
    return Class<RaycastHit>()
        .field<&RaycastHit::point>("point")
        .field<&RaycastHit::normal>("normal")
        .field<&RaycastHit::barycentricCoordinate>("barycentricCoordinate")
        .field<&RaycastHit::distance>("distance")
        .readOnlyField<&RaycastHit::triangleIndex>("triangleIndex")
        .property<&RaycastHit::textureCoordinate>("textureCoordinate")
        .property<&RaycastHit::textureCoordinate2>("textureCoordinate2")
        .property<&RaycastHit::textureCoordinate2>("secondTextureCoordinate")
        .property<&RaycastHit::lightmapCoordinate>("lightmapCoordinate")
        .readOnlyField<&RaycastHit::collider>("collider")
        .property<&RaycastHit::rigidBody>("rigidBody")
        .property<&RaycastHit::transform>("transform");
}

// RayCast is a free function here, and its first parameter takes the collider the script calls it
// on.
ClassTable collider() {
    return EngineClass<Collider>()
        .property<&Collider::enabled, &Collider::setEnabled>("enabled")
        .field<&Collider::isTrigger>("isTrigger")
        .field<&Collider::contactOffset>("contactOffset")
        .property<&Collider::attachedRigidBody>("attachedRigidBody")
        .property<&Collider::material, &Collider::setMaterial>("material")
        .field<&Collider::sharedMaterial>("sharedMaterial")
        .property<&Collider::bounds>("bounds")
        .method<&Collider::ClosestPointOnBounds>("ClosestPointOnBounds")
        .method<&Collider::ClosestPoint>("ClosestPoint")
        .method<&RayCast>("RayCast");
}

ClassTable boxCollider() {
    return EngineClass<BoxCollider>()
        .property<&BoxCollider::center, &BoxCollider::setCenter>("center")
        .property<&BoxCollider::size, &BoxCollider::setSize>("size")
        .method<&OmbraExtensions::BoxColliderExtension::Contains>("Contains");
}

// The mesh and the convex flag go through setters; the remaining values are assigned directly, and
// no collider code runs when they change.
ClassTable meshCollider() {
    return EngineClass<MeshCollider>()
        .property<&MeshCollider::sharedMesh, &MeshCollider::setSharedMesh>("sharedMesh")
        .property<&MeshCollider::convex, &MeshCollider::setConvex>("convex")
        .field<&MeshCollider::inflateMesh>("inflateMesh")
        .field<&MeshCollider::smoothSphereCollisions>("smoothSphereCollisions")
        .field<&MeshCollider::cookingOptions>("cookingOptions")
        .field<&MeshCollider::skinWidth>("skinWidth");
}

ClassTable rigidBody() { return EngineClass<RigidBody>(); }

} // namespace Bindings
