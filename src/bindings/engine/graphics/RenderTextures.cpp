/*
 * Builds the Lua tables for render textures and their descriptors. Most settings of a texture live
 * in its descriptor and are reached through get and set, which are given a pointer to the
 * descriptor's field. The overloads of GetTemporary get numbered names for Lua and end in
 * RenderTexture::GetTemporary, either through borrow, which packs loose arguments into a
 * descriptor, or with a descriptor from the script. Calls that matter only to a graphics device
 * are bound to an empty function.
 */
#include "bindings/Via.h"
#include "engine/graphics/Graphics.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

using Descriptor = RenderTextureDescriptor;
using Format = RenderTextureFormat;
using ColorSpace = RenderTextureColorSpace;
using enum TextureDimension;

// Gives the address of the RenderTexture getter for one descriptor field, so that
// get<&Descriptor::depth> can be used as a template argument of property.
template <auto Setting> constexpr auto get = &RenderTexture::get<Setting>;
// The matching setter. Naming the same field in both halves of a property is up to the table: two
// fields of the same type could be mixed up without a compile error.
template <auto Setting> constexpr auto set = &RenderTexture::set<Setting>;

// The defaults serve the shorter overloads made by temporary. They are not part of the function's
// type, so binding borrow itself asks for all nine arguments.
Ref<RenderTexture> borrow(int width, int height, int depth = 0, Format format = {},
                          ColorSpace colorSpace = {}, int antiAliasing = 1, int memorylessMode = 0,
                          int vrUsage = 0, bool useDynamicScale = false) {
    // The values are matched by position, and several neighbours are ints, so a swapped pair would
    // still compile. The colour space shrinks to a bool: true for Gamma, false for any other
    // value. Dimension, volume depth and the mip settings aren't passed and keep the descriptor's
    // defaults.
    return RenderTexture::GetTemporary({width, height, depth, format, colorSpace == ColorSpace::Gamma,
                                        antiAliasing, memorylessMode, vrUsage, useDynamicScale});
}
// Makes one function for each number of arguments, leaving the rest to borrow's defaults.
// temporary<int, Format> called with 256, 128, 24 and a format gives a 256 by 128 texture of depth
// 24, with antiAliasing 1, both modes 0 and no dynamic scale.
template <class... More> Ref<RenderTexture> temporary(int width, int height, More... more) {
    return borrow(width, height, more...);
}
// Passes the descriptor on whole, so it can also carry settings that borrow has no parameter for,
// such as useMipMap.
Ref<RenderTexture> temporaryLike(const Descriptor& descriptor) {
    return RenderTexture::GetTemporary(descriptor);
}

// Hints for a graphics device, and work on the samples and levels that only a device keeps.
template <class... Ignored> void forTheDevice(RenderTexture&, Ignored...) {}

} // namespace

// The suffixes tell overloads apart and don't count arguments: GetTemporary takes eight, _2 to _7
// go down from seven to two, _8 takes all nine and _9 a descriptor. ResolveAntiAliasedSurface does
// nothing, but its _2 form calls the member of RenderTexture. isCubemap and isVolume ask about one
// dimension each, by way of has and setHas. sRGB has a getter alone, and enabled is stored in
// Graphics, not in a texture.
ClassTable renderTexture() {
    return EngineClass<RenderTexture>()
        .constructor<int, int, int>()
        .property<&RenderTexture::width, &RenderTexture::setWidth>("width")
        .property<&RenderTexture::height, &RenderTexture::setHeight>("height")
        .property<get<&Descriptor::depth>, set<&Descriptor::depth>>("depth")
        .property<get<&Descriptor::format>, set<&Descriptor::format>>("format")
        .property<get<&Descriptor::dimension>, set<&Descriptor::dimension>>("dimension")
        .property<get<&Descriptor::volumeDepth>, set<&Descriptor::volumeDepth>>("volumeDepth")
        .property<get<&Descriptor::antiAliasing>, set<&Descriptor::antiAliasing>>("antiAliasing")
        .property<get<&Descriptor::memorylessMode>, set<&Descriptor::memorylessMode>>("memorylessMode")
        .property<get<&Descriptor::vrUsage>, set<&Descriptor::vrUsage>>("vrUsage")
        .field<&RenderTexture::isPowerOfTwo>("isPowerOfTwo")
        .property<get<&Descriptor::useMipMap>, set<&Descriptor::useMipMap>>("useMipMap")
        .property<get<&Descriptor::autoGenerateMips>, set<&Descriptor::autoGenerateMips>>("autoGenerateMips")
        .property<&RenderTexture::has<Cube>, &RenderTexture::setHas<Cube>>("isCubemap")
        .property<&RenderTexture::has<Volume>, &RenderTexture::setHas<Volume>>("isVolume")
        .property<get<&Descriptor::bindTextureMS>, set<&Descriptor::bindTextureMS>>("bindTextureMS")
        .property<get<&Descriptor::enableRandomWrite>, set<&Descriptor::enableRandomWrite>>(
            "enableRandomWrite")
        .property<get<&Descriptor::useDynamicScale>, set<&Descriptor::useDynamicScale>>("useDynamicScale")
        .property<get<&Descriptor::sRGB>>("sRGB")
        .property<&RenderTexture::colorBuffer>("colorBuffer")
        .property<&RenderTexture::depthBuffer>("depthBuffer")
        .property<&RenderTexture::descriptor, &RenderTexture::setDescriptor>("descriptor")
        .method<&RenderTexture::Create>("Create")
        .method<&RenderTexture::Release>("Release")
        .method<&RenderTexture::IsCreated>("IsCreated")
        .method<&forTheDevice<>>("DiscardContents")
        .method<&forTheDevice<bool, bool>>("DiscardContents_2")
        .method<&forTheDevice<>>("MarkRestoreExpected")
        .method<&forTheDevice<>>("ResolveAntiAliasedSurface")
        .method<&RenderTexture::ResolveAntiAliasedSurface>("ResolveAntiAliasedSurface_2")
        .method<&forTheDevice<>>("GenerateMips")
        .method<&RenderTexture::GetNativeDepthBufferPtr>("GetNativeDepthBufferPtr")
        .method<&RenderTexture::SetGlobalShaderProperty>("SetGlobalShaderProperty")
        .method<&RenderTexture::GetTexelOffset>("GetTexelOffset")
        .staticProperty<&RenderTexture::active, &RenderTexture::setActive>("active")
        .staticProperty<getterOf<&Graphics::renderTexturesEnabled>,
                        setterOf<&Graphics::renderTexturesEnabled>>("enabled")
        .function<&temporary<int, Format, ColorSpace, int, int, int>>("GetTemporary")
        .function<&temporary<int, Format, ColorSpace, int, int>>("GetTemporary_2")
        .function<&temporary<int, Format, ColorSpace, int>>("GetTemporary_3")
        .function<&temporary<int, Format, ColorSpace>>("GetTemporary_4")
        .function<&temporary<int, Format>>("GetTemporary_5")
        .function<&temporary<int>>("GetTemporary_6")
        .function<&temporary<>>("GetTemporary_7")
        .function<&borrow>("GetTemporary_8")
        .function<&temporaryLike>("GetTemporary_9")
        .function<&RenderTexture::ReleaseTemporary>("ReleaseTemporary")
        .function<&RenderTexture::SupportsStencil>("SupportsStencil");
}

// Writing one of these fields changes the descriptor and runs no setter of a texture. A script
// gives a texture a whole descriptor through its descriptor property. Unlike on the texture, sRGB
// can be written here.
ClassTable renderTextureDescriptor() {
    return Class<Descriptor>()
        .reflectOnly()
        .field<&Descriptor::width>("width")
        .field<&Descriptor::height>("height")
        .field<&Descriptor::depth>("depth")
        .field<&Descriptor::format>("format")
        .field<&Descriptor::sRGB>("sRGB")
        .field<&Descriptor::antiAliasing>("antiAliasing")
        .field<&Descriptor::memorylessMode>("memorylessMode")
        .field<&Descriptor::vrUsage>("vrUsage")
        .field<&Descriptor::useDynamicScale>("useDynamicScale")
        .field<&Descriptor::dimension>("dimension")
        .field<&Descriptor::volumeDepth>("volumeDepth")
        .field<&Descriptor::useMipMap>("useMipMap")
        .field<&Descriptor::autoGenerateMips>("autoGenerateMips")
        .field<&Descriptor::bindTextureMS>("bindTextureMS")
        .field<&Descriptor::enableRandomWrite>("enableRandomWrite");
}

} // namespace Bindings
