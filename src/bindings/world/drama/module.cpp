/*
 * Collects the class tables from Dramas.cpp and Events.cpp into the module of dramas. A new class
 * needs a declaration below and an entry in the list; with the declaration alone it compiles but
 * stays out of the module.
 */
#include "bindings/world/drama/module.h"

#include "world/drama/PlainKinds.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable cgDialogTextGroup();
ClassTable cgLuaDrama();
ClassTable cgLuaEvent();
ClassTable cgLuaEventChangeSkyboxFog();
ClassTable cgLuaEventMove();
ClassTable cgLuaEventPlayAni();
ClassTable cgLuaEventPlayOther();
ClassTable cgLuaEventScale();
ClassTable cgLuaEventScreenTint();
ClassTable cgLuaEventShake();
ClassTable wDrama();
ClassTable wEvent();
ClassTable wEventMove();
ClassTable wEventPlayOther();

const Module& worldDramaModule() {
    // Built once, on the first call, which is also when plainEventKinds() is asked for the types
    // that go without a class table here.
    static const Module module{
        .classes{
            cgDialogTextGroup(),
            cgLuaDrama(),
            cgLuaEvent(),
            cgLuaEventChangeSkyboxFog(),
            cgLuaEventMove(),
            cgLuaEventPlayAni(),
            cgLuaEventPlayOther(),
            cgLuaEventScale(),
            cgLuaEventScreenTint(),
            cgLuaEventShake(),
            wDrama(),
            wEvent(),
            wEventMove(),
            wEventPlayOther(),
        },
        .enums{},
        .storedOnly = plainEventKinds(),
    };
    return module;
}

} // namespace Bindings
