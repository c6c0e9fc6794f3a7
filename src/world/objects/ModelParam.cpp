/*
 * Gives the settings of a model their field names, and computes nothing from them.
 */
#include "world/objects/ModelParam.h"

#include "util/object/Field.h"

constinit TypeInfo ModelParam::Type{describe<ModelParam, ScriptBehaviour>("ModelParam")};

std::span<const Field> ModelParam::fields() {
    // Static, because the returned span points into this array and must outlive the call.
    static constexpr Field all[]{
        stored<&ModelParam::PreScale>("PreScale"),
        stored<&ModelParam::SimpleShadowExtraScaleX>("SimpleShadowExtraScaleX"),
        stored<&ModelParam::SimpleShadowExtraScaleZ>("SimpleShadowExtraScaleZ"),
        stored<&ModelParam::SwimHeight>("SwimHeight"),
        stored<&ModelParam::InvisibleModel>("InvisibleModel"),
        stored<&ModelParam::NoRaceScaleMount>("NoRaceScaleMount"),
    };
    return all;
}
