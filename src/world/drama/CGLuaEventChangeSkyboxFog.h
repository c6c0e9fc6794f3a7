#pragma once

#include "environment/sky/EnvironmentSettings.h"
#include "world/drama/CGLuaEvent.h"

// Hands the scripts another look of sky and fog to change to.
class CGLuaEventChangeSkyboxFog final : public CGLuaEvent {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    CGLuaEventChangeSkyboxFog();

    EnvironmentSettings* targetSkyboxFog() const; // may be null
    void setTargetSkyboxFog(EnvironmentSettings* settings) {
        setValue("targetSkyboxFog", Reference(settings));
    }
    bool hasTransition() const { return value<bool>("hasTransition"); }
    void setHasTransition(bool has) { setValue("hasTransition", has); }
};
