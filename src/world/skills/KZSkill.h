#pragma once

#include "world/skills/KZPerform.h"

enum class e_Skill_Type { Client = 1, Server = 3, Mix };

// A skill and its stages, which it may share with others.
class KZSkill final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    std::int32_t ID = 0;
    e_Skill_Type skillType{};
    std::optional<std::string> Name;
    std::vector<Ref<KZPerform>> PerformList;
    std::int32_t PerformCount = 0; // as it was loaded

    KZPerform* GetPerform(int iPerformIdx) const; // from 0; null, and a line in the log, outside of the list
    int GetPerformCount() const { return int(PerformList.size()); }
};
