#pragma once

#include "host/lua/LuaRegistryRef.h"
#include "util/object/TypeInfo.h"

#include <map>

namespace LuaInterface {

// Callbacks of the scripts that the host fires together, in the order of their handler numbers.
class LuaEvent final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    // What the text of a failure begins with.
    explicit LuaEvent(std::string failure = {}) : m_failure(std::move(failure)) {}
    LuaEvent(const LuaEvent&) = delete;
    LuaEvent& operator=(const LuaEvent&) = delete;

    int AddListener(LuaRegistryRef listener); // its handler number
    void RemoveListener(int handler);
    bool RemoveListener(const LuaRegistryRef& listener); // the first with that very value, if there is one
    void RemoveAllListeners() { m_listeners.clear(); }

    // Calls each with the values on top of the stack, then pops them. A listener may add and remove
    // listeners: one that is added hears the next call.
    void Invoke(int nArgs);

private:
    std::string m_failure;
    std::map<int, LuaRegistryRef> m_listeners;
    int m_funcHandlerCounter = 0;
};

} // namespace LuaInterface
