#pragma once

#include "ui/BaseEventData.h"

namespace OmbraEngine::EventSystems {

enum class MoveDirection { Left, Up, Right, Down, None };

// The record of a move by keys or a stick.
class AxisEventData final : public BaseEventData {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using BaseEventData::BaseEventData;

    Vector2 moveVector;
    MoveDirection moveDirection = MoveDirection::None;
};

} // namespace OmbraEngine::EventSystems
