#pragma once

#include "util/math/Vector.h"
#include "util/object/TypeInfo.h"

#include <optional>

// Which effect a skill plays, when and where. What the fields mean is up to the scripts.
class KZSkillGfx final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    std::int32_t ID = 0, GfxType = 0;
    std::optional<std::string> FilePath, RefBone;
    float BornTime = 0, GfxScale = 0;
    OmbraEngine::Vector3 Pos, Rot;
    bool RotToCastDir = false, AsChild = false, SkillTargetPos = false, AnmScope = false, PlayOnMount = false;
    bool useRaceScale = false, useModelScale = false;
};
