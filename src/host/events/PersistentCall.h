#pragma once

#include "engine/EngineObject.h"

namespace OmbraEngineEx::Events {

// What the method of a persistent listener is given: the event's own arguments, none, or a fixed one.
enum class PersistentListenerMode { EventDefined, Void, Object, Int, Float, String, Bool };
enum class CallState { Off, EditorAndRuntime, RuntimeOnly };

// The fixed argument, of which the mode picks one.
struct ArgumentCache {
    static std::span<const Field> fields();

    OmbraEngine::EngineObject* ombraObjectArgument() const { return m_object.get(); }
    void setOmbraObjectArgument(OmbraEngine::EngineObject* object); // and the name of its class
    const std::string& objectTypeName() const { return m_typeName; }

    std::int32_t intArgument = 0;
    float floatArgument = 0;
    std::string stringArgument;
    bool boolArgument = false;

private:
    void keep(OmbraEngine::EngineObject* object);
    void setTypeName(std::string_view qualified);

    Weak<OmbraEngine::EngineObject> m_object;
    Ref<OmbraEngine::EngineObject> m_asset; // the same, if it is one: no sweep may take it
    std::string m_typeName;
};

// A listener that is saved with its event: it names a Message of its target.
struct PersistentCall {
    static std::span<const Field> fields();

    Weak<OmbraEngine::EngineObject> target;
    std::string methodName;
    PersistentListenerMode mode = PersistentListenerMode::EventDefined;
    ArgumentCache arguments;
    CallState callState = CallState::RuntimeOnly;
    mutable bool isReportedMissing = false;

    // Of an event with arguments of these types. Null when the target is gone, or has no such method.
    const Message* FindMethod(std::span<TypeInfo* const> eventTypes) const;

    // Does nothing if it is off. That it finds no method is a warning, once. The call may remove it.
    void Invoke(std::span<TypeInfo* const> eventTypes, std::span<const Ref<Object>> eventArguments) const;

private:
    void reportMissing() const;
    TypeInfo* fixedType() const;
    TypeInfo& objectType() const;
    Ref<Object> fixedArgument() const;
};

struct PersistentCallGroup {
    static std::span<const Field> fields();

    std::vector<PersistentCall> calls;
};

} // namespace OmbraEngineEx::Events
