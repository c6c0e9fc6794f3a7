#include "bindings/engine/graphics/module.h"

#include "engine/graphics/Cubemap.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/graphics/Sprite.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

ClassTable texture();

const Module& graphicsModule() {
    static const Module module{
        .classes{
            texture(),
        },
        .enums{
            enumeration<CubemapFace::NegativeZ>(
                "OmbraEngine.CubemapFace", "PositiveX NegativeX PositiveY NegativeY PositiveZ NegativeZ"),
            enumeration<FilterMode::Trilinear>("OmbraEngine.FilterMode", "Point Bilinear Trilinear"),
            enumeration<RenderTextureColorSpace::Gamma>("OmbraEngine.RenderTextureColorSpace",
                                                        "Default Linear Gamma"),
            enumeration<RenderTextureFormat::Depth>("OmbraEngine.RenderTextureFormat",
                                                    "Default ARGB32 Depth"),
            {"OmbraEngine.SpriteAlignment", "Center TopLeft TopCenter TopRight LeftCenter RightCenter "
                                            "BottomLeft BottomCenter BottomRight Custom"},
            enumeration<SpriteMeshType::Outline>("OmbraEngine.SpriteMeshType", "Rectangle Outline"),
            enumeration<SpritePackingMode::Rectangle>("OmbraEngine.SpritePackingMode", "Outline Rectangle"),
            enumeration<SpritePackingRotation::Rotate180>("OmbraEngine.SpritePackingRotation",
                                                          "None FlipHorizontal FlipVertical Rotate180"),
            {"OmbraEngine.TextureCompressionQuality", "Fast Normal Best"},
            enumeration<TextureFormat::RGBA32>("OmbraEngine.TextureFormat", "Alpha8 RGB24 ARGB32 RGBA32"),
            enumeration<TextureWrapMode::Mirror>("OmbraEngine.TextureWrapMode", "Repeat Clamp Mirror"),
        },
    };
    return module;
}

} // namespace Bindings
