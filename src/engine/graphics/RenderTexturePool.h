#pragma once

#include "engine/graphics/RenderTexture.h"

namespace OmbraEngine {

// Render textures that are needed for a moment, and again in the next frame.
class RenderTexturePool {
public:
    static constexpr int framesKept = 16;

    Ref<RenderTexture> lend(const RenderTextureDescriptor& descriptor); // as good as new
    void takeBack(RenderTexture& texture);                              // nothing, unless it is lent
    void endFrame(); // destroys those that lay unused for too long

private:
    struct Idle {
        Ref<RenderTexture> texture;
        int frames = 0;
    };
    std::vector<Idle> m_idle;
    std::vector<Weak<RenderTexture>> m_lent; // who forgets to give one back frees it by letting go
};

} // namespace OmbraEngine
