#pragma once

#include "util/math/AnimationCurve.h"
#include "util/math/Color.h"
#include "util/math/Vector.h"

#include <optional>

// Describes one floating text. It is read once, when the text is made; only the curves stay shared.
class HUDTextItem final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    std::optional<std::string> text; // tags are shown as they stand
    OmbraEngine::Color color = OmbraEngine::Color::white();
    int fontSize = 20;

    float liftTime = 0;             // its life, in seconds
    OmbraEngine::Vector3 offset;    // where it starts
    OmbraEngine::Vector3 moveSpeed; // z doesn't count
    bool useGravity = false;
    bool canOverlapped = true;                               // else it is stacked with those of its kind
    Ref<OmbraEngine::AnimationCurve> alphaCurve, scaleCurve; // over its age; none: the default

    bool useShadow = false;
    OmbraEngine::Color shadowColor{0, 0, 0, 0.5f};
    OmbraEngine::Vector2 shadowDistance{1, -1};
    bool shadowUseGraphicAlpha = true;
};
