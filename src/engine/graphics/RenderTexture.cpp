/*
 * Keeps a descriptor, a surface of its size and a flag that says whether the texture counts as
 * created. Settings changed one at a time go through setDescriptor, so that surface and descriptor
 * stay in step. Drawing asks for surface(), which creates the texture on the way. The pool of
 * temporary textures, the active target and the global shader properties live in the current
 * Graphics.
 */
#include "engine/graphics/RenderTexture.h"

#include "engine/graphics/Graphics.h"
#include "util/object/Field.h"

namespace OmbraEngine {

using Descriptor = RenderTextureDescriptor;

constinit TypeInfo Descriptor::Type{describeValue<Descriptor>("OmbraEngine.RenderTextureDescriptor")};
constinit TypeInfo RenderBuffer::Type{describeValue<RenderBuffer>("OmbraEngine.RenderBuffer")};
constinit TypeInfo RenderTexture::Type{describe<RenderTexture, Texture>("OmbraEngine.RenderTexture")};

std::span<const Field> RenderTexture::fields() {
    static constexpr Field all[]{
        stored<&RenderTexture::setWidth>("width"),
        stored<&RenderTexture::setHeight>("height"),
        stored<&RenderTexture::set<&Descriptor::depth>>("depth"),
        stored<&RenderTexture::set<&Descriptor::format>>("format"),
        stored<&RenderTexture::set<&Descriptor::antiAliasing>>("antiAliasing"),
        stored<&RenderTexture::set<&Descriptor::useMipMap>>("useMipMap"),
    };
    return all;
}

RenderTexture::RenderTexture(int width, int height, int depth, RenderTextureFormat format)
    : RenderTexture(Descriptor{width, height, depth, format}) {}

RenderTexture::RenderTexture(const Descriptor& descriptor) : m_descriptor(descriptor) {
    m_surface.resize(descriptor.width, descriptor.height);
    wrapMode = TextureWrapMode::Clamp;
}

void RenderTexture::die() {
    m_created = false;
    m_surface = {};
    Texture::die();
}

Ref<RenderTexture> RenderTexture::GetTemporary(const Descriptor& descriptor) {
    return Graphics::current().pool.lend(descriptor);
}

Ref<RenderTexture> RenderTexture::GetTemporary(int width, int height, int depth, RenderTextureFormat format) {
    return GetTemporary({width, height, depth, format});
}

void RenderTexture::ReleaseTemporary(RenderTexture* texture) {
    if (!isNull(texture)) Graphics::current().pool.takeBack(*texture);
}

RenderTexture* RenderTexture::active() {
    // A Ref tests false once its object is destroyed, so a destroyed target reads as the screen.
    const Ref<RenderTexture>& target = Graphics::current().activeTarget;
    return target ? target.get() : nullptr;
}

void RenderTexture::setActive(RenderTexture* target) { Graphics::current().activeTarget = target; }

bool RenderTexture::SupportsStencil(const RenderTexture* target) {
    return isNull(target) || target->m_descriptor.depth >= 24; // its 8 bits lie beside 24 of depth
}

void RenderTexture::setDescriptor(const Descriptor& descriptor) {
    checkAlive();
    m_surface.resize(descriptor.width, descriptor.height);
    // width() and height() read m_descriptor, so this has to come before the new one is stored. A
    // change of format or depth alone leaves the texture created.
    if (descriptor.width != width() || descriptor.height != height()) m_created = false;
    m_descriptor = descriptor;
}

bool RenderTexture::Create() {
    checkAlive();
    // An empty size, such as 0 by 256, clears the flag as well.
    return m_created = width() > 0 && height() > 0;
}

void RenderTexture::Release() {
    if (destroyed()) return;
    // A new surface of the same size drops the pixels but leaves the texture ready for the next
    // call of surface(), which creates it again.
    m_surface = {};
    m_surface.resize(width(), height());
    m_created = false;
}

Surface& RenderTexture::surface() {
    Create();
    return m_surface;
}

void RenderTexture::SetGlobalShaderProperty(std::string_view propertyName) {
    Graphics::current().shaders.SetTexture(propertyName, this);
}

void RenderTexture::ResolveAntiAliasedSurface(RenderTexture* target) {
    if (!isNull(target)) drawInto(target->surface());
}

} // namespace OmbraEngine
