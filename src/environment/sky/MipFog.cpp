/*
 * Blends two fog textures into one and hands the result to the shaders as a global texture.
 * Callers pass candidates through usable, which turns misfits into null; BlendMipFogTexture then
 * decides what stands in for a missing one, and mix fills the result level by level. The default
 * and the result are made on demand, and again when they no longer fit.
 */
#include "environment/sky/MipFog.h"

#include "engine/Log.h"
#include "engine/graphics/Shader.h"
#include "environment/sky/SkyNames.h"
#include "native/FogBlend.h"

#include <fmt/format.h>

using namespace OmbraEngine;

// mix reads as many pixels from each source as the result's level has, so a smaller texture would
// be read past its end. A side of 128 halves down to 1 in 8 levels.
static bool fitsFog(const Texture2D* texture) {
    return texture && !texture->destroyed() && texture->isReadable() &&
           texture->width() == MipFog::fogTexSize && texture->height() == MipFog::fogTexSize &&
           texture->mipmapCount() >= MipFog::fogTexMipCount;
}

// Scripts can get at both of its own textures, and spoil them.
Texture2D* MipFog::defaultMipfogTexture() {
    if (!fitsFog(m_default.get()))
        m_default = make<Texture2D>(ColorImage(fogTexSize, fogTexSize, {51, 153, 217, 255}),
                                    TextureFormat::RGBA32, true);
    return m_default.get();
}

Texture2D* MipFog::qxFogTex() {
    if (!fitsFog(m_result.get())) {
        m_result = make<Texture2D>(fogTexSize, fogTexSize, TextureFormat::RGBA32, true);
        m_result->filterMode = FilterMode::Trilinear;
    }
    return m_result.get();
}

void MipFog::destroyResult() { EngineObject::Destroy(m_result.get()); }

const Texture2D* MipFog::usable(const Texture2D* texture) {
    if (fitsFog(texture)) return texture;
    if (texture && !texture->destroyed() &&
        std::ranges::find(m_refused, texture->GetInstanceID()) == m_refused.end()) {
        m_refused.push_back(texture->GetInstanceID());
        Log::error(fmt::format("{} is no fog texture: that is readable, {} x {}, and has {} levels",
                               texture->ToString(), fogTexSize, fogTexSize, fogTexMipCount));
    }
    return nullptr;
}

void MipFog::BlendMipFogTexture(const Texture2D* from, const Texture2D* to, float blend,
                                std::optional<float> blendAlphaToOne) {
    if (from && to) {
        mix(*from, *to, blend, blendAlphaToOne.value_or(0));
    } else if (const Texture2D* only = from ? from : to) {
        Log::info("Mipfog count: 1");
        // The one texture is mixed with itself, and only alpha moves. At a blend of 0.25 it goes
        // 0.25 of the way to 1 with only a from, and 0.75 with only a to.
        mix(*only, *only, 0, blendAlphaToOne.value_or(from ? blend : 1 - blend));
    } else {
        Log::info("Mipfog count： 0");
        mix(*defaultMipfogTexture(), *defaultMipfogTexture(), 0, blendAlphaToOne.value_or(0));
    }
    // Set after each blend, because qxFogTex may have made a new texture since the last.
    Shader::globals().SetTexture(SkyNames::fogTexture, qxFogTex());
}

void MipFog::mix(const Texture2D& from, const Texture2D& to, float blend, float alphaToOne) {
    // Clamps, then cuts off the fraction: 0.5 becomes 127 and 1 becomes 255.
    const auto byte = [](float share) { return static_cast<std::uint8_t>(clamp01(share) * 255); };
    Texture2D& result = *qxFogTex();
    for (int level = 0; level < fogTexMipCount; ++level) {
        std::vector<Color32>& pixels = result.writableLevel(level).pixels;
        OrvelMobile::exp_BlendMipfogColorArrayEx(
            reinterpret_cast<const std::uint8_t*>(from.GetPixels32(level).data()),
            reinterpret_cast<const std::uint8_t*>(to.GetPixels32(level).data()),
            reinterpret_cast<std::uint8_t*>(pixels.data()), pixels.size(), byte(blend), byte(alphaToOne));
    }
}
