/*
 * Finds the nearest canvas when a renderer is enabled or its surroundings change, has it renumber,
 * and drops the depth where none will draw it.
 */
#include "engine/ui/CanvasRenderer.h"

#include "engine/ui/Canvas.h"

namespace OmbraEngine {

constinit TypeInfo CanvasRenderer::Type{describe<CanvasRenderer, Component>("OmbraEngine.CanvasRenderer")};

void CanvasRenderer::findCanvas() {
    const Canvas* canvas = Canvas::nearest(sceneNode());
    if (canvas) canvas->renumber();
    if (!canvas || !canvas->rootCanvas()->enabled()) m_drawn.depth = -1; // no pass will come by
}

} // namespace OmbraEngine
