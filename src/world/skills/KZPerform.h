/*
 * Holds the data of one skill stage, with the enums that its numbers are cast to. The loader in
 * SkillTables.cpp fills a record from XML attributes, and skills then share it through Ref, so a
 * change to it shows in each skill that lists it.
 */
#pragma once

#include "util/object/TypeInfo.h"

#include <optional>
#include <vector>

// clang-format off
enum class e_Perform_Type { Cancelable = 1, Root, Verbose };
// Numbers from the skill files are cast to this. An entry without a number follows the one before:
// PerformChannel is 12, MoveDodgeBreak 412.
enum class e_Perform_Type2 {
    Pray, Perform, Interval, Cycle, MovableCycle, PerformCharge = 11, PerformChannel, CycleMash = 31,
    MovableCharge = 41, MovablePerform, StandHurtBreakCharge = 111, StandDodgeBreakCharge,
    MoveHurtBreakCharge = 411, MoveDodgeBreak
};
enum class SkillMoveType { NONE, MOVE, JUMP };
// Counts up from 0: MONSTER is 11 and COUNT 32. An entry put in between would shift the later ones
// against the files.
enum class EXP_ATTACK_TYPE {
    EXPATKTYPE_NEWBIE,
    EXPATKTYPE_SCHOOL_1, EXPATKTYPE_SCHOOL_2, EXPATKTYPE_SCHOOL_3, EXPATKTYPE_SCHOOL_4, EXPATKTYPE_SCHOOL_5,
    EXPATKTYPE_SCHOOL_6, EXPATKTYPE_SCHOOL_7, EXPATKTYPE_SCHOOL_8, EXPATKTYPE_SCHOOL_9, EXPATKTYPE_SCHOOL_10,
    EXPATKTYPE_MONSTER,
    EXPATKTYPE_METAL_SHARP, EXPATKTYPE_METAL_BLUNT, EXPATKTYPE_METAL_KEEN, EXPATKTYPE_METAL_SOFT,
    EXPATKTYPE_WOOD_SHARP, EXPATKTYPE_WOOD_BLUNT, EXPATKTYPE_WOOD_KEEN, EXPATKTYPE_WOOD_SOFT,
    EXPATKTYPE_STONE_SHARP, EXPATKTYPE_STONE_BLUNT, EXPATKTYPE_STONE_KEEN, EXPATKTYPE_STONE_SOFT,
    EXPATKTYPE_FLESH_SHARP, EXPATKTYPE_FLESH_BLUNT, EXPATKTYPE_FLESH_KEEN, EXPATKTYPE_FLESH_SOFT,
    EXPATKTYPE_UNUSED_3, EXPATKTYPE_UNUSED_2, EXPATKTYPE_UNUSED_1, EXPATKTYPE_UNUSED_0,
    EXPATKTYPE_COUNT,
    EXPATKTYPE_FORCE_INT = 2147483647
};
// clang-format on

// One stage of a skill: its animation, effects and sounds, and how it moves its caster.
class KZPerform final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static constexpr int FxIDNum = 4;

    std::int32_t ID = 0;
    e_Perform_Type performType{};
    e_Perform_Type2 Type2{};
    std::optional<std::string> AnmName;
    // The second list copies the first, four zeros, so it has to be declared after it. The loader
    // writes to the slots by index and relies on that size.
    std::vector<std::int32_t> SkillGfxIDs = std::vector<std::int32_t>(FxIDNum), SkillSfxIDs = SkillGfxIDs;
    EXP_ATTACK_TYPE AttackType{};
    std::int32_t HitGfxID = 0, HitSfxID = 0;
    SkillMoveType MoveType{};
    float MoveBeginTime = 0, JumpRaiseTimeRatio = 0, JumpHeight = 0;
};
