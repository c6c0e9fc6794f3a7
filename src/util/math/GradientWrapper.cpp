/*
 * Passes new keys on to the gradient that the record holds, and copies the record together with
 * it.
 */
#include "util/math/GradientWrapper.h"

#include "util/object/Field.h"

std::span<const Field> GradientWrapper::fields() {
    static constexpr Field all[]{stored<&GradientWrapper::_gradient>("_gradient")};
    return all;
}

void GradientWrapper::SetKeys(std::optional<std::vector<ColorKey>> colorKeys,
                              std::optional<std::vector<AlphaKey>> alphaKeys) {
    _gradient->SetKeys(std::move(colorKeys), std::move(alphaKeys));
}

// Copying the record copies its gradient, so later changes to one don't show in the other.
GradientWrapper GradientWrapper::Clone() const { return _gradient ? *this : throw NullReferenceException(); }
