#pragma once

#include "util/math/Color.h"
#include "util/object/TypeInfo.h"

#include <optional>
#include <vector>

namespace OmbraEngine {

struct GradientColorKey {
    static std::span<const Field> fields();
    Color color; // its opacity doesn't count
    float time = 0;
};

struct GradientAlphaKey {
    static std::span<const Field> fields();
    float alpha = 0, time = 0;
};

// Colours along a way from 0 to 1: straight from key to key, constant outside, and white without any. A key
// whose time isn't finite is an exception.
class Gradient final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using ColorKeys = std::vector<GradientColorKey>;
    using AlphaKeys = std::vector<GradientAlphaKey>;

    Color Evaluate(float time) const;

    const ColorKeys& colorKeys() const { return m_colorKeys; } // by time
    void setColorKeys(ColorKeys keys);
    const AlphaKeys& alphaKeys() const { return m_alphaKeys; }
    void setAlphaKeys(AlphaKeys keys);
    void SetKeys(std::optional<ColorKeys> colors, std::optional<AlphaKeys> alphas); // none: that list stays

private:
    ColorKeys m_colorKeys;
    AlphaKeys m_alphaKeys;
};

} // namespace OmbraEngine
