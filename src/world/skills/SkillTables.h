#pragma once

#include "world/skills/KZSkill.h"
#include "world/skills/KZSkillGfx.h"
#include "world/skills/KZSubObjSkill.h"

#include <unordered_map>

// The records of the game's skill files, by their IDs.
struct SkillTables {
    // On any thread. False when an effect or the skill of a sub-object stands there twice; a file that is
    // missing or malformed throws. What was read until then stays.
    bool load();

    template <class Record> using Map = std::unordered_map<std::int32_t, Ref<Record>>;
    Map<KZSkill> SkillMap;
    Map<KZPerform> PerformMap;
    Map<KZSkillGfx> SkillGfxMap;
    Map<KZSubObjSkill> SubObjectSkillMap;
    Map<KZPerform> SubObjectPerformMap;

private:
    void loadSkills(const char* path);
    bool loadGfx(const char* path);
    bool loadSubObjectSkills(const char* path);
};
