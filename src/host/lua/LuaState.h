#pragma once

#include "host/lua/LuaApi.h"
#include "host/lua/ThreadJobForLua.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <unordered_set>

namespace LuaInterface {

// The state that runs the game's scripts. There is one at a time, wLua::L; a restart makes a new one.
//
// Whoever calls into Lua pushes the function and its arguments, then uses one of the protected calls here.
class LuaState {
public:
    LuaState(); // libraries, the host's base functions, and the script loader
    ~LuaState() { Close(); }
    LuaState(const LuaState&) = delete;
    LuaState& operator=(const LuaState&) = delete;

    // The machine's own handle; null once closed. Waits while the scripts' job has Lua on another thread.
    lua_State* L() const {
        ThreadJobForLua::waitForLua();
        return m_L;
    }
    std::uint32_t generation() const { return m_generation; } // of this state; no other has it
    bool IsJit() const { return m_isJit; }
    const std::string& JitArch() const { return m_jitArch; }

    // Logs a failure as "LuaError: ..." with its traceback, and leaves nothing of it on the stack.
    bool Call(int nArgs, int nResults = 0) { return Call(m_L, nArgs, nResults); }
    static bool Call(lua_State* L, int nArgs, int nResults); // for code that a script has called

    // Leaves the message of a failure, with its traceback, on the stack.
    bool PCall(int nArgs, int nResults) { return pcallWithTraceback(m_L, nArgs, nResults); }

    // For callbacks: push the function twice, then the arguments. A failure leaves the spare function and a
    // message that also says which callback it was.
    bool PCallWithFunctionInfo(int nArgs, int nResults);

    // Runs host code that may raise errors of Lua, as making a vector does. They are logged as Call's are.
    // Callback.h has the usual cases.
    bool protect(const std::function<void(lua_State*)>& body);

    // Pushes a global function that every game must have; calling a missing one says so, by name.
    void pushRequired(const char* function) { pushRequired(L(), function); }
    static void pushRequired(lua_State* L, const char* function); // for code that a script has called

    // Calls a global function of the scripts with the arguments that `push` puts on the stack. False when
    // there is no such function.
    bool CallGlobal(const char* name, const std::function<int(lua_State*)>& push = {});

    std::string GetFunctionInfo(); // describes the value on top of the stack, and pops it
    std::string GetRegistryFunctionInfo(int key);

    bool DoString(std::string_view chunk, const std::string& chunkName = "chunk");
    bool Preload(); // the scripts' vector and rectangle modules

    void Close();

    // The host's references in the registry, by their numbers. All others are the scripts'.
    std::unordered_set<int> hostReferences;

    static bool isCalling(); // whether a call into Lua has not returned yet

    // Hears when the host goes into Lua and when it comes back; null: nobody does. A new state has none.
    static inline void (*codeHook)(bool enters) = nullptr;

private:
    static bool pcallWithTraceback(lua_State* L, int nArgs, int nResults);

    lua_State* m_L = nullptr;
    std::uint32_t m_generation;
    bool m_isJit = false;
    std::string m_jitArch;
};

// The current state, or null while there is none.
struct wLua {
    static LuaState* L;
};

} // namespace LuaInterface
