#pragma once

#include <span>
#include <unordered_map>
#include <vector>

namespace OmbraEngine {
class Canvas;
}

namespace OmbraEngine::UI {

class Graphic;

// Which of the graphics that are active and enabled belong to which canvas. They see to that themselves.
class GraphicRegistry {
public:
    static GraphicRegistry& instance();

    std::span<Graphic* const> GetGraphicsForCanvas(const Canvas* canvas) const; // until one comes or goes
    void move(Graphic& graphic, const Canvas* to);                              // null: out of all

private:
    void remove(Graphic& graphic);

    std::unordered_map<const Canvas*, std::vector<Graphic*>> m_graphics;
};

} // namespace OmbraEngine::UI
