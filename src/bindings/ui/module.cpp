/*
 * Describes the base of the user interface to the script host: event data, input, panels and the
 * event triggers. Larger classes come from factories declared here, while the trigger classes
 * share one template because their tables have the same shape. The module is assembled at the
 * first call of uiModule and reused afterwards.
 */
#include "bindings/ui/module.h"

#include "host/lua/Class.h"
#include "ui/BaseInput.h"
#include "ui/EventTrigger.h"
#include "ui/Triggers.h"

using namespace LuaInterface;
using namespace OmbraEngine::EventSystems;

namespace Bindings {

ClassTable axisEventData();
ClassTable colliderClickComponent();
ClassTable eventSystem();
ClassTable pointerEventData();
ClassTable standaloneInputModule();
ClassTable subPanel();
ClassTable uiBehaviour();

// Makes a table with the single entry onTrigger, so T must have a member of that name. The field
// is bound read-only: trigger<DropTrigger>() lets a script reach the onTrigger of a DropTrigger
// but not put another object in its place. A trigger that needs more entries needs its own
// factory.
template <class T> static ClassTable trigger() {
    return Class<T>().template readOnlyField<&T::onTrigger>("onTrigger");
}

const Module& uiModule() {
    static const Module module{
        .classes{
            axisEventData(),
            colliderClickComponent(),
            eventSystem(),
            pointerEventData(),
            standaloneInputModule(),
            subPanel(),
            trigger<BeginDragTrigger>(),
            trigger<CancelTrigger>(),
            trigger<DeselectTrigger>(),
            trigger<DragTrigger>(),
            trigger<DropTrigger>(),
            trigger<EndDragTrigger>(),
            trigger<InitializePotentialDragTrigger>(),
            trigger<MoveTrigger>(),
            trigger<PointerClickTrigger>(),
            trigger<PointerDownTrigger>(),
            trigger<PointerEnterTrigger>(),
            trigger<PointerExitTrigger>(),
            trigger<PointerUpTrigger>(),
            trigger<ScrollTrigger>(),
            trigger<SelectTrigger>(),
            trigger<SubmitTrigger>(),
            trigger<UpdateSelectedTrigger>(),
            uiBehaviour(),
        },
        .storedOnly{
            &OmbraEngine::EventSystems::BaseInput::Type,
            &OmbraEngine::EventSystems::EventTrigger::Type,
        },
    };
    return module;
}

} // namespace Bindings
