#pragma once

#include "engine/graphics/Texture2D.h"

// The fog's colour by direction and distance, as one texture for all shaders: a blend of two others, level by
// level.
class MipFog {
public:
    using Texture2D = OmbraEngine::Texture2D;
    static constexpr int fogTexSize = 128, fogTexMipCount = 8;

    Texture2D* defaultMipfogTexture(); // plain blue
    Texture2D* qxFogTex();             // the result
    void destroyResult();

    // Null for one of another size, or whose levels can't be read. An error names it, once.
    const Texture2D* usable(const Texture2D* texture);

    // Takes usable ones. Without a pull of its own, alpha goes to 1 as far as the blend is on a side without
    // a texture.
    void BlendMipFogTexture(const Texture2D* from, const Texture2D* to, float blend,
                            std::optional<float> blendAlphaToOne);

private:
    void mix(const Texture2D& from, const Texture2D& to, float blend, float alphaToOne);

    Ref<Texture2D> m_default, m_result;
    std::vector<std::int32_t> m_refused; // by their ids
};
