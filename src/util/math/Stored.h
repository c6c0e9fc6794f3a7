/*
 * Reads math values from their stored form. The StoredForm specializations share one read from
 * StoredFloats, and all but the matrix add the names of their floats, in the order of the members.
 */
#pragma once

#include "util/math/Math.h"
#include "util/object/Field.h"

#include <bit>

// Vectors, rotations, colours and rectangles are stored as their floats, with blanks between them: "0 2 0".
template <class V> struct StoredFloats {
    static void read(V& value, StoredValue& from) {
        // The count follows from the size: 12 bytes of Vector3 are 3 floats. V must therefore hold
        // nothing but floats, in stored order.
        std::array<float, sizeof(V) / sizeof(float)> floats;
        from.numbers(floats);
        // Assigned last, so value keeps its old content if numbers throws.
        value = std::bit_cast<V>(floats);
    }
};

template <> struct StoredForm<OmbraEngine::Vector2> : StoredFloats<OmbraEngine::Vector2> {
    static constexpr std::string_view floats[]{"x", "y"};
};
template <> struct StoredForm<OmbraEngine::Vector3> : StoredFloats<OmbraEngine::Vector3> {
    static constexpr std::string_view floats[]{"x", "y", "z"};
};
template <> struct StoredForm<OmbraEngine::Vector4> : StoredFloats<OmbraEngine::Vector4> {
    static constexpr std::string_view floats[]{"x", "y", "z", "w"};
};
template <> struct StoredForm<OmbraEngine::Quaternion> : StoredFloats<OmbraEngine::Quaternion> {
    static constexpr std::string_view floats[]{"x", "y", "z", "w"};
};
template <> struct StoredForm<OmbraEngine::Color> : StoredFloats<OmbraEngine::Color> {
    static constexpr std::string_view floats[]{"r", "g", "b", "a"};
};
// The last two are a size, not a corner: "2 3 10 20" ends at x 12 and y 23.
template <> struct StoredForm<OmbraEngine::Rect> : StoredFloats<OmbraEngine::Rect> {
    static constexpr std::string_view floats[]{"x", "y", "width", "height"};
};
// Of the 16 numbers, the translation is the 4th, 8th and 12th.
template <> struct StoredForm<OmbraEngine::Matrix4x4> : StoredFloats<OmbraEngine::Matrix4x4> {}; // row by row
