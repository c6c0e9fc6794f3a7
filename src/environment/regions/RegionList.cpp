/*
 * Finds the region that a point is in and remembers its index between calls. CurRegion only reads
 * what the last Tick found, so it is -1 before the first.
 */
#include "environment/regions/RegionList.h"

#include <algorithm>
#include <utility>

void RegionList::AddRegion(std::int32_t id, float left, float top, float right, float bottom) {
    m_RegionList.push_back({id, OmbraEngine::Rect::fromMinMax({left, top}, {right, bottom})});
}

bool RegionList::Tick(float x, float y) {
    const auto found = std::ranges::find_if(m_RegionList, [&](const Region& region) {
        return region.rc.contains({x, y});
    });
    const std::ptrdiff_t index = found == m_RegionList.end() ? -1 : found - m_RegionList.begin();
    // Stores the new index and compares it with the former one, so going from region 0 to none
    // also counts as a change.
    return std::exchange(m_nCurRegion, index) != index;
}

std::int32_t RegionList::CurRegion() const {
    return m_nCurRegion < 0 ? -1 : m_RegionList[std::size_t(m_nCurRegion)].id;
}
