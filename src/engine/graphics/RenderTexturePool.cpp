/*
 * Lends out textures and keeps those given back for the next request with an equal descriptor. A
 * texture is listed in m_lent while it is borrowed and in m_idle afterwards; endFrame ages the
 * idle ones and drops dead entries from both lists.
 */
#include "engine/graphics/RenderTexturePool.h"

namespace OmbraEngine {

namespace {

void renew(RenderTexture& texture) {
    texture.setName(std::nullopt);
    texture.isPowerOfTwo = false;
    texture.filterMode = FilterMode::Bilinear;
    texture.wrapMode = TextureWrapMode::Clamp;
    texture.anisoLevel = 1;
    texture.mipMapBias = 0;
    texture.surface().clear({});
}

} // namespace

Ref<RenderTexture> RenderTexturePool::lend(const RenderTextureDescriptor& descriptor) {
    // The one that came back last, so that those too many grow old.
    const auto found = std::find_if(m_idle.rbegin(), m_idle.rend(), [&](const Idle& idle) {
        return idle.texture && idle.texture->descriptor() == descriptor;
    });
    Ref<RenderTexture> texture;
    if (found == m_idle.rend()) {
        texture = make<RenderTexture>(descriptor);
    } else {
        texture = std::move(found->texture);
        // The base of a reverse iterator lies one element further on, so next is needed to hit the
        // found one.
        m_idle.erase(std::next(found).base());
    }
    renew(*texture);
    m_lent.emplace_back(texture);
    return texture;
}

void RenderTexturePool::takeBack(RenderTexture& texture) {
    // Giving back twice adds one entry, since the first call already took the texture off this
    // list.
    if (std::erase_if(m_lent, [&](const auto& lent) { return lent == &texture; }))
        m_idle.push_back({&texture});
}

void RenderTexturePool::endFrame() {
    std::erase_if(m_lent, [](const auto& lent) { return !lent; });
    // An idle texture survives 16 of these calls and goes in the 17th.
    for (Idle& idle : m_idle)
        if (++idle.frames > framesKept) EngineObject::DestroyImmediate(idle.texture.get());
    std::erase_if(m_idle, [](const Idle& idle) { return !idle.texture; });
}

} // namespace OmbraEngine
