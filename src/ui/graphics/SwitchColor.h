#pragma once

#include "engine/ScriptBehaviour.h"

// Gives the graphic of its node one of two colours. A toggle's saved listener calls it.
class SwitchColor final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    OmbraEngine::Color ColorOn = OmbraEngine::Color::green(), ColorOff = OmbraEngine::Color::gray();

    void OnValueChanged(bool bOn);
};
