/*
 * Gives a sprite a material to start with and a box in the world. Awake fills a material list that
 * has no slots; bounds gathers flips and stretching in one scale, which it applies to the sprite's
 * own box before the node's matrix.
 */
#include "engine/rendering/SpriteRenderer.h"

#include "engine/Engine.h"
#include "engine/graphics/BuiltInAssets.h"
#include "util/math/Stored.h"

namespace OmbraEngine {

constinit TypeInfo SpriteRenderer::Type{describe<SpriteRenderer, Renderer>("OmbraEngine.SpriteRenderer")};

std::span<const Field> SpriteRenderer::fields() {
    static constexpr Field all[]{
        stored<&SpriteRenderer::sprite>("sprite"),
        stored<&SpriteRenderer::drawMode>("drawMode"),
        stored<&SpriteRenderer::size>("size"),
        stored<&SpriteRenderer::adaptiveModeThreshold>("adaptiveModeThreshold"),
        stored<&SpriteRenderer::tileMode>("tileMode"),
        stored<&SpriteRenderer::color>("color"),
        stored<&SpriteRenderer::flipX>("flipX"),
        stored<&SpriteRenderer::flipY>("flipY"),
        stored<&SpriteRenderer::maskInteraction>("maskInteraction"),
    };
    return all;
}

void SpriteRenderer::Awake() {
    // A list with an empty slot is left as it is.
    if (sharedMaterials.empty())
        setSharedMaterial(enginePart<BuiltInAssets>().material(BuiltInAssets::Use::Sprite));
}

Bounds SpriteRenderer::bounds() const {
    if (!sprite) return inWorld({});
    const Bounds own = sprite->bounds();
    Vector3 scale{flipX ? -1.0f : 1.0f, flipY ? -1.0f : 1.0f, 1};
    // A sprite that is flat in either direction isn't stretched at all, which avoids a division by
    // zero. One 2 wide with a size of 6 gets a scale of 3, or -3 when flipped, which mirrors the
    // box about the origin.
    if (drawMode != 0 && own.extents.x > 0 && own.extents.y > 0) {
        scale.x *= size.x / own.size().x;
        scale.y *= size.y / own.size().y;
    }
    return inWorld(own.transformed(Matrix4x4::TRS({}, Quaternion::identity(), scale)));
}

void SpriteRenderer::letGo() {
    Renderer::letGo();
    sprite = nullptr;
}

} // namespace OmbraEngine
