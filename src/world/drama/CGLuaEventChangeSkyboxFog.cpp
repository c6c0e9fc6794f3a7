/*
 * Describes an event with two keys, a reference to EnvironmentSettings and a flag, and leaves its
 * end to the scripts.
 */
#include "world/drama/CGLuaEventChangeSkyboxFog.h"

// clang-format off
constexpr EventKind changeSkyboxFogKind{"CGLuaEventChangeSkyboxFog", {
    {"targetSkyboxFog", &EnvironmentSettings::Type},
    {"hasTransition", true},
}};
// clang-format on

constinit TypeInfo CGLuaEventChangeSkyboxFog::Type{
    describe<CGLuaEventChangeSkyboxFog, CGLuaEvent>(changeSkyboxFogKind.name)};

std::span<const Field> CGLuaEventChangeSkyboxFog::fields() {
    // Built in the first call and kept, so the returned span stays valid.
    static const std::vector<Field> all = fieldsOf(changeSkyboxFogKind);
    return all;
}

CGLuaEventChangeSkyboxFog::CGLuaEventChangeSkyboxFog() : CGLuaEvent(changeSkyboxFogKind) {}

EnvironmentSettings* CGLuaEventChangeSkyboxFog::targetSkyboxFog() const {
    return as<EnvironmentSettings>(value<Reference>("targetSkyboxFog").get());
}
