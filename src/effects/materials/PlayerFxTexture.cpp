/*
 * Steps through a list of textures and writes the chosen one into the materials of a model. Start
 * collects the renderers once, so those that join the model later are not reached. The button
 * calls Next, which moves the index and hands the texture to SetTexture.
 */
#include "effects/materials/PlayerFxTexture.h"

#include "engine/Engine.h"
#include "engine/gui/GUI.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo PlayerFxTexture::Type{describe<PlayerFxTexture, ScriptBehaviour>("PlayerFxTexture")};

std::span<const Field> PlayerFxTexture::fields() {
    static constexpr Field all[]{
        stored<&PlayerFxTexture::textures>("textures"),
        stored<&PlayerFxTexture::index>("index"),
        stored<&PlayerFxTexture::target>("target"),
        stored<&PlayerFxTexture::propertyName>("propertyName"),
    };
    return all;
}

void PlayerFxTexture::Start() {
    if (!target) target = sceneNode()->parent();
    if (!target) return;
    const auto found = target->GetComponentsInChildren<Renderer>();
    renderers.assign(found.begin(), found.end());
}

void PlayerFxTexture::Next(int delta) {
    if (textures.empty()) return;
    // The sum is made in 64 bits so that a large delta cannot overflow. A step past the end lands
    // on the first texture however far it goes: of three, index 2 and delta 2 give 0, not 1.
    const std::int64_t next = std::int64_t{index} + delta, count = std::ssize(textures);
    index = static_cast<int>(next < 0 ? count - 1 : next >= count ? 0 : next);
    SetTexture(textures.begin()[index].get());
}

void PlayerFxTexture::SetTexture(Texture* texture) {
    for (const Weak<Renderer>& renderer : renderers) {
        if (!renderer) continue;
        // The materials are shared, so other renderers that use them change too.
        for (const Ref<Material>& material : renderer->sharedMaterials)
            if (material && material->GetTexture(propertyName)) material->SetTexture(propertyName, texture);
    }
}

void PlayerFxTexture::OnGUI() {
    const Screen& screen = Engine::current().screen;
    const auto width = float(screen.width), height = float(screen.height);
    // On a screen of 1920 by 1080 the button is 96 wide and about 63 high, at 1824, 540.
    if (GUI::Button({0.95f * width, 0.5f * height, 0.05f * width, 0.05f * width * 0.66f}, "Fx")) Next(1);
}
