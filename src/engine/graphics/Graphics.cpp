#include "engine/graphics/Graphics.h"

#include "engine/Engine.h"

namespace OmbraEngine {

Graphics::Graphics(Engine& engine) {
    engine.rendering.add([this] { pool.endFrame(); });
}

Graphics& Graphics::current() { return enginePart<Graphics>(); }

void Graphics::Blit(const Texture* source, RenderTexture* destination) {
    Surface& target = current().surfaceOf(destination);
    if (isNull(source))
        target.clear({});
    else
        source->drawInto(target);
}

Surface& Graphics::screen() {
    const Screen& display = Engine::current().screen;
    m_screen.resize(display.width, display.height);
    return m_screen;
}

Surface& Graphics::surfaceOf(RenderTexture* target) { return isNull(target) ? screen() : target->surface(); }

void Graphics::SetGlobalAnisotropicFilteringLimits(int forcedMin, int globalMax) {
    forcedMinAnisotropy = forcedMin;
    maxAnisotropy = globalMax;
}

} // namespace OmbraEngine
