/*
 * Describes the events of a drama to Lua, both the WDE ones and the CGLua ones. Each function
 * builds the ClassTable of one event class, and worldDramaModule() lists them all. The two move
 * events have the same members, so both tables come from the moveEvent template.
 */
#include "host/lua/Class.h"
#include "world/drama/CGLuaEventChangeSkyboxFog.h"
#include "world/drama/CGLuaEventMove.h"
#include "world/drama/CGLuaEventPlayAni.h"
#include "world/drama/CGLuaEventPlayOther.h"
#include "world/drama/CGLuaEventScale.h"
#include "world/drama/CGLuaEventScreenTint.h"
#include "world/drama/CGLuaEventShake.h"
#include "world/drama/WEventMove.h"
#include "world/drama/WEventPlayOther.h"

using namespace LuaInterface;

namespace Bindings {

namespace {

// Works for any M that has all the members named here; a class that lacks one fails to compile.
// The word template before each call is required because the type of Class<M>() depends on M, and
// without it the compiler would read the < as a comparison. The getter percent is known to scripts
// as mPercent.
template <class M> ClassTable moveEvent() {
    return Class<M>()
        .template field<&M::mTarget>("mTarget")
        .template field<&M::mDriver>("mDriver")
        .reflectOnly()
        .template field<&M::mPath>("mPath")
        .template field<&M::mDirType>("mDirType")
        .template field<&M::isCameraPosAdded>("isCameraPosAdded")
        .template property<&M::percent>("mPercent")
        .template method<&M::BeginMove>("BeginMove");
}

} // namespace

ClassTable wEvent() {
    using E = WDE::WEvent;
    // Status is a getter and setter pair, so an assignment from Lua runs setStatus, whereas
    // mDelayTime is written directly.
    return Class<E>()
        .method<&E::Finish>("Finish")
        .reflectOnly()
        .field<&E::mDelayTime>("mDelayTime")
        .property<&E::Status, &E::setStatus>("Status")
        .method<&E::GetEventType>("GetEventType")
        .method<&E::IsFinish>("IsFinish")
        .method<&E::IsAllFinish>("IsAllFinish")
        .method<&E::GetAllChildCount>("GetAllChildCount");
}

ClassTable wEventMove() { return moveEvent<WDE::WEventMove>(); }

ClassTable wEventPlayOther() {
    using O = WDE::WEventPlayOther;
    return Class<O>().reflectOnly().field<&O::eventObj>("eventObj");
}

// Registers the class without naming a member.
ClassTable cgLuaEvent() { return Class<CGLuaEvent>(); }

ClassTable cgLuaEventChangeSkyboxFog() {
    using S = CGLuaEventChangeSkyboxFog;
    // Both values are set through setters, so assigning them from Lua runs C++ code and does more
    // than fill a field.
    return Class<S>()
        .property<&S::targetSkyboxFog, &S::setTargetSkyboxFog>("targetSkyboxFog")
        .property<&S::hasTransition, &S::setHasTransition>("hasTransition")
        .method<&S::GetEventType>("GetEventType");
}

ClassTable cgLuaEventMove() { return moveEvent<CGLuaEventMove>(); }

ClassTable cgLuaEventPlayAni() {
    return Class<CGLuaEventPlayAni>().method<&CGLuaEventPlayAni::SetEndTime>("SetEndTime");
}

ClassTable cgLuaEventPlayOther() {
    return Class<CGLuaEventPlayOther>().method<&CGLuaEventPlayOther::SetEvent>("SetEvent");
}

ClassTable cgLuaEventScale() {
    using S = CGLuaEventScale;
    return Class<S>().method<&S::GetEventType>("GetEventType").method<&S::Scale>("Scale");
}

ClassTable cgLuaEventScreenTint() {
    return Class<CGLuaEventScreenTint>().method<&CGLuaEventScreenTint::SetSpriteImage>("SetSpriteImage");
}

ClassTable cgLuaEventShake() { return Class<CGLuaEventShake>().method<&CGLuaEventShake::Shake>("Shake"); }

} // namespace Bindings
