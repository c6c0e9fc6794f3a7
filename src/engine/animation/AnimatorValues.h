#pragma once

#include "engine/animation/AnimatorController.h"

namespace OmbraEngine {

// What the parameters of a controller hold in one animator, and what conditions make of that.
class AnimatorValues {
public:
    struct Value {
        const AnimatorParameter* parameter;
        double number;
        float velocity = 0; // of a damped number
        Vector3 vector = {};
        Quaternion rotation = Quaternion::identity();
    };

    explicit AnimatorValues(std::span<const AnimatorParameter> parameters = {});

    Value* find(std::int32_t hash); // the first of that name; null when there is none

    // A condition on no parameter doesn't hold; one whose mode doesn't suit its parameter is an exception.
    bool hold(std::span<const AnimatorCondition> conditions);
    void useTriggers(std::span<const AnimatorCondition> conditions);

private:
    std::vector<Value> m_values;
};

} // namespace OmbraEngine
