/*
 * Builds the Lua table for sprites. Geometry, borders and physics shapes come from Sprite itself,
 * while the packing properties are constants. The five Create names end in Sprite::Create, after
 * dropping the arguments that describe the mesh outline.
 */
#include "bindings/Always.h"
#include "engine/graphics/Sprite.h"
#include "host/lua/Class.h"
#include "util/math/Bounds.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

// Its mesh is always a quad: how far to extrude an outline, and whether to have one, changes nothing.
Ref<Sprite> createWithBorder(Texture2D* texture, Rect rect, Vector2 pivot, float pixelsPerUnit, std::uint32_t,
                             SpriteMeshType, Vector4 border) {
    // Extrusion and mesh type are unnamed and go no further; the border comes after them in the
    // script's call but is passed on.
    return Sprite::Create(texture, rect, pivot, pixelsPerUnit, border);
}
template <class... MeshOptions>
Ref<Sprite> createScaled(Texture2D* texture, Rect rect, Vector2 pivot, float pixelsPerUnit, MeshOptions...) {
    // The pack swallows zero, one or two mesh options, which gives Create_4, Create_3 and Create_2
    // from one body.
    return Sprite::Create(texture, rect, pivot, pixelsPerUnit);
}
Ref<Sprite> create(Texture2D* texture, Rect rect, Vector2 pivot) {
    // With three arguments, the scale is left to Sprite::Create.
    return Sprite::Create(texture, rect, pivot);
}

// No sprite is ever packed, trimmed or split from its opacity.
Texture2D* noTexture(Sprite&) { return nullptr; }
// A zero vector, in keeping with a texture that is never trimmed.
Vector2 noOffset(Sprite&) { return {}; }

// The points would go into a copy of the list, which scripts never see.
int physicsShape(Sprite& sprite, int index, const Sprite::Shape&) {
    // Returns the number of points in the shape at this index and leaves the list alone. Scripts
    // that need just the count get the same answer from GetPhysicsShapePointCount.
    return sprite.GetPhysicsShapePointCount(index);
}

} // namespace

// Create takes seven arguments, and each later suffix one fewer, down to three for Create_5. A
// script must pick the name that fits its arguments.
ClassTable sprite() {
    return EngineClass<Sprite>()
        .property<&Sprite::bounds>("bounds")
        .property<&Sprite::rect>("rect")
        .property<&Sprite::textureRect>("textureRect")
        .property<&noOffset>("textureRectOffset")
        .property<&Sprite::pivot>("pivot")
        .property<&Sprite::border>("border")
        .property<&Sprite::texture>("texture")
        .property<&noTexture>("associatedAlphaSplitTexture")
        .property<&always<false, Sprite>>("packed")
        .property<&always<SpritePackingMode::Rectangle, Sprite>>("packingMode")
        .property<&always<SpritePackingRotation::None, Sprite>>("packingRotation")
        .property<&Sprite::pixelsPerUnit>("pixelsPerUnit")
        .property<&Sprite::vertices>("vertices")
        .property<&Sprite::uv>("uv")
        .property<&Sprite::triangles>("triangles")
        .method<&Sprite::OverrideGeometry>("OverrideGeometry")
        .method<&Sprite::GetPhysicsShapeCount>("GetPhysicsShapeCount")
        .method<&Sprite::GetPhysicsShapePointCount>("GetPhysicsShapePointCount")
        .method<&physicsShape>("GetPhysicsShape")
        .method<&Sprite::OverridePhysicsShape>("OverridePhysicsShape")
        .function<&createWithBorder>("Create")
        .function<&createScaled<std::uint32_t, SpriteMeshType>>("Create_2")
        .function<&createScaled<std::uint32_t>>("Create_3")
        .function<&createScaled<>>("Create_4")
        .function<&create>("Create_5");
}

} // namespace Bindings
