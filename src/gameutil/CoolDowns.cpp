/*
 * Lets scripts start, read and clear cool-downs, and attach the component that shows one to a
 * node. Times come from scripts in milliseconds and are kept in seconds, in numbered slots of the
 * game's time manager. The component gets a slot number and no times.
 */
#include "engine/SceneNode.h"
#include "game/KZGame.h"
#include "gameutil/GameUtil.h"
#include "ui/controls/CoolDownComponet.h"

using namespace LuaInterface;
using OmbraEngine::SceneNode;

namespace GameUtil {

namespace {

using Integer = Unchecked<std::int32_t>;

KZTimeManager& slots() { return KZGame::Instance().TimeMgr; }

void AddCoolDownData(Integer slot, Integer millisecondsLeft, Integer milliseconds) {
    // The conversion to float comes before the division, so 1500 ms is 1.5 s and not 1.
    slots().SetCoolDownData(slot, float(millisecondsLeft) / 1000, float(milliseconds) / 1000);
}

void UpdateCoolDownData(Integer slot, Integer milliseconds) {
    // The time left equals the full time, so the cool-down starts from its beginning.
    AddCoolDownData(slot, milliseconds, milliseconds);
}

void GetCoolDownData(Integer slot, Out<float>& secondsLeft, Out<float>& seconds) {
    // For a slot without data neither output is written.
    if (const CoolDownItem* item = slots().GetCoolDownData(slot))
        secondsLeft.value = item->CurTime, seconds.value = item->MaxTime;
}

void ClearCoolDownData() { slots().ClearCoolDownData(); }

void AddCoolDownComponent(lua_State* L) {
    // The gray node counts when there are exactly four arguments.
    const bool hasGray = lua_gettop(L) == 4;
    if (!lua_isuserdata(L, 1)) raiseBare(L, "AddCoolDownComponent: param 1 must be scenenode");
    if (!lua_isnumber(L, 2)) raiseBare(L, "AddCoolDownComponent: param 2 must be int");
    if (!lua_isboolean(L, 3)) raiseBare(L, "AddCoolDownComponent: param 3 must be boolean");
    if (hasGray && !lua_isuserdata(L, 4)) raiseBare(L, "AddCoolDownComponent: param 4 must be scenenode");
    // Both nodes are resolved before the component is touched, so a wrong argument changes
    // nothing.
    SceneNode& node = boundArgument<SceneNode>(L, 1);
    auto* gray = hasGray ? boundArgument<SceneNode>(L, 4).GetComponent<OmbraEngine::UI::Graphic>() : nullptr;

    auto* component = node.getOrAddComponent<CoolDownComponet>();
    component->CDIndex = LuaValue<int>::read(L, 2);
    component->IsForward = lua_toboolean(L, 3);
    // With three arguments, a component that is already there keeps its GrayGraphic. A gray node
    // without a Graphic sets it to null.
    if (hasGray) component->GrayGraphic = gray;
    // Activation comes last, so whatever it sets off finds the fields filled in.
    node.SetActive(true);
}

} // namespace

Family coolDownFunctions() {
    static constexpr Function all[]{
        entry<&AddCoolDownData>("AddCoolDownData"),
        entry<&UpdateCoolDownData>("UpdateCoolDownData"),
        entry<&GetCoolDownData>("GetCoolDownData"),
        entry<&ClearCoolDownData>("ClearCoolDownData"),
        entry<&AddCoolDownComponent>("AddCoolDownComponent"),
    };
    return all;
}

} // namespace GameUtil
