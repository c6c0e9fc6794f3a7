/*
 * Lets scripts simulate a click on a node and reach the hook for executed events.
 */
#include "gameutil/GameUtil.h"
#include "ui/EventSystem.h"
#include "ui/ExecuteEvents.h"

using namespace OmbraEngine;
using namespace OmbraEngine::EventSystems;

namespace GameUtil {

namespace {

void SimuPointerClick(LuaInterface::Checked<SceneNode> target) {
    // The event data is new for each click and carries nothing but the current event system, so
    // handlers find no position set by this function.
    const auto pointer = make<PointerEventData>(EventSystem::current());
    ExecuteEvents::Execute(&target.object, pointer.get(), EventKind::PointerClick);
}

} // namespace

Family uiEventFunctions() {
    static constexpr Function all[]{
        entry<&SimuPointerClick>("SimuPointerClick"),
        entry<&ExecuteEvents::onExecuteEvent>("GetGameExecuteEvent"),
    };
    return all;
}

} // namespace GameUtil
