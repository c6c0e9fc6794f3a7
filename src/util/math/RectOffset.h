#pragma once

#include "util/math/Rect.h"
#include "util/object/TypeInfo.h"

namespace OmbraEngine {

// Margins around a rectangle. It is an object: whoever holds it sees what the others change.
class RectOffset final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    int left = 0, right = 0, top = 0, bottom = 0;

    RectOffset() = default;
    RectOffset(int left, int right, int top, int bottom)
        : left(left), right(right), top(top), bottom(bottom) {}

    int horizontal() const; // left and right
    int vertical() const;

    // y points up: the bottom margin is at the rectangle's y.
    Rect Enlarge(Rect rect) const;
    Rect Reduce(Rect rect) const;

    std::string ToString() const override;
};

} // namespace OmbraEngine
