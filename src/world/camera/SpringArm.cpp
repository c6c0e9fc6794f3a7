/*
 * Places its node at the target's offset once at the start, then after each frame moves it a share
 * of the remaining way and shortens what is left to the leash. Without a target the node stays
 * where it is.
 */
#include "world/camera/SpringArm.h"

#include "engine/Engine.h"
#include "host/scene/KZOmbraHelper.h"
#include "util/math/Stored.h"

using namespace OmbraEngine;

constinit TypeInfo SpringArm::Type{describe<SpringArm, ScriptBehaviour>("SpringArm")};

std::span<const Field> SpringArm::fields() {
    static constexpr Field all[]{
        stored<&SpringArm::target>("target"),
        stored<&SpringArm::offset>("offset"),
        stored<&SpringArm::speed>("speed"),
        stored<&SpringArm::maxLen>("maxLen"),
        stored<&SpringArm::enableRotaionLag>("enableRotaionLag"),
        stored<&SpringArm::angleSpeed>("angleSpeed"),
    };
    return all;
}

Vector3 SpringArm::placeOfRest() const {
    // The offset is converted through the target's node, so the place of rest swings round as the
    // target turns.
    return target->position() + KZOmbraHelper::ConvertToGlobalVector(target->sceneNode(), offset);
}

void SpringArm::Start() {
    if (target) transform()->SetPositionAndRotation(placeOfRest(), target->rotation());
}

void SpringArm::LateUpdate() {
    if (!target) return;
    const float dt = Engine::current().time.deltaTime;
    Transform& own = *transform();
    const Vector3 goal = placeOfRest();
    Vector3 position = lerp(own.position(), goal, dt * speed);
    // Measured after the step: from 20 away, 6% leaves 18.8, and a leash of 5 then puts the node 5
    // from its goal, on the same side.
    if (distanceBetween(position, goal) > maxLen) position = goal + (position - goal).normalized() * maxLen;
    own.setPosition(position);
    if (enableRotaionLag)
        own.setRotation(Quaternion::Lerp(own.rotation(), target->rotation(), dt * angleSpeed));
}
