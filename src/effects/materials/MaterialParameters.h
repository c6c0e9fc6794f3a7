#pragma once

#include "engine/ScriptBehaviour.h"

// What the clips of material effects drive: a field for each shader property, under the property's name.
class MaterialParameters final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using Color = OmbraEngine::Color;

    // Without such a field, magenta and 0. The field _FxFadeout answers to "_Fadeout", and only to that.
    Color GetColor(std::string_view property);
    float GetValue(std::string_view property);
    static bool IsColorProperity(std::string_view property);

    Color _colDiffuse, _colAmbient2, _colMtlSpecular, _RimColor, _colAniso, _SelfIlluminateColor;
    Color _colDiffuseFactor, _TintSkin, _FxColor = Color::gray(), _FxColorB = Color::gray();

    float _fDiffusePower = 0, _SpecularMultiple = 0, _RimSpecular = 0, _RimDiffuse = 0, _Roughness = 0;
    float _AnisoMultiple = 0, _SelfIlluminated = 0, _MatCapScale = 0, _Fx = 0, _Dissolve = 0, _Multi = 1;
    float _FxWidth = 0, _FxThreshold = 1, _FxThresholdB = 1, _FxAddBlend = 0, _FxTransparent = 1,
          _FxFadeout = 0;
};
