/*
 * Keeps an unordered list of graphics for each canvas. Each graphic remembers its canvas and its
 * place in that list, so moving it needs no search.
 */
#include "ui/graphics/GraphicRegistry.h"

#include "engine/Engine.h"
#include "ui/graphics/Graphic.h"

namespace OmbraEngine::UI {

GraphicRegistry& GraphicRegistry::instance() { return enginePart<GraphicRegistry>(); }

std::span<Graphic* const> GraphicRegistry::GetGraphicsForCanvas(const Canvas* canvas) const {
    const auto found = m_graphics.find(canvas);
    if (found == m_graphics.end()) return {};
    return found->second;
}

void GraphicRegistry::move(Graphic& graphic, const Canvas* to) {
    if (graphic.m_state.listedFor == to) return;
    // Must come before listedFor is overwritten, because remove finds the old list through it.
    if (graphic.m_state.listedFor) remove(graphic);
    graphic.m_state.listedFor = to;
    if (!to) return;
    std::vector<Graphic*>& graphics = m_graphics[to];
    graphic.m_state.listedAt = graphics.size();
    graphics.push_back(&graphic);
}

void GraphicRegistry::remove(Graphic& graphic) {
    const auto entry = m_graphics.find(graphic.m_state.listedFor);
    std::vector<Graphic*>& graphics = entry->second;
    const std::size_t place = graphic.m_state.listedAt;
    // The last entry fills the gap: taking A out of A, B, C leaves C, B, and C's place becomes 0.
    graphics[place] = graphics.back();
    graphics[place]->m_state.listedAt = place;
    graphics.pop_back();
    if (graphics.empty()) m_graphics.erase(entry);
}

} // namespace OmbraEngine::UI
