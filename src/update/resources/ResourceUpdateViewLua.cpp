/*
 * Passes the update's events and message boxes on to Lua functions. Events become plain calls, and
 * a refresh also hands over the patcher's state. A message box takes several frames: PopMessageBox
 * gets two functions from the script and keeps them referenced, while PopMessageBoxLuaCoroutine
 * calls the first once a frame and the second at the end to learn the button.
 */
#include "update/resources/ResourceUpdateViewLua.h"

#include "host/lua/Callback.h"
#include "update/resources/Patcher.h"
#include "util/Numbers.h"

using LuaInterface::LuaRegistryRef;
using LuaInterface::wLua;
using OmbraEngine::Log;
using OmbraEngine::Routine;
using PatcherSpace::Patcher;

namespace ResourceUpdate {

static Routine PopMessageBoxLuaCoroutine(const LuaRegistryRef& step, const LuaRegistryRef& finish,
                                         UpdateMessageBox::Result* result) {
    // The kind of the last value decides how the box ends. Numbers keep it going and nil ends it
    // well, so finish hears true; a string, say, is logged and finish hears false. If a call fails
    // and readKind doesn't run, this is still a number: no wrong type is logged, but finish hears
    // false.
    int given = LUA_TNUMBER;
    const auto readKind = [&given](lua_State* L) { given = lua_type(L, 1); };
    while (LuaInterface::callBackAndRead(step, readKind) && given == LUA_TNUMBER)
        co_await OmbraEngine::nextFrame();
    if (given != LUA_TNIL && given != LUA_TNUMBER)
        Log::error("PopMessageBoxLuaCoroutine: coroutine function return value has wrong type");

    const auto readButton = [result](lua_State* L) {
        // The caller may pass no result, and an answer that isn't a number leaves the result as it
        // was.
        if (result && lua_isnumber(L, 1))
            result->value_0 = UpdateMessageBox::MessageBoxResult{toInteger<std::int32_t>(lua_tonumber(L, 1))};
    };
    LuaInterface::callBackAndRead(finish, readButton, given == LUA_TNIL);
}

ResourceUpdateViewLua::ResourceUpdateViewLua(Function init, Function refresh, Function popMsgBox,
                                             Function allFinish)
    : m_init(std::move(init)),
      m_refresh(std::move(refresh)),
      m_popMsgBox(std::move(popMsgBox)),
      m_allFinish(std::move(allFinish)) {}

void ResourceUpdateViewLua::OnUIEvent(GameUpdateManager::UpdateViewEventType event) {
    using enum GameUpdateManager::UpdateViewEventType;
    if (event == Init) LuaInterface::callBack(m_init);
    if (event == Refresh) RefreshUI();
    if (event == AllFinish) LuaInterface::callBack(m_allFinish);
}

void ResourceUpdateViewLua::RefreshUI() {
    if (!m_refresh.hasValue()) return;
    const Patcher& patcher = Patcher::instance();
    const bool inUpdate = patcher.getUpdateStage() == Patcher::UpdateStage::Update;
    lua_State* L = wLua::L->L();
    const LuaInterface::StackGuard stack(L);
    // Lua wants the function below its arguments, so it is pushed first.
    m_refresh.PushValue(L);
    const int count =
        LuaInterface::pushAll(L, inUpdate, patcher.getStatusText(), inUpdate ? patcher.getTotalProgress() : 0,
                              static_cast<double>(inUpdate ? patcher.getUpdateTotalSize() : 0));
    // Once a call has failed, the flag stays set for the life of the view. The script is still
    // called on later refreshes, but through PCall, so that an error that comes back each time
    // doesn't fill the log.
    if (m_refreshHasFailed)
        wLua::L->PCall(count, 0);
    else
        m_refreshHasFailed = !wLua::L->Call(count);
}

Routine ResourceUpdateViewLua::PopMessageBox(std::string message, UpdateMessageBox::MessageBoxType type,
                                             UpdateMessageBox::Result* result) {
    LuaRegistryRef step, finish;
    const auto open = [&](lua_State* L) {
        m_popMsgBox.PushValue(L);
        lua_call(L, LuaInterface::pushAll(L, message, static_cast<int>(type)), 2);
        // Asking for two results makes Lua fill up missing ones with nil, so both places exist
        // even when the script returns nothing.
        if (!lua_isfunction(L, -2) || !lua_isfunction(L, -1))
            luaL_error(L, "the message box function of StartResourceUpdate must return two functions");
        // The second result lies on top of the stack, so finish has to be taken before step.
        finish = LuaRegistryRef::CreateRef(L);
        step = LuaRegistryRef::CreateRef(L);
    };
    const bool isOpen = m_popMsgBox.hasValue() && wLua::L->protect(open);
    if (isOpen) co_await PopMessageBoxLuaCoroutine(step, finish, result);
    // A frame passes even when no box could be opened, so a caller that asks again in a loop
    // doesn't hold up the game. The result is then untouched.
    co_await OmbraEngine::nextFrame();
}

} // namespace ResourceUpdate
