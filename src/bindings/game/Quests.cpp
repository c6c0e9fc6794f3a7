/*
 * Binds the task entry points as functions of the class, so scripts call them without a
 * TaskInterface object.
 */
#include "game/TaskInterface.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable taskInterface() {
    return Class<TaskInterface>()
        .function<&TaskInterface::Init>("Init")
        .function<&TaskInterface::OnCmd_TaskData>("OnCmd_TaskData")
        .function<&TaskInterface::OnCmd_HostTaskData>("OnCmd_HostTaskData");
}

} // namespace Bindings
