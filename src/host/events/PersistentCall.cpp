/*
 * Lists the fields under which a saved listener is stored, and turns such a listener into a call
 * on its target. Invoke has FindMethod look the method up by name and parameter types, gathers the
 * arguments that the mode asks for, and makes the call; a failed lookup ends in reportMissing. For
 * an object argument, the lookup and the argument itself both rely on objectType, so that the type
 * searched for and the object handed over agree.
 */
#include "host/events/PersistentCall.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"
#include "util/object/Box.h"
#include "util/object/Field.h"

#include <fmt/format.h>

using namespace OmbraEngine;

namespace OmbraEngineEx::Events {

using Mode = PersistentListenerMode;

std::span<const Field> ArgumentCache::fields() {
    static constexpr Field all[]{
        // The object goes through keep and not through setOmbraObjectArgument, which would replace
        // the stored type name with the object's own class.
        stored<&ArgumentCache::keep>("m_ObjectArgument"),
        stored<&ArgumentCache::setTypeName>("m_ObjectArgumentAssemblyTypeName"),
        stored<&ArgumentCache::intArgument>("m_IntArgument"),
        stored<&ArgumentCache::floatArgument>("m_FloatArgument"),
        stored<&ArgumentCache::stringArgument>("m_StringArgument"),
        stored<&ArgumentCache::boolArgument>("m_BoolArgument"),
    };
    return all;
}

// The flag isReportedMissing is not among these, so it is not stored with the listener.
std::span<const Field> PersistentCall::fields() {
    static constexpr Field all[]{
        stored<&PersistentCall::target>("m_Target"),
        stored<&PersistentCall::methodName>("m_MethodName"),
        stored<&PersistentCall::mode>("m_Mode"),
        stored<&PersistentCall::arguments>("m_Arguments"),
        stored<&PersistentCall::callState>("m_CallState"),
    };
    return all;
}

std::span<const Field> PersistentCallGroup::fields() {
    static constexpr Field all[]{stored<&PersistentCallGroup::calls>("m_Calls")};
    return all;
}

void ArgumentCache::setOmbraObjectArgument(EngineObject* object) {
    keep(object);
    m_typeName = isNull(object) ? "" : object->type().fullName;
}

void ArgumentCache::keep(EngineObject* object) {
    m_object = object;
    // Nodes and components are held weakly only, so a listener does not keep them alive; another
    // kind of object gets a strong reference as well. The assignment also lets go of the asset
    // held before.
    m_asset = as<SceneNode>(object) || as<Component>(object) ? nullptr : object;
}

// The module and its version follow behind a comma; the name alone tells our classes apart.
void ArgumentCache::setTypeName(std::string_view qualified) {
    // "Game.Item, Core" becomes "Game.Item". Without a comma, find gives npos and substr keeps the
    // whole name.
    m_typeName = qualified.substr(0, qualified.find(','));
}

// The class of the stored name: one that the argument has, or the one that the method takes.
TypeInfo& PersistentCall::objectType() const {
    const std::string& name = arguments.objectTypeName();
    // The walk goes up the base classes because the stored name may be that of a base of the
    // argument's class.
    if (const Object* object = arguments.ombraObjectArgument())
        for (TypeInfo* type = &object->type(); type; type = type->base)
            if (type->fullName == name) return *type;
    // Reached when there is no argument or its classes don't match. This reads the target, so it
    // must be alive: FindMethod checks that before it asks for the type.
    if (const Message* method = target->type().message(methodName); method && method->parameters.size() == 1)
        if (TypeInfo& taken = method->parameters[0](); taken.fullName == name && taken.is(EngineObject::Type))
            return taken;
    return EngineObject::Type;
}

// Null means that the mode has no fixed argument. FindMethod deals with EventDefined and Void
// before it asks.
TypeInfo* PersistentCall::fixedType() const {
    switch (mode) {
    case Mode::Object:
        return &objectType();
    case Mode::Int:
        return &ValueType<std::int32_t>::get();
    case Mode::Float:
        return &ValueType<float>::get();
    case Mode::String:
        return &ValueType<std::string>::get();
    case Mode::Bool:
        return &ValueType<bool>::get();
    default:
        return nullptr;
    }
}

Ref<Object> PersistentCall::fixedArgument() const {
    switch (mode) {
    case Mode::Int:
        return make<Box<std::int32_t>>(arguments.intArgument);
    case Mode::Float:
        return make<Box<float>>(arguments.floatArgument);
    case Mode::String:
        return make<Box<std::string>>(arguments.stringArgument);
    case Mode::Bool:
        return make<Box<bool>>(arguments.boolArgument);
    default:
        Object* object = arguments.ombraObjectArgument();
        // An object that is not of the expected class is passed as null, so the method never gets
        // one of a class it was not looked up for.
        return object && object->type().is(objectType()) ? object : nullptr;
    }
}

const Message* PersistentCall::FindMethod(std::span<TypeInfo* const> eventTypes) const {
    if (!target) return nullptr;
    if (mode == Mode::EventDefined) return target->type().message(methodName, eventTypes);
    if (mode == Mode::Void) return target->type().message(methodName, {});
    TypeInfo* const fixed = fixedType();
    // The one type is passed as a span of length one over the local pointer.
    return fixed ? target->type().message(methodName, {&fixed, 1}) : nullptr;
}

void PersistentCall::reportMissing() const {
    // The exchange stands last, so that a missing target or an empty name does not use up the only
    // warning.
    if (!target || methodName.empty() || std::exchange(isReportedMissing, true)) return;
    std::vector<std::string> known;
    // Names the methods of the class and then those of its bases, with their parameter types, so
    // that a wrong overload shows as well as a wrong name.
    for (const TypeInfo* type = &target->type(); type; type = type->base)
        for (const Message& method : type->messages) {
            std::vector<std::string_view> taken;
            for (const auto parameter : method.parameters) taken.push_back(parameter().shortName());
            known.push_back(fmt::format("{}({})", method.name, fmt::join(taken, ", ")));
        }
    Log::warning(fmt::format(
        "A saved listener finds no {} for its arguments on {}: there {}", methodName, target->ToString(),
        known.empty() ? "is nothing to name" : fmt::format("are {}", fmt::join(known, ", "))));
}

void PersistentCall::Invoke(std::span<TypeInfo* const> eventTypes,
                            std::span<const Ref<Object>> eventArguments) const {
    // Only Off is told apart here; the other two states both call.
    if (callState == CallState::Off) return;
    const Message* method = FindMethod(eventTypes);
    if (!method) return reportMissing();

    // Owns the fixed argument until the call is over, since the list holds bare pointers.
    Ref<Object> fixed;
    std::vector<Object*> given;
    if (mode == Mode::EventDefined)
        for (const Ref<Object>& argument : eventArguments) given.push_back(argument.get());
    else if (mode != Mode::Void)
        given.push_back((fixed = fixedArgument()).get());
    // The strong reference keeps the target alive during the call, even if the call drops the last
    // other one. No member is read after the call, because it may remove this listener.
    const Ref<Object> receiver = target.get();
    method->call(*receiver, given);
}

} // namespace OmbraEngineEx::Events
