#pragma once

#include "util/object/TypeInfo.h"

enum class e_SkillMoveJumpInfo_Type { Any, Move, Jump };

// One move or jump within a skill. Only scripts make and read these.
class KZSkillMoveJumpInfo final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    e_SkillMoveJumpInfo_Type infoType{};
    std::int32_t PerformIdx = 0;
    float BeginTime = 0, EndTime = 0, UpTimeRatio = 0, UpDisplace = 0;
};
