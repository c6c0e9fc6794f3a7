#pragma once

#include "engine/graphics/RenderTexturePool.h"
#include "engine/graphics/ShaderGlobals.h"
#include "engine/graphics/Texture2D.h"

namespace OmbraEngine {

class Engine;
class Material;

// What all drawing shares: a part of the engine.
class Graphics {
public:
    explicit Graphics(Engine& engine);
    static Graphics& current();

    // Copies all of the source over all of the destination, scaled. No source is transparent, no destination
    // the screen. The active target stays what it is.
    static void Blit(const Texture* source, RenderTexture* destination);
    // The source becomes the material's main texture, and its shader draws that pass, or with -1 all in turn.
    // Without a shader that can draw, it copies.
    static void Blit(Texture* source, RenderTexture* destination, Material& material, int pass = -1);

    Surface& screen();                         // its picture, in the size that the screen has now
    Surface& surfaceOf(RenderTexture* target); // of none: the screen's
    Surface& activeSurface() { return surfaceOf(activeTarget.get()); }

    Ref<RenderTexture> activeTarget;
    RenderTexturePool pool;
    ShaderGlobals shaders;

    bool renderTexturesEnabled = true;
    int forcedMinAnisotropy = -1, maxAnisotropy = -1; // -1: no limit
    void SetGlobalAnisotropicFilteringLimits(int forcedMin, int globalMax);

private:
    friend class Texture2D;

    Surface m_screen;
    Ref<Texture2D> m_black, m_white;
};

} // namespace OmbraEngine
