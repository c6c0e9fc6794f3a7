#pragma once

#include "world/skills/KZPerform.h"

// The skill of something summoned or thrown. Its stages have two effects: one at the start, and its own.
class KZSubObjSkill final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    std::int32_t ID = 0;
    std::vector<Ref<KZPerform>> PerformList;
};
