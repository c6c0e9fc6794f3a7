/*
 * Keeps a matrix for each eye and answers with the caller's own where none was set. get and set
 * both go through indexOf, which throws for a wrong eye before the array is touched.
 */
#include "engine/rendering/StereoMatrices.h"

#include "util/Exceptions.h"

#include <fmt/format.h>

namespace OmbraEngine {

namespace {

std::size_t indexOf(int eye) {
    if (eye != 0 && eye != 1)
        throw ArgumentOutOfRangeException("eye", fmt::format("there is no eye {}", eye));
    return static_cast<std::size_t>(eye);
}

} // namespace

Matrix4x4 StereoMatrices::get(int eye, const Matrix4x4& otherwise) const {
    return m_matrices[indexOf(eye)].value_or(otherwise);
}
void StereoMatrices::set(int eye, const Matrix4x4& matrix) { m_matrices[indexOf(eye)] = matrix; }

} // namespace OmbraEngine
