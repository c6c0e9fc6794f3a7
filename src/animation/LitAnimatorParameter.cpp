/*
 * Gives parameters their stored fields, hashes their names and finds a parameter by hash or by
 * text. A LitParameterName computes its hash when it is built, so a lookup by hash compares only
 * integers. Both lookups walk the list in order and pass over null elements.
 */
#include "animation/LitAnimatorParameter.h"

#include "util/Utf8.h"
#include "util/object/Field.h"

#include <limits>

constinit TypeInfo LitAnimatorParameter::Type{describe<LitAnimatorParameter, Object>("LitAnimatorParameter")};

std::span<const Field> LitAnimatorParameter::fields() {
    using P = LitAnimatorParameter;
    static constexpr Field all[]{
        stored<&P::kind>("type"),
        stored<&P::defaultBool>("defaultBool"),
        stored<&P::defaultFloat>("defaultFloat"),
        stored<&P::defaultInt>("defaultInt"),
        stored<&P::name>("name"),
    };
    return all;
}

// It counts UTF-16 units: a character beyond them is two.
std::int32_t LitParameterName::hashOf(std::string_view text) {
    // Unsigned, so that a long name wraps round instead of overflowing: "ab" gives 97 * 31 + 98 =
    // 3105, an empty name 0.
    std::uint32_t hash = 0;
    for (std::size_t at = 0; at < text.size();) {
        char32_t unit = utf8::next(text, at);
        if (unit > 0xFFFF) {
            // U+1F600 goes in as 0xD83D here, and then as 0xDE00 by the step that all units share.
            hash = hash * 31 + 0xD800 + ((unit - 0x10000) >> 10);
            unit = 0xDC00 + (unit & 0x3FF);
        }
        hash = hash * 31 + unit;
    }
    return std::int32_t(hash);
}

LitAnimatorParameter* findParameter(const LitAnimatorParameters& parameters, std::int32_t nameHash) {
    for (const auto& parameter : parameters)
        if (parameter && parameter->nameHash() == nameHash) return parameter.get();
    return nullptr;
}

LitAnimatorParameter* findParameter(const LitAnimatorParameters& parameters, std::string_view name) {
    for (const auto& parameter : parameters)
        if (parameter && parameter->name.text() == name) return parameter.get();
    return nullptr;
}
