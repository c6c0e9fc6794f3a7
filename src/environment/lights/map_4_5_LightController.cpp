/*
 * Runs the lamps of one map by its time of day. Awake registers with the TimeOfDay on the same
 * node and makes a NightLights for each row of the table. From then on each update lets every kind
 * switch at most one lamp, and each new day starts their events afresh.
 */
#include "environment/lights/map_4_5_LightController.h"

#include "effects/ParticleToggle.h"
#include "engine/SceneNode.h"
#include "environment/sky/TimeOfDay.h"
#include "util/object/Field.h"

using namespace OmbraEngine;
using Controller = map_4_5_LightController;

constinit TypeInfo Controller::Type{describe<Controller, ScriptBehaviour>("map_4_5_LightController")};

std::span<const Field> Controller::fields() {
    static constexpr Field all[]{
        stored<&Controller::emitSurface>("emitSurface"),
        stored<&Controller::dynamicObjs>("dynamicObjs"),
    };
    return all;
}

// clang-format off
static constexpr NightLights::Kind kindsOfLights[]{
    // what glows        its particles      their class           surface counted on             off       fade
    {"x21N_emitCandle_", "fx_huopenhuo_",   ParticleToggle::Type, false,  true,   18,    21,     5.5f, 9,  0.3f},
    {"x21N_emitHama_",   "fx_ghostFire_",   ParticleSystem::Type, false,  true,   20,    23,     5.5f, 9,  0.3f},
    {"x21N_emitFrog_",   "x21xiaohama_",    ParticleToggle::Type, false,  false,  23.5f, 23.9f,  3.5f, 5,  0.3f},
    {"x21N_emitBigFrog", "x21N_emitwater_", ParticleToggle::Type, true,   false,  23.9f, 23.9f,  4,    4,  1},
};
// clang-format on

void Controller::Awake() {
    // Without a TimeOfDay the lamps are still found, and TurnAllOff works, but no hour switches
    // them.
    if (TimeOfDay* tod = sceneNode()->GetComponent<TimeOfDay>()) {
        tod->RegistOnUpdate(TimeOfDay::Callback::to<&Controller::OnTODUpdate>(*this));
        tod->RegistOnNextDay(TimeOfDay::Callback::to<&Controller::OnNextDay>(*this));
    }
    // NightLights keeps a reference to its row, so the table has to be static. Either node may be
    // null; its lists are then empty.
    for (const NightLights::Kind& kind : kindsOfLights)
        m_found.kinds.emplace_back(kind, *this, emitSurface.get(), dynamicObjs.get());
}

void Controller::TurnAllOff() {
    // The day's events are left where they were, so a lamp whose evening hour is still to come
    // lights up again then.
    for (NightLights& lights : m_found.kinds) lights.turnAllOff();
}

void Controller::OnTODUpdate(TimeOfDay& tod) {
    for (NightLights& lights : m_found.kinds) lights.follow(tod.time());
}

void Controller::OnNextDay(TimeOfDay&) {
    for (NightLights& lights : m_found.kinds) lights.beginDay();
}
