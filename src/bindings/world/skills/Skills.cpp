/*
 * Describes the skill manager and its records to Lua: skills, their performs, effects and move
 * timings. Most records are plain fields that scripts fill in. Two things need code of their own:
 * setPerformList copies a Lua list into a skill, and fourGfxIds returns the effect ids of a
 * perform as separate values. Several members have another name in Lua, such as skillType,
 * performType and infoType, which are all called Type there.
 */
#include "host/lua/Class.h"
#include "world/skills/KZSkillManager.h"
#include "world/skills/KZSkillMoveJumpInfo.h"

using namespace LuaInterface;

namespace Bindings {

namespace {

// After a wrong entry the skill has those that came before it.
template <class Skill> void setPerformList(Skill& skill, lua_State* L) {
    // The new list replaces the old one and isn't added to it, so assigning an empty table leaves
    // the skill with no performs.
    skill.PerformList.clear();
    for (int i = 1, count = listLength(L, 2); i <= count; ++i) {
        lua_pushinteger(L, i);
        // Unlike a raw read, lua_gettable respects an __index metamethod on the list.
        lua_gettable(L, 2);
        skill.PerformList.push_back(argument<Ref<KZPerform>>(L, -1));
        // Takes the entry off again, so the stack doesn't grow with the length of the list.
        lua_pop(L, 1);
    }
}

// Gives a script the ids as four results, without a table. Ids after the fourth are left out: for
// 7, 8, 9, 10, 11 the script gets 7, 8, 9, 10.
int fourGfxIds(lua_State* L) {
    const std::vector<std::int32_t>& ids = LuaStatic::CheckObj<KZPerform>(L, 1)->SkillGfxIDs;
    // Must come before the reads below, since operator[] on a vector checks no bounds. The limit
    // is FxIDNum, but the message and the pushes are written for four, so a change to one means a
    // change to all.
    if (ids.size() < KZPerform::FxIDNum)
        throw ArgumentOutOfRangeException("SkillGfxIDs", "it has fewer than four");
    return pushAll(L, ids[0], ids[1], ids[2], ids[3]);
}

} // namespace

ClassTable kzSkillManager() {
    // The empty constructor lets a script make a manager without arguments; Init and InitAsync are
    // separate calls.
    return Class<KZSkillManager>()
        .method<&KZSkillManager::GetSkill>("GetSkill")
        .method<&KZSkillManager::GetPerform>("GetPerform")
        .method<&KZSkillManager::HasSkillGfx>("HasSkillGfx")
        .method<&KZSkillManager::GetSkillGfx>("GetSkillGfx")
        .method<&KZSkillManager::GetSubObjectSkill>("GetSubObjectSkill")
        .method<&KZSkillManager::GetSubObjectPerform>("GetSubObjectPerform")
        .method<&KZSkillManager::Init>("Init")
        .method<&KZSkillManager::InitAsync>("InitAsync")
        .constructor<>();
}

ClassTable kzSkill() {
    // PerformList is bound twice under one name: reads use the field, and writes go through
    // setPerformList. That function fills the list alone and leaves PerformCount as it was.
    return Class<KZSkill>()
        .field<&KZSkill::skillType>("Type")
        .field<&KZSkill::ID>("ID")
        .field<&KZSkill::Name>("Name")
        .readOnlyField<&KZSkill::PerformList>("PerformList")
        .writeOnlyProperty<&setPerformList<KZSkill>>("PerformList")
        .field<&KZSkill::PerformCount>("PerformCount")
        .method<&KZSkill::GetPerform>("GetPerform")
        .method<&KZSkill::GetPerformCount>("GetPerformCount");
}

ClassTable kzSubObjSkill() {
    // Shares setPerformList with KZSkill, which works because both classes have a PerformList of
    // the same kind of entry.
    return Class<KZSubObjSkill>()
        .field<&KZSubObjSkill::ID>("ID")
        .readOnlyField<&KZSubObjSkill::PerformList>("PerformList")
        .writeOnlyProperty<&setPerformList<KZSubObjSkill>>("PerformList");
}

ClassTable kzPerform() {
    // FxIDNum is a read-only constant for scripts. SkillGfxIDs gives the whole list, and
    // get_skill_gfx_ids the first four of it.
    return Class<KZPerform>()
        .readOnlyStaticField<&KZPerform::FxIDNum>("FxIDNum")
        .field<&KZPerform::performType>("Type")
        .field<&KZPerform::Type2>("Type2")
        .field<&KZPerform::ID>("ID")
        .field<&KZPerform::AnmName>("AnmName")
        .field<&KZPerform::SkillGfxIDs>("SkillGfxIDs")
        .field<&KZPerform::SkillSfxIDs>("SkillSfxIDs")
        .field<&KZPerform::AttackType>("AttackType")
        .field<&KZPerform::HitGfxID>("HitGfxID")
        .field<&KZPerform::HitSfxID>("HitSfxID")
        .field<&KZPerform::MoveType>("MoveType")
        .field<&KZPerform::MoveBeginTime>("MoveBeginTime")
        .field<&KZPerform::JumpRaiseTimeRatio>("JumpRaiseTimeRatio")
        .field<&KZPerform::JumpHeight>("JumpHeight")
        .raw<&fourGfxIds>("get_skill_gfx_ids");
}

ClassTable kzSkillGfx() {
    return Class<KZSkillGfx>()
        .field<&KZSkillGfx::ID>("ID")
        .field<&KZSkillGfx::FilePath>("FilePath")
        .field<&KZSkillGfx::BornTime>("BornTime")
        .field<&KZSkillGfx::RefBone>("RefBone")
        .field<&KZSkillGfx::Pos>("Pos")
        .field<&KZSkillGfx::Rot>("Rot")
        .field<&KZSkillGfx::RotToCastDir>("RotToCastDir")
        .field<&KZSkillGfx::AsChild>("AsChild")
        .field<&KZSkillGfx::SkillTargetPos>("SkillTargetPos")
        .field<&KZSkillGfx::AnmScope>("AnmScope")
        .field<&KZSkillGfx::GfxScale>("GfxScale")
        .field<&KZSkillGfx::PlayOnMount>("PlayOnMount")
        .field<&KZSkillGfx::GfxType>("GfxType")
        .field<&KZSkillGfx::useRaceScale>("useRaceScale")
        .field<&KZSkillGfx::useModelScale>("useModelScale");
}

ClassTable kzSkillMoveJumpInfo() {
    return Class<KZSkillMoveJumpInfo>()
        .field<&KZSkillMoveJumpInfo::infoType>("Type")
        .field<&KZSkillMoveJumpInfo::PerformIdx>("PerformIdx")
        .field<&KZSkillMoveJumpInfo::BeginTime>("BeginTime")
        .field<&KZSkillMoveJumpInfo::EndTime>("EndTime")
        .field<&KZSkillMoveJumpInfo::UpTimeRatio>("UpTimeRatio")
        .field<&KZSkillMoveJumpInfo::UpDisplace>("UpDisplace");
}

} // namespace Bindings
