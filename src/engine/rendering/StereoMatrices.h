#pragma once

#include "util/math/Matrix4x4.h"

#include <array>
#include <optional>

namespace OmbraEngine {

// One matrix of a camera for the left eye (0) and the right (1), where somebody has set it. Any other eye is
// an error.
class StereoMatrices {
public:
    Matrix4x4 get(int eye, const Matrix4x4& otherwise) const;
    void set(int eye, const Matrix4x4& matrix);
    void reset() { m_matrices = {}; }

private:
    std::array<std::optional<Matrix4x4>, 2> m_matrices;
};

} // namespace OmbraEngine
