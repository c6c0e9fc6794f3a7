/*
 * Holds the numbers of a controller's parameters for one animator, and tests conditions against
 * them. A value points to its parameter's definition, so the list given to the constructor must
 * outlive this and stay in place. Testing and using up are separate: hold() changes no number, and
 * useTriggers() sets triggers back to 0.
 */
#include "engine/animation/AnimatorValues.h"

#include <algorithm>
#include <fmt/format.h>

namespace OmbraEngine {

namespace {

using Kind = AnimatorParameter::Kind;
using Mode = AnimatorCondition::Mode;

// A code that isn't in the list shows as its number. Trigger can be left out below, since holds()
// answers for it before it gets to the exception.
template <class Code>
std::string nameOf(Code code, std::initializer_list<std::pair<Code, const char*>> names) {
    const auto found = std::ranges::find(names, code, &std::pair<Code, const char*>::first);
    return found != names.end() ? found->second : std::to_string(code);
}

std::string nameOf(Kind kind) {
    using enum Kind;
    return nameOf<Kind>(
        kind,
        {{Float, "Float"}, {Integer, "Int"}, {Bool, "Bool"}, {Vector, "Vector"}, {Rotation, "Rotation"}});
}

std::string nameOf(Mode mode) {
    using enum Mode;
    return nameOf<Mode>(mode, {{If, "If"},
                               {IfNot, "IfNot"},
                               {Greater, "Greater"},
                               {Less, "Less"},
                               {Equals, "Equals"},
                               {NotEqual, "NotEqual"}});
}

bool holds(const AnimatorCondition& condition, const AnimatorParameter& parameter, double value) {
    const Kind kind = parameter.kind;
    const Mode mode = condition.mode;
    // A Float value is rounded to float, so its threshold must be too: 0.1f is slightly more than
    // the double 0.1, and would count as greater than its own threshold.
    const double threshold = kind == Kind::Float ? float(condition.threshold) : condition.threshold;
    // The mode doesn't matter to a trigger: it holds while its number isn't 0.
    if (kind == Kind::Trigger) return value != 0;
    if (kind == Kind::Bool && (mode == Mode::If || mode == Mode::IfNot))
        return (value != 0) == (mode == Mode::If);
    if (kind == Kind::Float || kind == Kind::Integer) {
        if (mode == Mode::Greater) return value > threshold;
        if (mode == Mode::Less) return value < threshold;
    }
    if (kind == Kind::Integer && (mode == Mode::Equals || mode == Mode::NotEqual))
        return (value == threshold) == (mode == Mode::Equals);
    // Float with Equals ends here, for example, and so does any mode on a Vector or a Rotation.
    throw InvalidOperationException(fmt::format("mode not match type {}   {}: a condition on \"{}\"",
                                                nameOf(mode), nameOf(kind), parameter.name.text()));
}

} // namespace

AnimatorValues::AnimatorValues(std::span<const AnimatorParameter> parameters) {
    for (const AnimatorParameter& one : parameters)
        m_values.push_back({&one, one.kind == Kind::Float ? float(one.defaultValue) : one.defaultValue});
}

AnimatorValues::Value* AnimatorValues::find(std::int32_t hash) {
    for (Value& value : m_values)
        if (value.parameter->name.hash() == hash) return &value;
    return nullptr;
}

// Without conditions this is true. It stops at the first condition that fails, so an unsuitable
// mode after that one raises no exception.
bool AnimatorValues::hold(std::span<const AnimatorCondition> conditions) {
    return std::ranges::all_of(conditions, [&](const AnimatorCondition& condition) {
        const Value* value = find(condition.parameter.hash());
        return value && holds(condition, *value->parameter, value->number);
    });
}

void AnimatorValues::useTriggers(std::span<const AnimatorCondition> conditions) {
    for (const AnimatorCondition& condition : conditions) {
        Value* value = find(condition.parameter.hash());
        if (value && value->parameter->kind == Kind::Trigger && condition.mode == Mode::If) value->number = 0;
    }
}

} // namespace OmbraEngine
