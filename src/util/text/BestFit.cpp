#include "util/text/BestFit.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace OmbraEngine {

int findBestFit(int fontSize, int minSize, int maxSize, float room,
                const std::function<float(int)>& heightAt) {
    // A height that doesn't follow the size (pictures, no text at all) would let the guesses creep.
    constexpr int maxGuesses = 12;
    if (minSize > maxSize) return minSize;
    int low = minSize, high = maxSize, best = minSize;
    for (int size = std::clamp(fontSize, low, high), tries = 1;; ++tries) {
        const float height = heightAt(size);
        const bool fits = height <= room;
        if (fits) best = size;
        if (size == (fits ? high : low)) return best;
        if (fits)
            low = size + 1;
        else
            high = size - 1;

        // Lines get both higher and more with the size.
        const double guess = height > 0 ? size * std::sqrt(double(room / height)) : high;
        const bool isUsable = tries <= maxGuesses && !std::isnan(guess);
        size = isUsable ? static_cast<int>(std::clamp<double>(guess, low, high)) : std::midpoint(low, high);
    }
}

} // namespace OmbraEngine
