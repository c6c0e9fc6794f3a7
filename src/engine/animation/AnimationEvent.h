#pragma once

#include "engine/SceneNode.h"

namespace OmbraEngine {

class AnimationState;

// A moment of a clip at which a method is called, by its name, on the script components of the animated node.
class AnimationEvent final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    float time = 0;
    std::string functionName;
    SendMessageOptions messageOptions = SendMessageOptions::RequireReceiver;

    // A receiver gets the one of its own type, or the whole event.
    float floatParameter = 0;
    int integerParameter = 0;
    std::string stringParameter;
    Ref<EngineObject> objectParameter;

    AnimationState* animationState() const; // that fired it; null if an animator did

    void fire(const SceneNode& node, AnimationState* from) const;

private:
    Ref<Object> argumentOfType(const TypeInfo& type, AnimationState* from) const;

    Weak<Object> m_state;
};

} // namespace OmbraEngine
