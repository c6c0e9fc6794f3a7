#pragma once

#include "util/Exceptions.h"

#include <optional>
#include <string_view>

namespace Peg {

// A pattern, or what it was given, is not as it must be.
struct PatternException : HostException {
    explicit PatternException(std::string_view message) : HostException("PatternException", message) {}
};

struct PatternImplementException : HostException {
    explicit PatternImplementException(std::string_view message)
        : HostException("PatternImplementException", message) {}
};

// A slice of a text that knows where it lies. The text must outlive it.
class Substring {
public:
    Substring() = default; // of no text: it has no value
    Substring(std::u16string_view wholeString, int begin, int length)
        : m_wholeString(wholeString), m_begin(begin), m_length(length) {
        const auto size = static_cast<std::ptrdiff_t>(wholeString.size());
        if (begin < 0 || length < 0 || begin > size || length > size - begin)
            throw PatternImplementException("invalid range");
    }

    std::u16string_view WholeString() const { return m_wholeString.value_or(std::u16string_view()); }
    int Begin() const { return m_begin; }
    int Length() const { return m_length; }
    int End() const { return m_begin + m_length; }

    bool HasValue() const { return m_wholeString.has_value(); }
    std::u16string_view Value() const { return WholeString().substr(m_begin, m_length); }
    operator std::u16string_view() const { return Value(); }

    friend bool operator==(const Substring& a, const Substring& b) { return a.Value() == b.Value(); }

private:
    std::optional<std::u16string_view> m_wholeString;
    int m_begin = 0;
    int m_length = 0;
};

} // namespace Peg
