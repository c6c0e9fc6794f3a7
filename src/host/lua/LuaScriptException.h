#pragma once

#include "host/lua/LuaApi.h"

#include <string>

namespace LuaInterface {

// A failure in a script, with the place where it happened.
class LuaScriptException : public LuaException {
public:
    LuaScriptException(std::string_view message, std::string source)
        : LuaException(message),
          m_source(std::move(source)),
          m_text("LuaInterface.LuaScriptException: " + m_source + std::string(message)) {}
    LuaScriptException(const HostException& inner, std::string source)
        : LuaScriptException(inner.message(), std::move(source)) {
        IsNetException = true;
    }

    const std::string& Source() const { return m_source; }
    const char* what() const noexcept override { return m_text.c_str(); }

    bool IsNetException = false; // it wraps a failure of the host

private:
    std::string m_source, m_text;
};

} // namespace LuaInterface
