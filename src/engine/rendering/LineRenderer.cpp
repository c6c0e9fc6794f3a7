/*
 * Keeps the points of a line, works out the box around it and thins the points out. The list
 * changes its length through setPositionCount, SetPositions and Simplify, and access to a single
 * point goes through checked(), which throws before the list is touched. Widths and colours are
 * plain values, of which bounds() reads the widths.
 */
#include "engine/rendering/LineRenderer.h"

#include "util/math/Segment.h"
#include "util/math/Stored.h"

#include <fmt/format.h>

namespace OmbraEngine {

constinit TypeInfo LineRenderer::Type{describe<LineRenderer, Renderer>("OmbraEngine.LineRenderer")};

std::span<const Field> LineRenderer::fields() {
    static constexpr Field all[]{
        // Goes through the setter, as the list itself is private; a stored list replaces the two
        // default points.
        stored<&LineRenderer::SetPositions>("positions"),
        stored<&LineRenderer::widthCurve>("widthCurve"),
        stored<&LineRenderer::startWidth>("startWidth"),
        stored<&LineRenderer::endWidth>("endWidth"),
        stored<&LineRenderer::widthMultiplier>("widthMultiplier"),
        stored<&LineRenderer::startColor>("startColor"),
        stored<&LineRenderer::endColor>("endColor"),
        stored<&LineRenderer::numCornerVertices>("numCornerVertices"),
        stored<&LineRenderer::numCapVertices>("numCapVertices"),
        stored<&LineRenderer::useWorldSpace>("useWorldSpace"),
        stored<&LineRenderer::loop>("loop"),
        stored<&LineRenderer::generateLightingData>("generateLightingData"),
        stored<&LineRenderer::textureMode>("textureMode"),
        stored<&LineRenderer::alignment>("alignment"),
    };
    return all;
}

Bounds LineRenderer::bounds() const {
    // There is no point to build a box around, so an empty box goes through inWorld instead.
    if (m_positions.empty()) return inWorld({});
    Bounds box = Bounds::around(m_positions);
    if (!useWorldSpace) box = inWorld(box);
    // Added after the change to world space, so the node's transform doesn't act on the width.
    // Widths 1 and 3 with a multiplier of -2 give |3 * -2| = 6.
    const float width = std::abs(std::max(startWidth, endWidth) * widthMultiplier);
    // A NaN or infinite width would spoil the whole box, so the box then stays as the points make
    // it.
    if (std::isfinite(width)) box.Expand(width);
    return box;
}

void LineRenderer::setPositionCount(int count) {
    constexpr int most = 100'000'000; // more is a mistake that would take all memory
    if (count < 0 || count > most)
        throw ArgumentOutOfRangeException("positionCount",
                                          fmt::format("{} is not from 0 to {}", count, most));
    m_positions.resize(static_cast<std::size_t>(count));
}

std::size_t LineRenderer::checked(int index) const {
    if (index < 0 || index >= positionCount())
        throw ArgumentOutOfRangeException(
            "index", fmt::format("{} is none of the line's {} positions", index, positionCount()));
    return static_cast<std::size_t>(index);
}

void LineRenderer::SetWidth(float start, float end) {
    startWidth = start;
    endWidth = end;
}

void LineRenderer::SetColors(Color start, Color end) {
    startColor = start;
    endColor = end;
}

// A stretch is split at its farthest point until all the points of each are near enough.
void LineRenderer::Simplify(float tolerance) {
    // The negated test turns away NaN as well as negative tolerances. Fewer than three points have
    // none between the ends to drop.
    if (m_positions.size() < 3 || !(tolerance >= 0)) return;
    std::vector<Vector3> kept{m_positions.front()};
    std::vector<std::size_t> ends{m_positions.size() - 1}; // of the stretches to come, the next one last
    // Points with x 0, 1, 2, 3 and y 0, 0, 5, 0 and a tolerance of 1: the third is 5 away from the
    // stretch between the ends, so it becomes the nearer end. The second is about 0.93 away from
    // the stretch up to it and is dropped; the third and the last are kept. A split lies strictly
    // inside its stretch, so the loop ends.
    for (std::size_t start = 0; !ends.empty();) {
        const std::size_t end = ends.back();
        std::size_t farthest = start;
        // Starting at the tolerance means that only a point farther away than it can move farthest
        // off start, which is what the test after the loop relies on.
        float most = tolerance;
        for (std::size_t i = start + 1; i < end; ++i) {
            const float distance = distanceToSegment(m_positions[i], m_positions[start], m_positions[end]);
            if (distance > most) std::tie(farthest, most) = std::pair(i, distance);
        }
        if (farthest != start) {
            ends.push_back(farthest);
        } else {
            kept.push_back(m_positions[end]);
            ends.pop_back();
            start = end;
        }
    }
    m_positions = std::move(kept);
}

} // namespace OmbraEngine
