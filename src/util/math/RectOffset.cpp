/*
 * Grows and shrinks rectangles by four whole-number margins, which it also lists by name as
 * fields.
 */
#include "util/math/RectOffset.h"

#include "util/Numbers.h"
#include "util/object/Field.h"

#include <fmt/format.h>

namespace OmbraEngine {

constinit TypeInfo RectOffset::Type{describe<RectOffset, Object>("OmbraEngine.RectOffset")};

std::span<const Field> RectOffset::fields() {
    // Static, so the returned span stays valid after the call.
    static constexpr Field all[]{
        stored<&RectOffset::left>("left"),
        stored<&RectOffset::right>("right"),
        stored<&RectOffset::top>("top"),
        stored<&RectOffset::bottom>("bottom"),
    };
    return all;
}

// Added as double, which holds the sum exactly: as int, 2147483647 + 1 would overflow before
// toInteger gets it.
int RectOffset::horizontal() const { return toInteger<int>(double(left) + right); }
int RectOffset::vertical() const { return toInteger<int>(double(top) + bottom); }

// With left 2 and right 3, x 10 and width 20 become 8 and 25: the right edge moves from 30 to 33.
Rect RectOffset::Enlarge(Rect rect) const {
    return {rect.x - left, rect.y - bottom, rect.width + horizontal(), rect.height + vertical()};
}

// Margins wider than the rectangle leave a size below 0: width 4 less 3 and 3 is -2.
Rect RectOffset::Reduce(Rect rect) const {
    return {rect.x + left, rect.y + bottom, rect.width - horizontal(), rect.height - vertical()};
}

std::string RectOffset::ToString() const {
    return fmt::format("left {}, right {}, top {}, bottom {}", left, right, top, bottom);
}

} // namespace OmbraEngine
