/*
 * Writes boxes, matrices and rays as text. Their vectors all go through inBrackets, which has
 * patternOf translate the format into a pattern of fmt once and then applies it to each component.
 */
#include "util/math/Formatted.h"

#include "util/Exceptions.h"
#include "util/math/Bounds.h"
#include "util/math/Matrix4x4.h"
#include "util/math/Ray.h"

#include <fmt/format.h>

#include <charconv>

namespace OmbraEngine {
namespace {

constexpr unsigned mostDigits = 99;

// The same format in the words of fmt.
std::string patternOf(std::string_view format) {
    if (format.empty()) return "{:.1f}";
    if (format == "0") return "{:.0f}";
    // The zeros after the point are counted: "0.000" has 5 characters, which gives 3 decimals.
    if (format.starts_with("0.") && format.find_first_not_of('0', 2) == format.npos)
        return fmt::format("{{:.{}f}}", format.size() - 2);

    const char kind = format[0] == 'F' ? 'f' : format[0], *last = format.data() + format.size();
    // These stay in force when no digits follow the letter, since from_chars then leaves the
    // number untouched: "F" means two decimals.
    unsigned digits = kind == 'f' ? 2 : 6;
    const auto [end, error] = std::from_chars(format.data() + 1, last, digits);
    // Characters left after the digits are refused. A number too large for unsigned also leaves
    // the default in digits, so only the error code tells it apart from a missing one.
    if (std::string_view("fEeGg").find(kind) == format.npos || end != last || digits > mostDigits ||
        error == std::errc::result_out_of_range)
        throw FormatException(fmt::format("\"{:.80}\" is no format for numbers", format));
    return fmt::format("{{:.{}{}}}", digits, kind);
}

template <AnyVector V> std::string inBrackets(V vector, std::string_view format) {
    const std::string pattern = patternOf(format);
    std::string text;
    // The size of the vector gives its number of components, so one template serves three and
    // four.
    for (int axis = 0; axis < int(sizeof vector / sizeof(float)); ++axis)
        text += (axis ? ", " : "(") + fmt::format(fmt::runtime(pattern), vector[axis]);
    return text + ")";
}

} // namespace

std::string formatted(const Bounds& bounds, std::string_view format) {
    return "center " + inBrackets(bounds.center, format) + ", extents " + inBrackets(bounds.extents, format);
}

std::string formatted(const Matrix4x4& matrix, std::string_view format) {
    std::string text;
    for (int row = 0; row < 4; ++row) text += inBrackets(matrix.GetRow(row), format) + "\n";
    return text;
}

std::string formatted(const Ray& ray, std::string_view format) {
    return "from " + inBrackets(ray.origin, format) + " along " + inBrackets(ray.direction, format);
}

} // namespace OmbraEngine
