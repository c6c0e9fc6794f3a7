#pragma once

#include <functional>

namespace OmbraEngine {

// The largest size within the limits at which a text is no higher than its room; the smallest if there is
// none. The search begins at the font size, and needs a handful of tries.
int findBestFit(int fontSize, int minSize, int maxSize, float room,
                const std::function<float(int size)>& heightAt);

} // namespace OmbraEngine
