/*
 * Ties a collider's life to the tree that Physics searches. Enabling it starts the watch on its
 * node's moves and marks it stale, a change of shape marks it again, and disabling takes it out.
 * The tree itself is brought up to date by the next query. Questions to a single collider, such as
 * ClosestPoint(), compute its solid afresh and leave the tree alone.
 */
#include "engine/physics/Collider.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "util/object/Field.h"
#include "util/object/Message.h"

namespace OmbraEngine {

constinit TypeInfo PhysicsMaterial::Type{
    describe<PhysicsMaterial, EngineObject>("OmbraEngine.PhysicsMaterial")};
constexpr Message colliderMessages[]{message<&Collider::setEnabled>("set_enabled")};
constinit TypeInfo Collider::Type{describe<Collider, Component>("OmbraEngine.Collider", colliderMessages)};

std::span<const Field> Collider::fields() {
    static constexpr Field all[]{
        stored<&Collider::setEnabled>("enabled"),
        stored<&Collider::isTrigger>("isTrigger"),
        stored<&Collider::contactOffset>("contactOffset"),
        stored<&Collider::sharedMaterial>("sharedMaterial"),
    };
    return all;
}

bool Collider::enabled() const {
    checkAlive();
    return m_enabled;
}

void Collider::setEnabled(bool enabled) {
    checkAlive();
    m_enabled = enabled;
    refresh();
}

RigidBody* Collider::attachedRigidBody() const { return sceneNode()->GetComponentInParent<RigidBody>(true); }

Solid Collider::solid() const { return solidAt(transform()->position(), transform()->rotation()); }

Vector3 Collider::ClosestPoint(Vector3 point) const {
    // A solid without shape has no closest point; the point itself is the answer then.
    return solid().closestPoint(point, Physics::unlimited).value_or(point);
}

std::optional<RaycastHit> Collider::RayCast(const Ray& ray, float maxDistance) {
    const std::optional<Impact> impact = solid().castRay(ray, maxDistance);
    if (!impact || !isActiveAndEnabled()) return {};
    return RaycastHit{*impact, this};
}

void Collider::OnEnable() {
    transform()->addMoveWatcher();
    reshaped();
}

void Collider::OnDisable() {
    // The tree and the stale list hold plain pointers to the collider, so it must leave both here.
    enginePart<Physics>().remove(*this);
    transform()->removeMoveWatcher();
}

void Collider::reshaped() {
    // An inactive collider must stay off the stale list, or the next query would put it into the
    // tree.
    if (isActiveAndEnabled()) enginePart<Physics>().markStale(*this);
}

void Collider::letGo() { sharedMaterial = nullptr; }

void CenteredCollider::setCenter(Vector3 center) {
    m_center = center;
    reshaped();
}

} // namespace OmbraEngine
