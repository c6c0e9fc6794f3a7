/*
 * Publishes the material parameters to the engine's field list and reads them back by shader
 * property name. All three lookups tell the kind of a property by its number of floats, four for a
 * colour and one for a plain number, so a name of the wrong kind gets the same answer as an
 * unknown one. The getters read the fields anew at each call and keep nothing.
 */
#include "effects/materials/MaterialParameters.h"

#include "util/math/Stored.h"

using namespace OmbraEngine;

constinit TypeInfo MaterialParameters::Type{
    describe<MaterialParameters, ScriptBehaviour>("MaterialParameters")};

std::span<const Field> MaterialParameters::fields() {
    static constexpr Field all[]{
        // The lookups search these strings, so a member that is left out here reads as magenta or
        // 0.
        stored<&MaterialParameters::_colDiffuse>("_colDiffuse"),
        stored<&MaterialParameters::_colAmbient2>("_colAmbient2"),
        stored<&MaterialParameters::_colMtlSpecular>("_colMtlSpecular"),
        stored<&MaterialParameters::_RimColor>("_RimColor"),
        stored<&MaterialParameters::_colAniso>("_colAniso"),
        stored<&MaterialParameters::_SelfIlluminateColor>("_SelfIlluminateColor"),
        stored<&MaterialParameters::_colDiffuseFactor>("_colDiffuseFactor"),
        stored<&MaterialParameters::_TintSkin>("_TintSkin"),
        stored<&MaterialParameters::_FxColor>("_FxColor"),
        stored<&MaterialParameters::_FxColorB>("_FxColorB"),
        stored<&MaterialParameters::_fDiffusePower>("_fDiffusePower"),
        stored<&MaterialParameters::_SpecularMultiple>("_SpecularMultiple"),
        stored<&MaterialParameters::_RimSpecular>("_RimSpecular"),
        stored<&MaterialParameters::_RimDiffuse>("_RimDiffuse"),
        stored<&MaterialParameters::_Roughness>("_Roughness"),
        stored<&MaterialParameters::_AnisoMultiple>("_AnisoMultiple"),
        stored<&MaterialParameters::_SelfIlluminated>("_SelfIlluminated"),
        stored<&MaterialParameters::_MatCapScale>("_MatCapScale"),
        stored<&MaterialParameters::_Fx>("_Fx"),
        stored<&MaterialParameters::_Dissolve>("_Dissolve"),
        stored<&MaterialParameters::_Multi>("_Multi"),
        stored<&MaterialParameters::_FxWidth>("_FxWidth"),
        stored<&MaterialParameters::_FxThreshold>("_FxThreshold"),
        stored<&MaterialParameters::_FxThresholdB>("_FxThresholdB"),
        stored<&MaterialParameters::_FxAddBlend>("_FxAddBlend"),
        stored<&MaterialParameters::_FxTransparent>("_FxTransparent"),
        stored<&MaterialParameters::_FxFadeout>("_FxFadeout"),
    };
    return all;
}

// The field of that name, if it is made of so many floats.
static const Field* parameterNamed(std::string_view name, std::size_t floats) {
    // "_Fx" is a single float, so asking for it with four gives null.
    const Field* field = findField(MaterialParameters::fields(), name);
    return field && field->floats.size() == floats ? field : nullptr;
}

bool MaterialParameters::IsColorProperity(std::string_view property) { return parameterNamed(property, 4); }

Color MaterialParameters::GetColor(std::string_view property) {
    const Field* field = parameterNamed(property, 4);
    if (!field) return Color::magenta();
    // The cast copies the floats bit by bit, so Color must consist of exactly four floats, in the
    // order in which the field delivers them.
    std::array<float, 4> channels;
    field->getFloats(static_cast<Object*>(this), channels.data());
    return std::bit_cast<Color>(channels);
}

float MaterialParameters::GetValue(std::string_view property) {
    // "_Fadeout" is the name of no field and has to be answered before the search. "_FxFadeout"
    // would be found by it and is turned away, which gives 0.
    if (property == "_Fadeout") return _FxFadeout;
    const Field* field = property == "_FxFadeout" ? nullptr : parameterNamed(property, 1);
    return field ? FloatField{field, 0}.get(*this) : 0;
}
