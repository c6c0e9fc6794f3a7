#include "bindings/effects/motion/module.h"

#include "effects/motion/FxMotorController.h"
#include "effects/motion/Fx_Bonus.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {

static ClassTable fxMotorController() {
    using Controller = FxMotorController;
    return Class<Controller>()
        .field<&Controller::m_animator>("Animator")
        .property<&Controller::litAnimator>("litAnimator")
        .field<&Controller::m_animatorStateName>("animatorStateName")
        .property<&Controller::progress, &Controller::setProgress>("progress")
        .property<&Controller::totalDistance, &Controller::setTotalDistance>("totalDistance")
        .property<&Controller::animatorParamX, &Controller::setAnimatorParamX>("animatorParamX")
        .property<&Controller::animatorParamY, &Controller::setAnimatorParamY>("animatorParamY")
        .field<&Controller::bRandomX>("bRandomX")
        .field<&Controller::bRandomY>("bRandomY");
}

const Module& effectsMotionModule() {
    static const Module module{
        .classes{
            fxMotorController(),
        },
        .enums{},
        .storedOnly{
            &Fx_Bonus::Type,
        },
    };
    return module;
}

} // namespace Bindings
