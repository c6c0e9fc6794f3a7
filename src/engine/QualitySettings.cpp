#include "engine/QualitySettings.h"

#include "engine/EngineObject.h"
#include "util/Exceptions.h"

#include <algorithm>

namespace OmbraEngine {

constinit TypeInfo QualitySettings::Type{
    {.fullName = "OmbraEngine.QualitySettings", .base = &EngineObject::Type}};

QualitySettings::QualitySettings()
    : m_levels{{
          {.name = "Low",
           .pixelLightCount = 0,
           .shadows = 0,
           .shadowResolution = 0,
           .shadowCascades = 1,
           .shadowDistance = 20},
          {.name = "Medium",
           .pixelLightCount = 2,
           .shadows = 1,
           .shadowResolution = 1,
           .shadowCascades = 2,
           .shadowDistance = 60},
          {.name = "High"},
      }} {}

std::vector<std::string> QualitySettings::names() const {
    std::vector<std::string> all;
    for (const QualityLevel& level : m_levels) all.push_back(level.name);
    return all;
}

void QualitySettings::SetQualityLevel(int index) {
    if (index < 0 || index >= levelCount)
        throw ArgumentOutOfRangeException("index", "there is no quality level " + std::to_string(index));
    m_level = index;
}

void QualitySettings::IncreaseLevel() { m_level = std::min(m_level + 1, levelCount - 1); }
void QualitySettings::DecreaseLevel() { m_level = std::max(m_level - 1, 0); }

} // namespace OmbraEngine
