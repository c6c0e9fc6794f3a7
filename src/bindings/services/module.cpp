/*
 * Joins the two facade tables and the event item enumeration into the services module.
 */
#include "bindings/services/module.h"

#include "services/ToskelWrapper.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable dovraScreenSDK();
ClassTable toskelWrapper();

const Module& servicesModule() {
    // The names form one string split over several literals, so the space ending each piece must
    // stay, or toskelProgramUpdateBegin and toskelProgramUpdateFinish would run together.
    static const Module module{
        .classes{
            dovraScreenSDK(),
            toskelWrapper(),
        },
        .enums{
            enumeration<ToskelWrapper::ToskelEventItem::toskelEnter>(
                "ToskelWrapper+ToskelEventItem",
                "toskelEventStart toskelGetDirBegin toskelGetDirFinish toskelProgramUpdateBegin "
                "toskelProgramUpdateFinish toskelResourceUpdateBegin toskelResourceUpdateFinish "
                "toskelSwitchPlatform toskelAuthorize toskelChooseServer toskelEnter"),
        },
    };
    return module;
}

} // namespace Bindings
