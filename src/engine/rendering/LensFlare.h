#pragma once

#include "engine/Component.h"

namespace OmbraEngine {

// What a flare looks like: an asset that lights and lens flares only refer to.
class Flare final : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};

// Lets the camera on its node show flares.
class FlareLayer final : public Behaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};

// A flare at the place of its node. It is only recorded.
class LensFlare final : public Behaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Ref<Flare> flare;
    Color color = Color::white();
    float brightness = 1, fadeSpeed = 3;

protected:
    void letGo() override;
};

} // namespace OmbraEngine
