/*
 * Gets a skill's stage by its place in the list.
 */
#include "world/skills/KZSkill.h"

#include "engine/Log.h"

#include <fmt/format.h>

constinit TypeInfo KZSkill::Type{describe<KZSkill, Object>("KZSkill")};

// Checks against the list itself and not against PerformCount, so the index fits whatever that
// field says.
KZPerform* KZSkill::GetPerform(int iPerformIdx) const {
    if (iPerformIdx >= 0 && iPerformIdx < GetPerformCount())
        return PerformList[std::size_t(iPerformIdx)].get();
    OmbraEngine::Log::info(
        fmt::format("Failed to get perform, skill ID: {}, perform index: {}", ID, iPerformIdx));
    return nullptr;
}
