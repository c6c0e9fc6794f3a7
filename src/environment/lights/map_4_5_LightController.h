#pragma once

#include "environment/lights/NightLights.h"

class TimeOfDay;

// The candles, ghost fires and frogs of one map, which shine at night by the TimeOfDay on its node.
class map_4_5_LightController final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Weak<OmbraEngine::SceneNode> emitSurface; // has what glows below it
    Weak<OmbraEngine::SceneNode> dynamicObjs; // and this the particles

    void TurnAllOff();
    void OnTODUpdate(TimeOfDay& tod);
    void OnNextDay(TimeOfDay& tod);

    void Awake() override;
    void Start() override { TurnAllOff(); }

private:
    struct Found {
        std::vector<NightLights> kinds;
    };
    NotCopied<Found> m_found;
};
