/*
 * Runs a clock of 24 hours and sets sun, sky, fog, reflection and stars by it. The clock is
 * changed through setTime, which wraps the hours and then tells the registered callbacks. Update
 * first moves the clock and then evaluates the gradients and curves at the new time, so all that
 * it drives in a frame shows the same hour.
 */
#include "environment/sky/TimeOfDay.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/rendering/RenderSettings.h"
#include "util/math/Stored.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo TimeOfDay::Type{describe<TimeOfDay, ScriptBehaviour>("TimeOfDay")};

std::span<const Field> TimeOfDay::fields() {
    // The time is listed with its getter and setter, so that a value written through its entry
    // passes through setTime.
    static constexpr Field all[]{
        stored<&TimeOfDay::applySun>("applySun"),
        stored<&TimeOfDay::sunColor>("sunColor"),
        stored<&TimeOfDay::sunIntensity>("sunIntensity"),
        stored<&TimeOfDay::sunMultiplier>("sunMultiplier"),
        stored<&TimeOfDay::latitude>("latitude"),
        stored<&TimeOfDay::applySky>("applySky"),
        stored<&TimeOfDay::skyTint>("skyTint"),
        stored<&TimeOfDay::skyExposure>("skyExposure"),
        stored<&TimeOfDay::skyMultiplier>("skyMultiplier"),
        stored<&TimeOfDay::applyFog>("applyFog"),
        stored<&TimeOfDay::fogColor>("fogColor"),
        stored<&TimeOfDay::fogDensity>("fogDensity"),
        stored<&TimeOfDay::fogMultiplier>("fogMultiplier"),
        stored<&TimeOfDay::applyRefectionProbe>("applyRefectionProbe"),
        stored<&TimeOfDay::refectionMultiplier>("refectionMultiplier"),
        stored<&TimeOfDay::reflectionProbe>("reflectionProbe"),
        stored<&TimeOfDay::applyStarry>("applyStarry"),
        stored<&TimeOfDay::starryCurve>("starryCurve"),
        stored<&TimeOfDay::starryRenderer>("starryRenderer"),
        stored<&TimeOfDay::starryMultiplier>("starryMultiplier"),
        stored<&TimeOfDay::speed>("speed"),
        stored<&TimeOfDay::sun>("sun"),
        stored<&TimeOfDay::dorm>("dorm"),
        stored<&TimeOfDay::isPlaying>("isPlaying"),
        stored<&TimeOfDay::skyBox>("skyBox"),
        stored<&TimeOfDay::groundMultiColor>("groundMultiColor"),
        stored<&TimeOfDay::time, &TimeOfDay::setTime>("_time"),
    };
    return all;
}

// ---- The clock

void TimeOfDay::setTime(float hours) {
    if (!std::isfinite(hours)) return;
    _time = std::fmod(hours, 24.f);
    // Brings a negative rest into the day: -1 becomes 23. A tiny one such as -1e-9 would round to
    // 24 itself when 24 is added, so the result is held at the largest float below it.
    if (_time < 0) _time = std::min(_time + 24, std::nextafter(24.f, 0.f));
    // Differs just when the hours lay outside the day, so going back over midnight counts too. A
    // jump over several days is told once: 49 becomes 1 with a single call.
    if (_time != hours) tell(onNextDay);
    tell(onUpdateDo);
}

static void registerOnce(std::vector<TimeOfDay::Callback>& callbacks, const TimeOfDay::Callback& callback) {
    // Drops callbacks whose target is gone along with an equal one, so registering again moves a
    // callback to the end of the order.
    std::erase_if(callbacks, [&](const auto& known) { return !known.target || known == callback; });
    callbacks.push_back(callback);
}
void TimeOfDay::RegistOnUpdate(const Callback& callback) { registerOnce(onUpdateDo, callback); }
void TimeOfDay::RegistOnNextDay(const Callback& callback) { registerOnce(onNextDay, callback); }

void TimeOfDay::tell(const std::vector<Callback>& callbacks) {
    // Goes by index and asks for the size each time, because a callback may register another and
    // so reallocate the list.
    for (std::size_t i = 0; i < callbacks.size(); ++i)
        if (Component* target = callbacks[i].target.get()) callbacks[i].call(*target, *this);
}

// ---- What follows it

Color TimeOfDay::now(const Gradient& gradient) const {
    return gradient ? gradient->Evaluate(normalizedTime()) : Color::white();
}
float TimeOfDay::now(const Curve& curve) const { return curve ? curve->Evaluate(normalizedTime()) : 0; }

void TimeOfDay::Update() {
    if (!isPlaying) return;
    // A speed of 0 holds the hour and tells no callbacks, but what follows below is still set in
    // each frame.
    if (speed != 0) setTime(_time + Engine::current().time.deltaTime * speed);
    if (applySun && sun) moveSun();
    if (applySky) tintSky();
    if (const float density = now(fogDensity) * fogMultiplier; applyFog && density > 0) {
        enginePart<RenderSettings>().fogColor = now(fogColor);
        enginePart<RenderSettings>().fogDensity = density;
    }
    // Takes the curve without sunMultiplier, so that dimming the sun by it leaves the reflections
    // alone.
    if (applyRefectionProbe && reflectionProbe)
        reflectionProbe->intensity = now(sunIntensity) * refectionMultiplier;
    if (applyStarry && starryRenderer) showStars();
}

void TimeOfDay::moveSun() {
    sun->color = now(sunColor);
    sun->intensity = now(sunIntensity) * sunMultiplier;
    // Degrees about the right axis: -90 at midnight, 0 at 6, 90 at noon and 180 at 18.
    const float height = normalizedTime() * 360 - 90;
    const Quaternion course = Quaternion::AngleAxis(latitude - 90, Vector3::up());
    sun->transform()->setLocalRotation(Quaternion::AngleAxis(height, Vector3::right()) * course);
    if (dorm) dorm->setRotation(Quaternion::AngleAxis(-height, Vector3::right()) * course);
}

void TimeOfDay::tintSky() {
    static const PropertyId tint{"_SkyTint"}, ground{"_GroundColor"}, exposure{"_Exposure"};
    // The scene's material is held from then on, so another skybox set in the render settings
    // later isn't taken up while this one is there.
    if (!skyBox) skyBox = enginePart<RenderSettings>().skybox;
    if (!skyBox) return;
    skyBox->SetColor(tint, now(skyTint));
    skyBox->SetColor(ground, now(skyTint) * groundMultiColor);
    skyBox->SetFloat(exposure, now(skyExposure));
}

void TimeOfDay::showStars() {
    static const PropertyId tint{"_TintColor"};
    const float visibility = now(starryCurve) * starryMultiplier;
    starryRenderer->sceneNode()->SetActive(visibility > 0);
    // Asked again, since switching the node may run scripts that take the renderer away. The
    // visibility goes into the alpha; the color itself stays fixed.
    if (Material* material = starryRenderer ? starryRenderer->material() : nullptr)
        material->SetColor(tint, {0.5f, 0.5f, 0.5f, visibility});
}
