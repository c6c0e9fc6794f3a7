/*
 * Copies a texture to a target or draws it there through a material's shader, and finds the
 * surface that a target stands for. The form with a material falls back on the plain copy when its
 * shader can't draw. A null target leads to the screen's picture in both.
 */
#include "engine/graphics/Graphics.h"

#include "engine/Engine.h"
#include "engine/graphics/Material.h"

#include <fmt/format.h>

namespace OmbraEngine {

Graphics::Graphics(Engine& engine) {
    // The callback holds `this`, so this object must stay in place for as long as the engine can
    // call it.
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

void Graphics::Blit(Texture* source, RenderTexture* destination, Material& material, int pass) {
    const Ref<Shader> shader = material.shader;
    // Checked before the material is touched, so a bad number changes nothing. With two passes, 0
    // and 1 are accepted, and -1 draws both.
    if (shader && pass != -1 && !material.SetPass(pass))
        throw ArgumentOutOfRangeException("pass", fmt::format("{} has no pass {}", shader->ToString(), pass));
    material.setMainTexture(source);
    if (!shader || !shader->draw) return Blit(source, destination);
    if (pass != -1) return shader->draw(material, pass, source, destination);
    for (int each = 0; each < shader->passCount; ++each) shader->draw(material, each, source, destination);
}

Surface& Graphics::screen() {
    const Screen& display = Engine::current().screen;
    // Fitted at each request, so the picture follows a change of the screen's size.
    m_screen.resize(display.width, display.height);
    return m_screen;
}

Surface& Graphics::surfaceOf(RenderTexture* target) { return isNull(target) ? screen() : target->surface(); }

void Graphics::SetGlobalAnisotropicFilteringLimits(int forcedMin, int globalMax) {
    forcedMinAnisotropy = forcedMin;
    maxAnisotropy = globalMax;
}

} // namespace OmbraEngine
