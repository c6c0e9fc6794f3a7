/*
 * Leads from a hit back to the body, node and texture coordinates it belongs to. The answers are
 * looked up through the collider at the time of the call, so they follow later changes to it.
 */
#include "engine/physics/RaycastHit.h"

#include "engine/physics/MeshCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/rendering/Renderer.h"

namespace OmbraEngine {

constinit TypeInfo RaycastHit::Type{describeValue<RaycastHit>("OmbraEngine.RaycastHit")};

namespace {

Vector2 coordinateOf(const RaycastHit& hit, MeshCollider::Channel channel) {
    const auto* mesh = as<MeshCollider>(hit.collider.get());
    return mesh ? mesh->textureCoordinate(channel, hit.triangleIndex, hit.barycentricCoordinate) : Vector2{};
}

} // namespace

RigidBody* RaycastHit::rigidBody() const { return collider ? collider->attachedRigidBody() : nullptr; }

Transform* RaycastHit::transform() const {
    if (const RigidBody* body = rigidBody()) return body->transform();
    return collider ? collider->transform() : nullptr;
}

Vector2 RaycastHit::textureCoordinate() const { return coordinateOf(*this, MeshCollider::Channel::First); }
Vector2 RaycastHit::textureCoordinate2() const { return coordinateOf(*this, MeshCollider::Channel::Second); }

Vector2 RaycastHit::lightmapCoordinate() const {
    if (!collider || triangleIndex < 0) return {};
    const Renderer* renderer = collider->sceneNode()->GetComponent<Renderer>();
    // x and y scale, z and w shift; the fallback changes nothing. With {0.5, 0.5, 0.25, 0}, the
    // coordinate (0.5, 1) becomes (0.5 * 0.5 + 0.25, 1 * 0.5 + 0) = (0.5, 0.5).
    const Vector4 place = renderer ? renderer->lightmapScaleOffset : Vector4{1, 1, 0, 0};
    return scaled(textureCoordinate2(), {place.x, place.y}) + Vector2{place.z, place.w};
}

} // namespace OmbraEngine
