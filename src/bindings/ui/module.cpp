#include "bindings/ui/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable axisEventData();
ClassTable eventSystem();
ClassTable pointerEventData();
ClassTable uiBehaviour();

const Module& uiModule() {
    static const Module module{
        .classes{
            axisEventData(),
            eventSystem(),
            pointerEventData(),
            uiBehaviour(),
        },
    };
    return module;
}

} // namespace Bindings
