/*
 * Describes the behaviours that move and turn objects to Lua: a general table for KZBehavior and
 * one for each concrete kind. Most of the concrete tables offer SetData to supply the movement and
 * Tick to advance it. KZAvatarMoveBehavior is special, since its settings and several of its
 * methods belong to the controller it holds, and the helpers here lead there.
 */
#include "bindings/Via.h"
#include "host/lua/Class.h"
#include "world/behaviours/KZAutoMoveBehavior.h"
#include "world/behaviours/KZAvatarMoveBehavior.h"
#include "world/behaviours/KZFlyBehavior.h"
#include "world/behaviours/KZMoveBehavior.h"
#include "world/behaviours/KZSkillJumpBehavior.h"
#include "world/behaviours/KZSkillMoveBehavior.h"
#include "world/behaviours/KZSubObjectMove.h"
#include "world/behaviours/KZTurnBehavior.h"

using namespace LuaInterface;

namespace Bindings {

namespace {

using Playback = KZBufferedMoveController;

// Returns a reference, so a method reached through via acts on the behaviour's own controller and
// not on a copy.
Playback& playbackOf(KZAvatarMoveBehavior& behavior) { return behavior.controller; }
// The field is a template argument, so each setting has its own getter with the plain signature a
// property needs: setting<&Playback::Gravity> reads behavior.controller.Gravity.
template <float Playback::*Setting> float setting(KZAvatarMoveBehavior& behavior) {
    return behavior.controller.*Setting;
}
// Stores the value as given, with no range check. A property row must name the same field here and
// in setting, or it would read one setting and write another.
template <float Playback::*Setting> void setSetting(KZAvatarMoveBehavior& behavior, float value) {
    behavior.controller.*Setting = value;
}

} // namespace

// KZObj and IsValid can be read and assigned. Type and OnFinish have getters alone; the callback
// has methods for setting, clearing and calling it.
ClassTable kzBehavior() {
    return Class<KZBehavior>()
        .property<&KZBehavior::KZObj, &KZBehavior::setKZObj>("KZObj")
        .property<&KZBehavior::behaviorType>("Type")
        .property<&KZBehavior::OnFinish>("OnFinish")
        .property<&KZBehavior::IsValid, &KZBehavior::setIsValid>("IsValid")
        .method<&KZBehavior::SetOnFinishCallback>("SetOnFinishCallback")
        .method<&KZBehavior::ClearOnFinishCallback>("ClearOnFinishCallback")
        .method<&KZBehavior::CallOnFinishCallback>("CallOnFinishCallback")
        .method<&KZBehavior::Tick>("Tick")
        .method<&KZBehavior::OnAdded>("OnAdded")
        .method<&KZBehavior::OnRemoved>("OnRemoved")
        .method<&KZBehavior::OnAnimationModelChange>("OnAnimationModelChange");
}

// KZObj is bound with a setter and no getter in this table; the row with both halves is in the
// KZBehavior table.
ClassTable kzMoveBehavior() {
    return Class<KZMoveBehavior>()
        .writeOnlyProperty<&KZMoveBehavior::setKZObj>("KZObj")
        .method<&KZMoveBehavior::SetData>("SetData")
        .method<&KZMoveBehavior::Tick>("Tick");
}

// JumpSpeed, Gravity, TurnSpeed and TurnAccelTime appear as properties of the behaviour although
// they are fields of the controller; via does the same for the four methods from IsJumping to
// GetUsetimeInQueue. The last three methods are called on the behaviour itself.
ClassTable kzAvatarMoveBehavior() {
    return Class<KZAvatarMoveBehavior>()
        .property<&setting<&Playback::JumpSpeed>, &setSetting<&Playback::JumpSpeed>>("JumpSpeed")
        .property<&setting<&Playback::Gravity>, &setSetting<&Playback::Gravity>>("Gravity")
        .property<&setting<&Playback::TurnSpeed>, &setSetting<&Playback::TurnSpeed>>("TurnSpeed")
        .property<&setting<&Playback::TurnAccelTime>, &setSetting<&Playback::TurnAccelTime>>("TurnAccelTime")
        .writeOnlyProperty<&KZAvatarMoveBehavior::setKZObj>("KZObj")
        .method<via<&playbackOf, &Playback::IsJumping>>("IsJumping")
        .method<via<&playbackOf, &Playback::OnMove>>("OnMove")
        .method<via<&playbackOf, &Playback::OnTurn>>("OnTurn")
        .method<via<&playbackOf, &Playback::GetUsetimeInQueue>>("GetUsetimeInQueue")
        .method<&KZAvatarMoveBehavior::Tick>("Tick")
        .method<&KZAvatarMoveBehavior::OnRemoved>("OnRemoved")
        .method<&KZAvatarMoveBehavior::OnAnimationModelChange>("OnAnimationModelChange");
}

// The version flag is static and read-only, so scripts can test it without an instance but not
// change it.
ClassTable kzTurnBehavior() {
    return Class<KZTurnBehavior>()
        .readOnlyStaticField<&KZTurnBehavior::versionFlag_supportLocalDir>("versionFlag_supportLocalDir")
        .method<&KZTurnBehavior::SetData>("SetData")
        .method<&KZTurnBehavior::Tick>("Tick");
}

ClassTable kzSkillJumpBehavior() {
    return Class<KZSkillJumpBehavior>()
        .method<&KZSkillJumpBehavior::SetData>("SetData")
        .method<&KZSkillJumpBehavior::Tick>("Tick")
        .method<&KZSkillJumpBehavior::ChangeTargetPos>("ChangeTargetPos");
}

// This table and the skill jump's are the two that offer ChangeTargetPos; among the concrete
// behaviours it is also the one that lists OnAdded.
ClassTable kzSkillMoveBehavior() {
    return Class<KZSkillMoveBehavior>()
        .writeOnlyProperty<&KZSkillMoveBehavior::setKZObj>("KZObj")
        .method<&KZSkillMoveBehavior::SetData>("SetData")
        .method<&KZSkillMoveBehavior::ChangeTargetPos>("ChangeTargetPos")
        .method<&KZSkillMoveBehavior::Tick>("Tick")
        .method<&KZSkillMoveBehavior::OnAdded>("OnAdded")
        .method<&KZSkillMoveBehavior::OnRemoved>("OnRemoved");
}

ClassTable kzFlyBehavior() {
    return Class<KZFlyBehavior>()
        .writeOnlyProperty<&KZFlyBehavior::setKZObj>("KZObj")
        .method<&KZFlyBehavior::SetData>("SetData")
        .method<&KZFlyBehavior::Tick>("Tick")
        .method<&KZFlyBehavior::OnRemoved>("OnRemoved");
}

ClassTable kzAutoMoveBehavior() {
    return Class<KZAutoMoveBehavior>()
        .writeOnlyProperty<&KZAutoMoveBehavior::setKZObj>("KZObj")
        .method<&KZAutoMoveBehavior::SetData>("SetData")
        .method<&KZAutoMoveBehavior::Tick>("Tick")
        .method<&KZAutoMoveBehavior::OnAnimationModelChange>("OnAnimationModelChange");
}

ClassTable kzSubObjectMove() { return Class<KZSubObjectMove>().method<&KZSubObjectMove::OnMove>("OnMove"); }

} // namespace Bindings
