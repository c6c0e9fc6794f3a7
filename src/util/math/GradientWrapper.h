#pragma once

#include "util/math/Gradient.h"
#include "util/object/OwnRef.h"

// A record with a gradient of its own: a copy of it has another one.
class GradientWrapper {
public:
    static std::span<const Field> fields();

    using Gradient = OmbraEngine::Gradient;
    using ColorKey = OmbraEngine::GradientColorKey;
    using AlphaKey = OmbraEngine::GradientAlphaKey;

    Object* GradientData() const { return _gradient.get(); }
    void setGradientData(Object* data) { _gradient = as<Gradient>(data); } // anything else leaves it without

    // These throw without a gradient.
    OmbraEngine::Color Evaluate(float time) const { return _gradient->Evaluate(time); }
    void SetKeys(std::optional<std::vector<ColorKey>> colorKeys,
                 std::optional<std::vector<AlphaKey>> alphaKeys);
    GradientWrapper Clone() const;

private:
    OwnRef<Gradient> _gradient = make<Gradient>();
};
