/*
 * Builds the tables through which Lua scripts use textures, image encoding and the cursor. The
 * four functions outside the unnamed namespace each return a finished ClassTable and keep no
 * state; the graphics module calls them while it is being built. Where a script's call doesn't fit
 * the engine's signature, a small function in the unnamed namespace stands between: it drops an
 * argument, wraps bytes for sharing or fills in a default.
 */
#include "bindings/Via.h"
#include "engine/graphics/Cursor.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/ImageConversion.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

// A last argument asks for linear colours. Nothing converts any, so it makes no difference.
Ref<Texture2D> newTexture(int width, int height, TextureFormat format, bool mipmap, bool) {
    return make<Texture2D>(width, height, format, mipmap);
}

// The encoders return their bytes by value, and the move hands that buffer over to shared
// ownership instead of duplicating it.
Bytes shared(ImageConversion::Bytes bytes) {
    return std::make_shared<ImageConversion::Bytes>(std::move(bytes));
}
Bytes encodeToJpg(const Texture2D& texture) { return shared(ImageConversion::EncodeToJPG(texture)); }
Bytes encodeToPng(const Texture2D& texture) { return shared(ImageConversion::EncodeToPNG(texture)); }

bool loadImageEx(Texture2D& texture, const Bytes& data, bool markNonReadable) {
    // Null data becomes an empty span, so LoadImage is given 0 bytes and the null pointer is not
    // dereferenced.
    return ImageConversion::LoadImage(texture, data ? *data : std::span<const std::uint8_t>(),
                                      markNonReadable);
}
bool loadImage(Texture2D& texture, const Bytes& data) { return loadImageEx(texture, data, false); }

} // namespace

// Width and height are written through setters, while a field such as filterMode is written
// straight into the object. The anisotropic limits are a member of Graphics and are called without
// a texture.
ClassTable texture() {
    return EngineClass<Texture>()
        .field<&Texture::anisoLevel>("anisoLevel")
        .field<&Texture::filterMode>("filterMode")
        .property<&Texture::width, &Texture::setWidth>("width")
        .property<&Texture::height, &Texture::setHeight>("height")
        .field<&Texture::mipMapBias>("mipMapBias")
        .field<&Texture::wrapMode>("wrapMode")
        .function<ofPart<Graphics, &Graphics::SetGlobalAnisotropicFilteringLimits>>(
            "SetGlobalAnisotropicFilteringLimits");
}

// Resize is overloaded, so each cast picks one signature and gives it its own script name: (width,
// height) is Resize, and the form with a format and a flag is ResizeEx.
ClassTable texture2D() {
    return EngineClass<Texture2D>()
        .factory<&newTexture>()
        .property<&Texture2D::format>("format")
        .property<&Texture2D::mipmapCount>("mipmapCount")
        .staticProperty<&Texture2D::blackTexture>("blackTexture")
        .staticProperty<&Texture2D::whiteTexture>("whiteTexture")
        .method<&Texture2D::Apply>("Apply")
        .method<&Texture2D::Compress>("Compress")
        .method<&Texture2D::GetPixel>("GetPixel")
        .method<&Texture2D::GetPixelBilinear>("GetPixelBilinear")
        .method<&Texture2D::GetPixels>("GetPixels")
        .method<&Texture2D::SetPixel>("SetPixel")
        .method<&Texture2D::SetPixels>("SetPixels")
        .method<&Texture2D::ReadPixels>("ReadPixels")
        .method<overload<bool (Texture2D::*)(int, int)>(&Texture2D::Resize)>("Resize")
        .method<overload<bool (Texture2D::*)(int, int, TextureFormat, bool)>(&Texture2D::Resize)>("ResizeEx")
        .method<&Texture2D::PackTextures>("PackTextures");
}

ClassTable imageConversion() {
    return Class<ImageConversion>()
        .function<&encodeToJpg>("EncodeToJPG")
        .function<&encodeToPng>("EncodeToPNG")
        .function<&loadImage>("LoadImage")
        .function<&loadImageEx>("LoadImageEx");
}

ClassTable cursor() {
    return Class<Cursor>()
        .staticProperty<&Cursor::visible, &Cursor::setVisible>("visible")
        .staticProperty<&Cursor::lockState, &Cursor::setLockState>("lockState")
        .function<&Cursor::SetCursor>("SetCursor");
}

} // namespace Bindings
