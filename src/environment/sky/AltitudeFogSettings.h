#pragma once

#include "engine/ScriptBehaviour.h"
#include "util/math/Math.h"

// One look of the altitude fog, for a scene without a SkyBoxAndFog.
class AltitudeFogSettings final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static AltitudeFogSettings* CreateAltitudeFogSettings(); // on a hidden node of its own

    bool isAltitudeFogEnabled = false;
    OmbraEngine::Color altitudeFogColor{0.5f, 0.7f, 0.7f, 1};
    OmbraEngine::Vector4 altitudeFogParams{110, 0, 0.001f, 1};
    void ApplySettings() const;
};

// For all shaders.
void switchAltitudeFog(bool on);
void setAltitudeFog(OmbraEngine::Color color, OmbraEngine::Vector4 parameters);
