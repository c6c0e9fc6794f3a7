/*
 * Describes the gesture filter and the manager of simulated fingers to Lua, one ClassTable for
 * each, which worldInputModule() lists.
 */
#include "host/lua/Class.h"
#include "world/input/KZHPInputFilter.h"
#include "world/input/KZInputCtrl.h"
#include "world/input/KZUIFingerSimulateManager.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable kzHPInputFilter() {
    using F = KZHPInputFilter;
    // The four tuning values are static, so a script that sets one changes it for every filter. A
    // script makes a filter from a KZInputCtrl.
    return Class<F>()
        .staticField<&F::DragYawFactor>("DragYawFactor")
        .staticField<&F::DragPitchFactor>("DragPitchFactor")
        .staticField<&F::MouseWheelDeltaMoveFactor>("MouseWheelDeltaMoveFactor")
        .staticField<&F::ZoomTouchesMaxIntervalTime>("ZoomTouchesMaxIntervalTime")
        .method<&F::Tick>("Tick")
        .constructor<KZInputCtrl*>();
}

ClassTable kzUIFingerSimulateManager() {
    using M = KZUIFingerSimulateManager;
    // Instance has no setter; ClearStaticState is called without an object.
    return Class<M>()
        .staticProperty<&M::Instance>("Instance")
        .function<&M::ClearStaticState>("ClearStaticState")
        .method<&M::NewFinger>("NewFinger")
        .method<&M::IsCanvasExists>("IsCanvasExists")
        .method<&M::OnDeleteFinger>("OnDeleteFinger")
        .method<&M::UpdateSimuTouches>("UpdateSimuTouches");
}

} // namespace Bindings
