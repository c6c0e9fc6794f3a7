#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/ReflectionProbe.h"
#include "engine/rendering/Renderer.h"
#include "util/math/AnimationCurve.h"
#include "util/math/Gradient.h"
#include "util/object/OwnRef.h"

// The day of a map that has a sun of its own: a clock that starts at noon, and gradients and curves, from
// midnight at 0 to midnight at 1, by which it drives sun, sky, fog and stars.
class TimeOfDay final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    float time() const { return _time; } // hours, from 0 to below 24
    void setTime(float hours);           // wraps; one that isn't finite changes nothing
    float normalizedTime() const { return _time / 24; }
    float speed = 1;       // hours a second
    bool isPlaying = true; // else neither the clock runs nor anything follows it

    // A member of a component that follows the clock. It is called once, however often it was registered.
    struct Callback {
        Weak<Component> target;
        void (*call)(Component& target, TimeOfDay& tod);
        bool operator==(const Callback&) const = default;

        template <auto Member, class T> static Callback to(T& target) {
            return {&target, [](Component& self, TimeOfDay& tod) { (static_cast<T&>(self).*Member)(tod); }};
        }
    };
    void RegistOnUpdate(const Callback& callback);  // after each change
    void RegistOnNextDay(const Callback& callback); // before that, when it has wrapped

    using Gradient = OwnRef<OmbraEngine::Gradient>;
    using Curve = OwnRef<OmbraEngine::AnimationCurve>;

    bool applySun = true;
    Weak<OmbraEngine::Light> sun;
    Weak<OmbraEngine::Transform> dorm; // the dome, which turns against the sun
    Gradient sunColor;
    Curve sunIntensity;
    float sunMultiplier = 1, latitude = 0;

    bool applySky = true;
    Ref<OmbraEngine::Material> skyBox; // without one, the scene's
    Gradient skyTint;
    Curve skyExposure;
    OmbraEngine::Color groundMultiColor{0.728f, 0.698f, 0.682f, 1};
    float skyMultiplier = 1; // only kept

    bool applyFog = true;
    Gradient fogColor;
    Curve fogDensity; // at 0 the fog is left as it is
    float fogMultiplier = 0.05f;

    bool applyRefectionProbe = true;
    Weak<OmbraEngine::ReflectionProbe> reflectionProbe; // follows the sun's intensity
    float refectionMultiplier = 1;

    bool applyStarry = true;
    Weak<OmbraEngine::Renderer> starryRenderer;
    Curve starryCurve;
    float starryMultiplier = 1;

    void Start() override { setTime(12); }
    void Update() override;

private:
    // One that is missing counts as an empty one.
    OmbraEngine::Color now(const Gradient& gradient) const;
    float now(const Curve& curve) const;

    void tell(const std::vector<Callback>& callbacks);
    void moveSun();
    void tintSky();
    void showStars();

    float _time = 0;
    NotCopied<std::vector<Callback>> onUpdateDo, onNextDay;
};
