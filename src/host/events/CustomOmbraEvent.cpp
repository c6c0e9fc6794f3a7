/*
 * The part of an event that doesn't depend on its argument types: it checks, keeps, removes and
 * runs the saved listeners. Adding checks a call against argumentTypes(), and invokePersistent
 * passes those types on with the arguments. NestedCall guards each such run against listeners that
 * invoke events without end.
 */
#include "host/events/CustomOmbraEvent.h"

#include "engine/Log.h"
#include "util/object/Field.h"

#include <fmt/format.h>
#include <utility>

using namespace OmbraEngine;

namespace OmbraEngineEx::Events {

constinit TypeInfo OmbraEventEx::Type{describe<OmbraEventEx, Object>("OmbraEngineEx.Events.OmbraEventEx")};

std::span<const Field> OmbraEventEx::fields() {
    static constexpr Field all[]{
        stored<&OmbraEventEx::persistent>("m_PersistentCalls"),
        stored<&OmbraEventEx::m_TypeName>("m_TypeName"),
    };
    return all;
}

std::string OmbraEventEx::ToString() const { return Object::ToString() + " " + Object::ToString(); }

bool OmbraEventEx::AddPersistentListener(PersistentCall call) {
    if (call.methodName.empty())
        throw ArgumentNullException(fmt::format("method: Can not register null method on {} for callback!",
                                                call.target ? call.target->ToString() : "null"));
    if (!call.target)
        throw ArgumentException(fmt::format(
            "Could not register callback {} on null. The class null does not derive from OmbraEngine.Object",
            call.methodName));
    // An unknown method only warns, whereas an empty name or a null target throws above.
    if (!call.FindMethod(argumentTypes())) {
        Log::warning(fmt::format("Could not register listener {}.{} on {} the method could not be found.",
                                 call.target->ToString(), call.methodName, type().fullName));
        return false;
    }
    persistent.calls.push_back(std::move(call));
    return true;
}

void OmbraEventEx::RemovePersistentListener(const EngineObject* target, std::string_view methodName) {
    if (isNull(target)) return;
    // Removes every match, so a listener that was added twice is gone after one call.
    std::erase_if(persistent.calls, [&](const PersistentCall& call) {
        return call.target == target && call.methodName == methodName;
    });
}

namespace {

// One saved listener's call within others. When they go too deep, all that are under way are cut off: if only
// the deepest were, calls that make two more each would still take for ever.
class NestedCall {
public:
    NestedCall() {
        // The 65th level sets isCutOff and logs; deeper ones find it set already, so one runaway
        // gives one message.
        if (++depth <= deepest || std::exchange(isCutOff, true)) return;
        Log::error(
            fmt::format("Persistent listeners call each other more than {} deep, and are cut off", deepest));
    }
    NestedCall(const NestedCall&) = delete;
    ~NestedCall() {
        // Reset only by the outermost call: until then each level underway sees mayGoOn() turn
        // false and stops its loop.
        if (--depth == 0) isCutOff = false;
    }
    bool mayGoOn() const { return !isCutOff; }

private:
    static constexpr int deepest = 64;
    // Counted per thread, so events on different threads don't add up.
    static inline thread_local int depth = 0;
    static inline thread_local bool isCutOff = false;
};

} // namespace

void OmbraEventEx::invokePersistent(std::span<const Ref<Object>> arguments) {
    const NestedCall call;
    const std::vector<TypeInfo*> types = argumentTypes();
    // Taken before the first call, so listeners added during the run wait for the next one. The
    // second bound covers removals: with three calls of which the first removes one, the loop ends
    // at two.
    const std::size_t count = persistent.calls.size();
    for (std::size_t i = 0; call.mayGoOn() && i < std::min(count, persistent.calls.size()); ++i)
        persistent.calls[i].Invoke(types, arguments);
}

} // namespace OmbraEngineEx::Events
