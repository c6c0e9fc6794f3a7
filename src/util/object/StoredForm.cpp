#include "util/object/StoredForm.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>

namespace {

// Nothing but so many numbers, or nothing is written.
template <class Number> bool parse(std::string_view text, std::span<Number> to) {
    const char *at = text.data(), *end = at + text.size();
    const auto skipBlanks = [&] { at = std::find_if(at, end, [](char c) { return c != ' '; }); };
    std::vector<Number> numbers(to.size());
    for (Number& number : numbers) {
        skipBlanks();
        const auto [stop, error] = std::from_chars(at, end, number);
        if (error != std::errc() || (stop != end && *stop != ' ')) return false;
        at = stop;
    }
    skipBlanks();
    if (at == end) std::ranges::copy(numbers, to.begin());
    return at == end;
}

[[noreturn]] void refuse(std::string_view text, std::string_view expected) {
    throw FormatException(fmt::format("\"{:.80}\" is not {}", text, expected));
}

} // namespace

void StoredValue::numbers(std::span<float> to) {
    if (!parse(text(), to))
        refuse(text(), to.size() == 1 ? "a number" : fmt::format("{} numbers", to.size()));
}

double StoredValue::number() {
    double value = 0;
    if (!parse(text(), std::span(&value, 1))) refuse(text(), "a number");
    return value;
}

std::int64_t StoredValue::integer(std::int64_t min, std::int64_t max) {
    std::int64_t value = 0;
    if (!parse(text(), std::span(&value, 1)) || value < min || value > max)
        refuse(text(), fmt::format("an integer from {} to {}", min, max));
    return value;
}
