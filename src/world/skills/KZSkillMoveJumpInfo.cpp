/*
 * Tells the type system the move record's name and its base.
 */
#include "world/skills/KZSkillMoveJumpInfo.h"

constinit TypeInfo KZSkillMoveJumpInfo::Type{describe<KZSkillMoveJumpInfo, Object>("KZSkillMoveJumpInfo")};
