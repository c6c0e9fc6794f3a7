/*
 * Each Update puts the node at its destination, or nearer along the line of view when that lies
 * too deep in the picture; without a main camera and its lens it stays put.
 */
#include "world/camera/WalkingTarget.h"

#include "host/scene/KZOmbraHelper.h"
#include "util/math/Stored.h"
#include "world/camera/MainCamera.h"

using namespace OmbraEngine;

constinit TypeInfo WalkingTarget::Type{describe<WalkingTarget, ScriptBehaviour>("WalkingTarget")};

std::span<const Field> WalkingTarget::fields() {
    static constexpr Field all[]{
        stored<&WalkingTarget::cameraDistance>("cameraDistance"),
        stored<&WalkingTarget::targetPosition>("targetPosition"),
        stored<&WalkingTarget::referenceObj>("referenceObj"),
    };
    return all;
}

void WalkingTarget::Update() {
    const MainCamera* camera = MainCamera::Instance();
    if (!camera || !camera->CurCam) return;
    const Transform& eye = *camera->CurCam->transform();
    const Vector3 place = KZOmbraHelper::ConvertToGlobalPos(referenceObj.get(), targetPosition);
    const Vector3 seen = eye.InverseTransformPoint(place);
    // Depth counts, not distance, so a place behind the camera stays as it is. The test for 0
    // guards the division when cameraDistance is negative.
    const bool tooFar = seen.z > cameraDistance && seen.z != 0;
    // Scaling all three parts keeps the spot on the screen: (4, 0, 30) at a limit of 15 becomes
    // (2, 0, 15).
    transform()->setPosition(tooFar ? eye.TransformPoint(seen * (cameraDistance / seen.z)) : place);
}
