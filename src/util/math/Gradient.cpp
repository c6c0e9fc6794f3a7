/*
 * Blends colour and opacity over time from two independent lists of keys. The setters check and
 * sort each list, and Evaluate looks up both at the same time and joins the results. The binary
 * search in blendAt needs that order.
 */
#include "util/math/Gradient.h"

#include "util/math/Stored.h"

#include <fmt/format.h>

#include <algorithm>

namespace OmbraEngine {
namespace {

// Times are checked before sorting, as a NaN has no place in an order. The keys are a copy, so the
// gradient keeps its old list when this throws.
template <class Key> std::vector<Key> sortedByTime(std::vector<Key> keys) {
    for (const Key& key : keys)
        if (!std::isfinite(key.time))
            throw ArgumentException(fmt::format("A key of a gradient can't be at the time {}.", key.time));
    std::ranges::stable_sort(keys, {}, &Key::time);
    return keys;
}

// The value before the first key and after the last is that of the nearest key. Between alpha keys
// of 0 at time 0 and 1 at time 0.5, the time 0.125 gives 0.25.
template <class Key, class V> V blendAt(float time, const std::vector<Key>& keys, V Key::*value, V without) {
    if (keys.empty()) return without;
    // Searching for a strictly later key keeps the two times apart, so the blend has a length to
    // divide by. Where keys share a time, the last of them counts from there on.
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (next == keys.begin()) return keys.front().*value;
    if (next == keys.end()) return keys.back().*value;
    const Key &from = next[-1], &to = *next;
    return lerp(from.*value, to.*value, inverseLerp(from.time, to.time, time));
}

} // namespace

constinit TypeInfo Gradient::Type{describe<Gradient, Object>("OmbraEngine.Gradient")};

std::span<const Field> GradientColorKey::fields() {
    static constexpr Field all[]{
        stored<&GradientColorKey::color>("color"),
        stored<&GradientColorKey::time>("time"),
    };
    return all;
}

std::span<const Field> GradientAlphaKey::fields() {
    static constexpr Field all[]{
        stored<&GradientAlphaKey::alpha>("alpha"),
        stored<&GradientAlphaKey::time>("time"),
    };
    return all;
}

std::span<const Field> Gradient::fields() {
    static constexpr Field all[]{
        stored<&Gradient::setColorKeys>("colorKeys"),
        stored<&Gradient::setAlphaKeys>("alphaKeys"),
    };
    return all;
}

// The opacity blended with the colours is replaced by that of the alpha keys, or by 1 without any.
Color Gradient::Evaluate(float time) const {
    return blendAt(time, m_colorKeys, &GradientColorKey::color, Color::white())
        .withAlpha(blendAt(time, m_alphaKeys, &GradientAlphaKey::alpha, 1.0f));
}

void Gradient::setColorKeys(ColorKeys keys) { m_colorKeys = sortedByTime(std::move(keys)); }
void Gradient::setAlphaKeys(AlphaKeys keys) { m_alphaKeys = sortedByTime(std::move(keys)); }

void Gradient::SetKeys(std::optional<ColorKeys> colors, std::optional<AlphaKeys> alphas) {
    if (colors) setColorKeys(std::move(*colors));
    if (alphas) setAlphaKeys(std::move(*alphas));
}

} // namespace OmbraEngine
