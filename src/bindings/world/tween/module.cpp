/*
 * Describes a script module to the Lua host: the class table that tween() returns, and the easing
 * names as the enumeration EaseType.
 */
#include "bindings/world/tween/module.h"

#include "world/tween/EaseType.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable tween();

const Module& worldTweenModule() {
    // Built on the first call and then kept, so callers may hold on to the returned reference.
    static const Module module{
        .classes{
            tween(),
        },
        .enums{
            enumeration<EaseType::punch>(
                "EaseType",
                "easeInQuad easeOutQuad easeInOutQuad easeInCubic easeOutCubic easeInOutCubic easeInQuart "
                "easeOutQuart easeInOutQuart easeInQuint easeOutQuint easeInOutQuint easeInSine easeOutSine "
                "easeInOutSine easeInExpo easeOutExpo easeInOutExpo easeInCirc easeOutCirc easeInOutCirc "
                "linear spring bounce easeInBack easeOutBack easeInOutBack elastic punch"),
        },
        .storedOnly{},
    };
    return module;
}

} // namespace Bindings
