/*
 * Links the render event of a GUI agent to two global script functions. OnEnable subscribes
 * letScriptsDraw to the agent on the same node; on the event it calls the drawing function and, if
 * that reports success, hands the viewport's size to the second function.
 */
#include "ui/debug/LImGuiAgent.h"

#include "engine/Log.h"
#include "host/lua/LuaState.h"
#include "host/lua/Values.h"
#include "ui/debug/ImGuiAgent.h"

using LuaInterface::wLua;

constinit TypeInfo LImGuiAgent::Type{describe<LImGuiAgent, OmbraEngine::ScriptBehaviour>("LImGuiAgent")};

static void letScriptsDraw(const ImGuiAgent* agent) {
    if (!wLua::L || !wLua::L->CallGlobal(LImGuiAgent::FUNC_ON_GUI)) return;
    wLua::L->protect([agent](lua_State* L) {
        // The function has to lie on the stack below its arguments, whose number pushAll returns
        // to lua_call.
        wLua::L->pushRequired(LImGuiAgent::FUNC_UPDATE_INFO);
        lua_call(L, LuaInterface::pushAll(L, agent->viewportSize()), 0);
    });
}

ImGuiAgent* LImGuiAgent::imGuiAgent() const { return sceneNode()->GetComponent<ImGuiAgent>(); }

void LImGuiAgent::OnEnable() {
    if (const ImGuiAgent* agent = imGuiAgent())
        m_onRender.begin(agent->onRender, this, letScriptsDraw);
    else
        OmbraEngine::Log::error("LImGuiAgent needs an ImGuiAgent on its node before it is enabled");
}
