/*
 * Tells the type system the effect record's name and its base.
 */
#include "world/skills/KZSkillGfx.h"

constinit TypeInfo KZSkillGfx::Type{describe<KZSkillGfx, Object>("KZSkillGfx")};
