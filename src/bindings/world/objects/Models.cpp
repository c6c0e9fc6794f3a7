/*
 * Describes to Lua the components that configure a character's model, turn its body and handle a
 * return click, along with DynamicObj. Each function returns one ClassTable, and
 * worldObjectsModule() lists them. A field is read and written in place, while a property goes
 * through C++ accessors.
 */
#include "host/lua/Class.h"
#include "world/objects/AnimatorMovementEnhance.h"
#include "world/objects/DynamicObj.h"
#include "world/objects/KZModelConfig.h"
#include "world/objects/KZReturnComponent.h"
#include "world/objects/ModelParam.h"

using namespace LuaInterface;

namespace Bindings {

// WarnDestroy is the one value here with a setter. Assigning MoveSpeedConfig only stores it;
// SetupAnimationSpeed is a separate call.
ClassTable kzModelConfig() {
    return Class<KZModelConfig>()
        .property<&KZModelConfig::WarnDestroy, &KZModelConfig::setWarnDestroy>("WarnDestroy")
        .field<&KZModelConfig::IsPlayerModel>("IsPlayerModel")
        .field<&KZModelConfig::IsHostModel>("IsHostModel")
        .field<&KZModelConfig::MoveSpeedConfig>("MoveSpeedConfig")
        .field<&KZModelConfig::InitialShadowEnabled>("InitialShadowEnabled")
        .method<&KZModelConfig::SetupAnimationSpeed>("SetupAnimationSpeed");
}

// All of these are plain fields, so a write from Lua changes the stored value and runs no setter.
ClassTable modelParam() {
    return Class<ModelParam>()
        .field<&ModelParam::PreScale>("PreScale")
        .field<&ModelParam::SimpleShadowExtraScaleX>("SimpleShadowExtraScaleX")
        .field<&ModelParam::SimpleShadowExtraScaleZ>("SimpleShadowExtraScaleZ")
        .field<&ModelParam::InvisibleModel>("InvisibleModel")
        .field<&ModelParam::SwimHeight>("SwimHeight")
        .field<&ModelParam::NoRaceScaleMount>("NoRaceScaleMount");
}

// The two version flags are static and read-only: scripts can test them without an object but
// can't change them. FunctionEnabled and PassengerMode have setters, so assigning them runs C++
// code, whereas ForceIsMoving and ForbidAutoSetRotation are simply stored.
ClassTable animatorMovementEnhance() {
    using Enhance = AvatarControl::AnimatorMovementEnhance;
    return Class<Enhance>()
        .readOnlyStaticField<&Enhance::versionFlag_supportStopAutoSetRotation>(
            "versionFlag_supportStopAutoSetRotation")
        .readOnlyStaticField<&Enhance::versionFlag_supportPassengerMode>("versionFlag_supportPassengerMode")
        .property<&Enhance::FunctionEnabled, &Enhance::setFunctionEnabled>("FunctionEnabled")
        .field<&Enhance::TurnBodyNodes>("TurnBodyNodes")
        .field<&Enhance::WholeBodyAnimation>("WholeBodyAnimation")
        .field<&Enhance::ForceIsMoving>("ForceIsMoving")
        .field<&Enhance::ForbidAutoSetRotation>("ForbidAutoSetRotation")
        .property<&Enhance::PassengerMode, &Enhance::setPassengerMode>("PassengerMode")
        .method<&Enhance::ResetToNeutral>("ResetToNeutral")
        .method<&Enhance::ResetToNeutralAndDisable>("ResetToNeutralAndDisable")
        .method<&Enhance::Enable>("Enable")
        .method<&Enhance::SetDestFaceDir>("SetDestFaceDir")
        .method<&Enhance::SetDestFaceAngle>("SetDestFaceAngle")
        .method<&Enhance::GetDestFaceAngle>("GetDestFaceAngle")
        .method<&Enhance::GetCurrentAngle>("GetCurrentAngle");
}

// Assigning TargetPanelName or TargetObjName stores the value and starts no search, since they are
// bound as fields; FindTargetObj is a call of its own.
ClassTable kzReturnComponent() {
    return Class<KZReturnComponent>()
        .field<&KZReturnComponent::nType>("nType")
        .field<&KZReturnComponent::TargetObj>("TargetObj")
        .field<&KZReturnComponent::TargetPanelName>("TargetPanelName")
        .field<&KZReturnComponent::TargetObjName>("TargetObjName")
        .field<&KZReturnComponent::nPriority>("nPriority")
        .method<&KZReturnComponent::FindTargetObj>("FindTargetObj")
        .method<&KZReturnComponent::InvokeClick>("InvokeClick");
}

// Makes the type known to Lua with no members listed.
ClassTable dynamicObj() { return Class<DynamicObj>(); }

} // namespace Bindings
