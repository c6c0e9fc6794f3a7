/*
 * Tells the type system this skill record's name and its base.
 */
#include "world/skills/KZSubObjSkill.h"

constinit TypeInfo KZSubObjSkill::Type{describe<KZSubObjSkill, Object>("KZSubObjSkill")};
