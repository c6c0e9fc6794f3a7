/*
 * Sets its node's pose in LateUpdate from a base node and a direction, which is the base's forward
 * or the line to another node. LateUpdate checks that the nodes it needs are there and active, and
 * look then does the placing.
 */
#include "world/camera/LookAndTransform.h"

#include "util/math/Stored.h"

using namespace OmbraEngine;

constinit TypeInfo LookAndTransform::Type{
    describe<LookAndTransform, LuaOmbraEventHandler>("LookAndTransform")};

std::span<const Field> LookAndTransform::fields() {
    using L = LookAndTransform;
    static constexpr Field all[]{
        stored<&L::isHorizontal>("m_isHorizontal"),
        stored<&L::baseObj>("m_baseObj"),
        stored<&L::isLookForward>("m_isLookForward"),
        stored<&L::lookAtObj>("m_lookAtObj"),
        stored<&L::transformMatrix>("m_transformMatrix"),
        stored<&L::onLookAtInvalidate>("m_onLookAtInvalidate"),
        stored<&L::transformChangeType>("m_TransformChangeType"),
    };
    return all;
}

void LookAndTransform::LateUpdate() {
    const auto isThere = [](const Weak<SceneNode>& node) { return node && node->activeInHierarchy(); };
    const bool valid = isThere(baseObj) && (isLookForward || isThere(lookAtObj));
    // The exchange keeps this frame's state and yields the last one, so the event comes on the
    // change to invalid, not in the frames after it, nor before the nodes were ever valid.
    const bool wasValid = std::exchange(m_lastFrame.valid, valid);
    if (valid)
        look();
    else if (wasValid && onLookAtInvalidate)
        onLookAtInvalidate->Invoke();
}

void LookAndTransform::look() {
    const Transform& base = *baseObj->transform();
    Vector3 forward = isLookForward ? base.forward() : lookAtObj->transform()->position() - base.position();
    Vector3 up = Vector3::up();
    if (isHorizontal) forward.y = 0;

    Transform& own = *transform();
    // Turning only, towards a node, skips the frame: the matrix isn't used, and the node faces
    // along the direction from the base.
    if (transformChangeType != turnOnly || isLookForward) {
        const Quaternion frame = Quaternion::LookRotation(forward);
        // The matrix applied to the origin gives its offset, which the frame then turns: (0, 0, 2)
        // puts the node 2 units ahead of the base.
        own.setPosition(base.position() + frame * transformMatrix.MultiplyPoint3x4({}));
        forward = frame * transformMatrix.MultiplyVector(Vector3::forward());
        up = frame * transformMatrix.MultiplyVector(Vector3::up());
    }
    // A zero direction gives no rotation, as when both nodes are at one place, so the old one
    // stays.
    if (forward != Vector3{}) own.setRotation(Quaternion::LookRotation(forward, up));
}
