#pragma once

#include "world/motors/Motor.h"

// Flies from where its node stands straight at its destination, and looks at it.
class LinearMotor final : public Motor {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

private:
    void OnMove(float normalizedDeltaTime, float normalizedTime) override;
};
