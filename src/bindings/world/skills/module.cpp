/*
 * Lists the six classes of Skills.cpp in one module. It is built on the first call, and the same
 * object is returned from then on.
 */
#include "bindings/world/skills/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable kzPerform();
ClassTable kzSkill();
ClassTable kzSkillGfx();
ClassTable kzSkillManager();
ClassTable kzSkillMoveJumpInfo();
ClassTable kzSubObjSkill();

const Module& worldSkillsModule() {
    static const Module module{
        .classes{
            kzPerform(),
            kzSkill(),
            kzSkillGfx(),
            kzSkillManager(),
            kzSkillMoveJumpInfo(),
            kzSubObjSkill(),
        },
    };
    return module;
}

} // namespace Bindings
