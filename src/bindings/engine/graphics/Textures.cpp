#include "bindings/Via.h"
#include "engine/graphics/Graphics.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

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

} // namespace Bindings
