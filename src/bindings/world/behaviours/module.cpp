/*
 * Gathers the behaviour tables and two enumerations into one module description, which is created
 * on the first call and shared by all later ones.
 */
#include "bindings/world/behaviours/module.h"

#include "world/objects/KZBehavior.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable kzAutoMoveBehavior();
ClassTable kzAvatarMoveBehavior();
ClassTable kzBehavior();
ClassTable kzFlyBehavior();
ClassTable kzMoveBehavior();
ClassTable kzSkillJumpBehavior();
ClassTable kzSkillMoveBehavior();
ClassTable kzSubObjectMove();
ClassTable kzTurnBehavior();

// Each enumeration pairs a C++ enumerator, whose type is the enum, with a text of the names for
// scripts. Invalid carries its value -1 in that text, so renaming or renumbering an enumerator
// means changing the text as well.
const Module& worldBehavioursModule() {
    static const Module module{
        .classes{
            kzAutoMoveBehavior(),
            kzAvatarMoveBehavior(),
            kzBehavior(),
            kzFlyBehavior(),
            kzMoveBehavior(),
            kzSkillJumpBehavior(),
            kzSkillMoveBehavior(),
            kzSubObjectMove(),
            kzTurnBehavior(),
        },
        .enums{
            enumeration<BehaviorFinishState::Clear>("BehaviorFinishState", "Cancel Success Clear"),
            enumeration<BehaviorType::Invalid>(
                "BehaviorType", "Move AvatarMove Turn SkillJump SkillMove Fly AutoMove NumType Invalid=-1"),
        },
    };
    return module;
}

} // namespace Bindings
