/*
 * Describes the class to the object system and ties four members to the names they are stored
 * under, which data already stored with them depends on.
 */
#include "animation/MoveSpeedConfig.h"

#include "util/object/Field.h"

#include <limits>

constinit TypeInfo MoveSpeedConfig::Type{describe<MoveSpeedConfig, Object>("MoveSpeedConfig")};

std::span<const Field> MoveSpeedConfig::fields() {
    static constexpr Field all[]{
        stored<&MoveSpeedConfig::walkSpeed>("walkSpeed"),
        stored<&MoveSpeedConfig::runSpeed>("runSpeed"),
        stored<&MoveSpeedConfig::sprintSpeed>("sprintSpeed"),
        stored<&MoveSpeedConfig::bTuneAnimtionSpeed>("bTuneAnimtionSpeed"),
    };
    return all;
}
