/*
 * Describes the main camera and the smaller camera components to Lua: spring arm, follower, shake,
 * look-at and walking target. Each function returns a new table and shares nothing with the
 * others. Nearly all rows bind fields and methods directly; reading the camera's orbit is the
 * exception, because its C++ result is a struct and scripts receive three separate numbers.
 */
#include "host/lua/Class.h"
#include "world/camera/Follow.h"
#include "world/camera/LookAndTransform.h"
#include "world/camera/MainCamera.h"
#include "world/camera/ParameterizedCameraShake.h"
#include "world/camera/SpringArm.h"
#include "world/camera/WalkingTarget.h"

using namespace LuaInterface;

namespace Bindings {

namespace {

// All three numbers come from one CameraOrbit, so they belong to the same moment. Scripts depend
// on the order distance, yaw, pitch.
void getCameraParam(const MainCamera& camera, Out<float>& distance, Out<float>& yaw, Out<float>& pitch) {
    const CameraOrbit orbit = camera.GetCameraParam();
    distance.value = orbit.distance;
    yaw.value = orbit.yaw;
    pitch.value = orbit.pitch;
}

} // namespace

// Instance is static, so scripts can reach a camera without already holding one. LateTickCallbacks
// is read-only: a script can fetch it but not put another in its place. targetDistance has a
// getter and no setter, whereas the limits for distance, pitch and raw are plain fields, so
// assigning one runs no setter that could compare a minimum with its maximum.
ClassTable mainCamera() {
    using C = MainCamera;
    return Class<C>()
        .staticProperty<&C::Instance>("Instance")
        .field<&C::host>("host")
        .field<&C::CurCam>("CurCam")
        .field<&C::ControledCamObject>("ControledCamObject")
        .readOnlyField<&C::LateTickCallbacks>("LateTickCallbacks")
        .field<&C::enable>("enable")
        .field<&C::maxCameraDistance>("maxCameraDistance")
        .field<&C::minCameraDistance>("minCameraDistance")
        .field<&C::maxCameraPitch>("maxCameraPitch")
        .field<&C::minCameraPitch>("minCameraPitch")
        .field<&C::maxCameraRaw>("maxCameraRaw")
        .field<&C::minCameraRaw>("minCameraRaw")
        .field<&C::targetOffsetAngle>("targetOffsetAngle")
        .field<&C::maxOffsetAngle>("maxOffsetAngle")
        .field<&C::cgFollowMode>("cgFollowMode")
        .field<&C::firstPersonMode>("firstPersonMode")
        .field<&C::firstPersonOffset>("firstPersonOffset")
        .field<&C::firstPersonAngles>("firstPersonAngles")
        .field<&C::sphereCastRadius>("sphereCastRadius")
        .field<&C::collisionTweenSpeed>("collisionTweenSpeed")
        .property<&C::inManualCameraControl, &C::setInManualCameraControl>("inManualCameraControl")
        .property<&C::targetDistance>("targetDistance")
        .method<&C::AutoYaw>("AutoYaw")
        .method<&C::SetTargetHeightOffset>("SetTargetHeightOffset")
        .method<&C::LateTick>("LateTick")
        .method<&C::IsWorking>("IsWorking")
        .method<&C::LateTickInner>("LateTickInner")
        .method<&C::ManualAdjustCamera>("ManualAdjustCamera")
        .method<&C::SetCameraParam>("SetCameraParam")
        .method<&C::StartForceObserve>("StartForceObserve")
        .method<&C::StopForceObserve>("StopForceObserve")
        .method<&C::StartLockCamera>("StartLockCamera")
        .method<&C::StopLockCamera>("StopLockCamera")
        .method<&C::StartMoveCamera>("StartMoveCamera")
        .method<&C::StopMoveCamera>("StopMoveCamera")
        .method<&getCameraParam>("GetCameraParam");
}

// The strings are what scripts look up, so enableRotaionLag has to keep this spelling even if the
// C++ member is renamed.
ClassTable springArm() {
    return Class<SpringArm>()
        .field<&SpringArm::target>("target")
        .field<&SpringArm::offset>("offset")
        .field<&SpringArm::speed>("speed")
        .field<&SpringArm::maxLen>("maxLen")
        .field<&SpringArm::enableRotaionLag>("enableRotaionLag")
        .field<&SpringArm::angleSpeed>("angleSpeed");
}

ClassTable follow() { return Class<Follow>().field<&Follow::Target>("Target"); }

// Linear and random shake each have a start, a stop and a Raw stop, bound to separate members, so
// a script has to stop a shake with the call of its own kind.
ClassTable parameterizedCameraShake() {
    return Class<ParameterizedCameraShake>()
        .method<&ParameterizedCameraShake::StartLinearShake>("StartLinearShake")
        .method<&ParameterizedCameraShake::StopLinearShake>("StopLinearShake")
        .method<&ParameterizedCameraShake::StopLinearShakeRaw>("StopLinearShakeRaw")
        .method<&ParameterizedCameraShake::StartRandomShake>("StartRandomShake")
        .method<&ParameterizedCameraShake::StopRandomShake>("StopRandomShake")
        .method<&ParameterizedCameraShake::StopRandomShakeRaw>("StopRandomShakeRaw");
}

// Every row is a plain field, so an assignment from a script calls no setter of the class.
ClassTable lookAndTransform() {
    return Class<LookAndTransform>()
        .field<&LookAndTransform::isHorizontal>("isHorizontal")
        .field<&LookAndTransform::baseObj>("baseObj")
        .field<&LookAndTransform::isLookForward>("isLookForward")
        .field<&LookAndTransform::lookAtObj>("lookAtObj")
        .field<&LookAndTransform::transformMatrix>("transformMatrix")
        .field<&LookAndTransform::onLookAtInvalidate>("onLookAtInvalidate")
        .field<&LookAndTransform::transformChangeType>("transformChangeType");
}

// Offers data alone: three fields that scripts read and assign, and no methods.
ClassTable walkingTarget() {
    return Class<WalkingTarget>()
        .field<&WalkingTarget::cameraDistance>("cameraDistance")
        .field<&WalkingTarget::targetPosition>("targetPosition")
        .field<&WalkingTarget::referenceObj>("referenceObj");
}

} // namespace Bindings
