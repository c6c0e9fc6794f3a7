/*
 * Gathers the graphics classes and enums that scripts can see into one Module. The module is a
 * function-local static: the first call runs every class function in the list and builds the enum
 * rows, and later calls return the same object. Defining a class table elsewhere is not enough to
 * make it visible, since it also needs a declaration and a call here.
 */
#include "bindings/engine/graphics/module.h"

#include "engine/graphics/Cubemap.h"
#include "engine/graphics/Cursor.h"
#include "engine/graphics/Primitives.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/graphics/Sprite.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

// No header declares these functions, so they are repeated here. Name, namespace and return type
// must match the definitions, which must have external linkage; a mismatch shows up only at link
// time.
ClassTable boneWeight();
ClassTable cursor();
ClassTable imageConversion();
ClassTable material();
ClassTable mesh();
ClassTable renderTexture();
ClassTable renderTextureDescriptor();
ClassTable shader();
ClassTable shaderVariantCollection();
ClassTable sprite();
ClassTable texture();
ClassTable texture2D();

// In the enum rows that use enumeration, the template argument is the last name of the string:
// CubemapFace::NegativeZ goes with a list that ends in NegativeZ. Whoever appends a name must
// change both. The rows in bare braces give no C++ enumerator to compare with, so their order
// rests on the text alone. Cubemap has no class table in the list and appears only by the address
// of its Type.
const Module& engineGraphicsModule() {
    static const Module module{
        .classes{
            boneWeight(),
            cursor(),
            imageConversion(),
            material(),
            mesh(),
            renderTexture(),
            renderTextureDescriptor(),
            shader(),
            shaderVariantCollection(),
            sprite(),
            texture(),
            texture2D(),
        },
        .enums{
            {"OmbraEngine.ComputeBufferType", "Default Raw Append Counter"},
            enumeration<CubemapFace::NegativeZ>(
                "OmbraEngine.CubemapFace", "PositiveX NegativeX PositiveY NegativeY PositiveZ NegativeZ"),
            enumeration<CursorLockMode::Locked>("OmbraEngine.CursorLockMode", "Free Locked"),
            enumeration<CursorMode::Software>("OmbraEngine.CursorMode", "Automatic Software"),
            enumeration<FilterMode::Trilinear>("OmbraEngine.FilterMode", "Point Bilinear Trilinear"),
            {"OmbraEngine.MeshTopology", "Triangles Quads Lines LineStrip Points"},
            enumeration<PrimitiveType::Quad>("OmbraEngine.PrimitiveType",
                                             "Sphere Capsule Cylinder Cube Plane Quad"),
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
        .storedOnly{
            &Cubemap::Type,
        },
    };
    // The reference stays valid until static objects are destroyed at exit, so callers may keep
    // it.
    return module;
}

} // namespace Bindings
