#pragma once

#include "util/object/TypeInfo.h"

// How fast a model's clips walk, run and sprint: in units a second, at a scale of 1.
class MoveSpeedConfig final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    explicit MoveSpeedConfig(float walk = 0, float run = 0) : walkSpeed(walk), runSpeed(run) {}

    float walkSpeed, runSpeed, sprintSpeed = 0;
    bool bTuneAnimtionSpeed = false; // for the scripts
};
