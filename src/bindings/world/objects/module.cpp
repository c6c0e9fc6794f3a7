/*
 * Collects the class tables of Models.cpp and Objects.cpp into one module, together with the move
 * style enum and two types that are listed by type record alone.
 */
#include "bindings/world/objects/module.h"

#include "world/KZObjectMoveStyle.h"
#include "world/objects/RotateToDirection.h"
#include "world/objects/YawCanceler.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable animatorMovementEnhance();
ClassTable dynamicObj();
ClassTable kzModelConfig();
ClassTable kzObjectComponent();
ClassTable kzObjectMoveSync();
ClassTable kzReturnComponent();
ClassTable modelParam();

const Module& worldObjectsModule() {
    // Jump, the template argument of the enumeration, is also the last of its names; a style added
    // at the end has to replace it in both places.
    static const Module module{
        .classes{
            animatorMovementEnhance(),
            dynamicObj(),
            kzModelConfig(),
            kzObjectComponent(),
            kzObjectMoveSync(),
            kzReturnComponent(),
            modelParam(),
        },
        .enums{
            enumeration<KZObjectMoveStyle::Jump>("KZObjectMoveStyle", "OnGround InSky InWater Jump"),
        },
        .storedOnly{
            &RotateToDirection::Type,
            &YawCanceler::Type,
        },
    };
    return module;
}

} // namespace Bindings
