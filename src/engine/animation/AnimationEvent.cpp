/*
 * Calls the method that an event names on the script components of a node. fire() looks the name
 * up in the type of each component, and argumentOfType() picks the one argument by the type of the
 * method's first parameter: one of the event's own values, or a copy of the whole event that knows
 * its state.
 */
#include "engine/animation/AnimationEvent.h"

#include "engine/Log.h"
#include "engine/ScriptBehaviour.h"
#include "engine/animation/AnimationState.h"
#include "util/object/Box.h"
#include "util/object/Field.h"

namespace OmbraEngine {

constinit TypeInfo AnimationEvent::Type{describe<AnimationEvent, Object>("OmbraEngine.AnimationEvent")};

std::span<const Field> AnimationEvent::fields() {
    static constexpr Field all[]{
        stored<&AnimationEvent::time>("time"),
        stored<&AnimationEvent::functionName>("functionName"),
        stored<&AnimationEvent::messageOptions>("messageOptions"),
        stored<&AnimationEvent::floatParameter>("floatParameter"),
        stored<&AnimationEvent::integerParameter>("integerParameter"),
        stored<&AnimationEvent::stringParameter>("stringParameter"),
        stored<&AnimationEvent::objectParameter>("objectParameter"),
    };
    return all;
}

AnimationState* AnimationEvent::animationState() const { return as<AnimationState>(m_state.get()); }

Ref<Object> AnimationEvent::argumentOfType(const TypeInfo& type, AnimationState* from) const {
    if (&type == &ValueType<std::string>::get()) return make<Box<std::string>>(stringParameter);
    if (&type == &ValueType<float>::get()) return make<Box<float>>(floatParameter);
    // A double is served from the float: 0.5f arrives as 0.5.
    if (&type == &ValueType<double>::get()) return make<Box<double>>(floatParameter);
    if (&type == &ValueType<int>::get()) return make<Box<int>>(integerParameter);
    // A destroyed object still has its pointer but tests as null, so the receiver gets a plain
    // null in its place.
    if (type.is(EngineObject::Type)) return objectParameter ? objectParameter : nullptr;
    // The event is const here and may be fired for other states too, so the state goes into a
    // copy.
    const Ref<AnimationEvent> whole = make<AnimationEvent>(*this);
    whole->m_state = from;
    return whole;
}

void AnimationEvent::fire(const SceneNode& node, AnimationState* from) const {
    bool received = false;
    for (Component* receiver : node.GetComponents(ScriptBehaviour::Type)) {
        const Message* message = receiver->type().message(functionName);
        if (!message || receiver->destroyed()) continue;
        // Set before the call, so a method that fails still counts as a receiver.
        received = true;
        guarded(receiver->type().fullName, [&] {
            if (message->parameters.empty()) return message->call(*receiver, {});
            const Ref<Object> argument = argumentOfType(message->parameters[0](), from);
            message->call(*receiver, std::array{argument.get()});
        });
    }
    if (!received && messageOptions == SendMessageOptions::RequireReceiver)
        Log::error("The animation event " + functionName + " has no receiver on " + node.ToString());
}

} // namespace OmbraEngine
