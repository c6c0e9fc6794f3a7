/*
 * Moves the node in each step by the share of the remaining way that the step has in the remaining
 * time, so that a moving destination is still reached on time.
 */
#include "world/motors/LinearMotor.h"

using namespace OmbraEngine;

constinit TypeInfo LinearMotor::Type{describe<LinearMotor, Motor>("LinearMotor")};

void LinearMotor::OnMove(float normalizedDeltaTime, float normalizedTime) {
    Transform& body = *transform();
    const Vector3 position = body.position(), target = GetDestPos();
    // With a step of 0.1 that ends at 0.6, 0.5 was left before it, so the share is 0.2. At the end
    // it is 1.
    const float share = normalizedDeltaTime / (normalizedDeltaTime + (1 - normalizedTime)); // of what is left
    body.setPosition(lerp(position, target, share));
    // On arrival there is no direction left to look in, so the last one stays.
    if (share < 1 && position != target) body.LookAt(target, Vector3::up());
}
