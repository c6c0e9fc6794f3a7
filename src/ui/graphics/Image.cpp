/*
 * Shows a sprite as one quad and answers layout and pointer questions about it. The override
 * sprite, or else the image's own, supplies the texture, the preferred size, the mesh and the hit
 * test. The mesh and the hit test share drawnRect, so a point is tested against the area that is
 * really drawn. Setters store the new value and mark the graphic dirty only if it differs; the
 * mesh follows in a later canvas pass.
 */
#include "ui/graphics/Image.h"

#include "engine/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransformUtility.h"
#include "ui/graphics/VertexHelper.h"
#include "util/object/Field.h"

#include <algorithm>

namespace OmbraEngine::UI {

constinit TypeInfo Image::Type{describe<Image, MaskableGraphic>("OmbraEngine.UI.Image")};

std::span<const Field> Image::fields() {
    static constexpr Field all[]{
        stored<&Image::m_sprite>("sprite"),
        stored<&Image::m_imageType>("imageType"),
        stored<&Image::m_preserveAspect>("preserveAspect"),
        stored<&Image::m_fillCenter>("fillCenter"),
        stored<&Image::m_fillMethod>("fillMethod"),
        stored<&Image::fillAmount, &Image::setFillAmount>("fillAmount"),
        stored<&Image::m_fillClockwise>("fillClockwise"),
        stored<&Image::m_fillOrigin>("fillOrigin"),
        stored<&Image::hitTestMinimumAlpha>("hitTestMinimumAlpha"),
    };
    return all;
}

namespace {

// A type of its own, so that enginePart can tell this material from other parts.
struct ETC1Material : Ref<Material> {};

// One axis of a sprite whose ends keep their size, and whose middle is stretched or repeated. All in pixels.
struct Slices {
    float size, low, high;

    // Maps a position along the drawn length to one on the sprite. With size 30, ends of 10 and a
    // drawn length of 110, position 28 stretches to 10 + 18 * 10 / 90 = 12, but repeats to 10 + 8
    // = 18.
    float placeOf(float at, float drawn, bool repeats) const {
        // With ends of 10 and 10 drawn in 10 pixels the factor is 0.5: each end takes 5, and
        // position 4 maps to 8 on the sprite.
        const float shrink =
            low + high > drawn ? drawn / (low + high) : 1; // the ends share what room there is
        if (at <= low * shrink) return at / shrink;
        if (drawn - at <= high * shrink) return size - (drawn - at) / shrink;
        const float middle = size - low - high;
        return low + (repeats ? repeat(at - low, middle) : (at - low) * middle / (drawn - low - high));
    }
};

} // namespace

void Image::setSprite(Sprite* sprite) {
    if (std::exchange(m_sprite, sprite) != sprite) SetAllDirty();
}

void Image::setOverrideSprite(Sprite* sprite) {
    if (m_overrideSprite.get() == sprite) return;
    m_overrideSprite = Ref(sprite);
    SetAllDirty();
}

// A script may keep the shell for long: it must not keep the picture loaded.
void Image::sayFarewell() {
    MaskableGraphic::sayFarewell();
    setSprite(nullptr);
    setOverrideSprite(nullptr);
}

void Image::setImageType(ImageType type) {
    if (std::exchange(m_imageType, type) == type) return;
    // The layout is affected because the preferred size counts only the borders for sliced and
    // tiled images.
    SetLayoutDirty();
    SetVerticesDirty();
}

void Image::OnAfterDeserialize() {
    const int origins =
        m_fillMethod == FillMethod::Horizontal || m_fillMethod == FillMethod::Vertical ? 2 : 4;
    // An origin of 3 is reset to 0 for a horizontal filling, but stays for a radial one.
    if (m_fillOrigin < 0 || m_fillOrigin >= origins) setFillOrigin(0);
}

Material* Image::defaultETC1Material() {
    Ref<Material>& material = enginePart<ETC1Material>();
    // Made on first use as a separate material based on the default one, then shared by all
    // callers.
    if (!material) material = make<Material>(*defaultGraphicMaterial());
    return material.get();
}

Texture* Image::mainTexture() const { return shownSprite() ? shownSprite()->texture() : textureOfMaterial(); }

bool Image::hasBorder() const { return shownSprite() && shownSprite()->border() != Vector4{}; }

float Image::pixelsPerUnit() const {
    constexpr float usual = 100;
    const Sprite* shown = shownSprite();
    const Canvas* on = canvas();
    // A sprite of 200 on a canvas with a reference of 100 gives 2 sprite pixels for each canvas
    // unit. Where the sprite or the canvas is absent, 100 takes its place.
    return (shown ? shown->pixelsPerUnit() : usual) / (on ? on->referencePixelsPerUnit() : usual);
}

Vector2 Image::preferredSize() const {
    const Sprite* shown = shownSprite();
    if (!shown) return {};
    const Vector4 border = shown->border();
    // Borders of 10 and 10 at 2 pixels per unit ask for a width of 10, since the middle may shrink
    // to nothing.
    const Vector2 pixels =
        keepsBorders() ? Vector2{border.x + border.z, border.y + border.w} : shown->rect().size();
    return pixels / pixelsPerUnit();
}

void Image::SetNativeSize() {
    const Sprite* shown = shownSprite();
    if (shown) resizeTo(shown->rect().size() / pixelsPerUnit());
}

// What the aspect leaves empty lies around it as the pivot says.
Rect Image::drawnRect() const {
    const Rect whole = GetPixelAdjustedRect();
    const Vector2 native = shownSprite() ? shownSprite()->rect().size() : Vector2{};
    // Sprites without a width or height leave here, before they would be divided by.
    if (!m_preserveAspect || keepsBorders() || native.x <= 0 || native.y <= 0) return whole;
    // The smaller factor makes the sprite fit both ways: 100 by 50 in 200 by 200 takes 2, not 4,
    // and becomes 200 by 100. A pivot of 0.5 then puts 50 of the spare height below it.
    const Vector2 size = native * std::min(whole.width / native.x, whole.height / native.y);
    return Rect::fromSize(whole.min() + scaled(whole.size() - size, rectTransform()->pivot()), size);
}

void Image::OnPopulateMesh(VertexHelper& mesh) {
    const Texture* texture = shownSprite() ? shownSprite()->texture() : nullptr;
    if (!texture) return Graphic::OnPopulateMesh(mesh);
    const Rect pixels = shownSprite()->rect();
    // Scales sprite pixels to texture coordinates: a sprite that starts at pixel 64 of a texture
    // 256 wide starts at 0.25.
    const Vector2 texel{1.0f / float(texture->width()), 1.0f / float(texture->height())};
    mesh.addRectangle(drawnRect(), color().toColor32(),
                      Rect::fromSize(scaled(pixels.min(), texel), scaled(pixels.size(), texel)));
}

// Gives sprite pixels, counted from the sprite's own corner. It needs a shown sprite, which
// TestRaycastLocation has checked by then. For a simple image, offset 50 of 200 on a sprite 64
// wide gives 16.
Vector2 Image::pointOnSprite(Vector2 offset, Vector2 drawnSize) const {
    const Vector2 size = shownSprite()->rect().size();
    if (!keepsBorders()) return {offset.x * size.x / drawnSize.x, offset.y * size.y / drawnSize.y};
    const Vector4 border = shownSprite()->border();
    // Borders are in sprite pixels, so the canvas units are converted before the two are compared.
    const Vector2 at = offset * pixelsPerUnit(), drawn = drawnSize * pixelsPerUnit();
    const bool repeats = m_imageType == ImageType::Tiled;
    return {Slices{size.x, border.x, border.z}.placeOf(at.x, drawn.x, repeats),
            Slices{size.y, border.y, border.w}.placeOf(at.y, drawn.y, repeats)};
}

bool Image::TestRaycastLocation(Vector2 screenPoint, Camera* eventCamera) {
    // At 0 even clear pixels count, so the whole rectangle is hit and the texture is not read.
    // Above 1 no alpha could be enough.
    if (hitTestMinimumAlpha <= 0) return true;
    if (hitTestMinimumAlpha > 1) return false;
    if (!shownSprite()) return true;
    const std::optional<Vector2> local =
        RectTransformUtility::screenToLocal(*rectTransform(), screenPoint, eventCamera);
    const Rect drawn = drawnRect();
    // The margin that the preserved aspect leaves empty is not hit.
    if (!local || !drawn.contains(*local)) return false;

    // A texture that can't be read is logged, and counts as opaque: the widget stays usable.
    float alpha = 1;
    guarded("in the point test of an image",
            [&] { alpha = shownSprite()->alphaAt(pointOnSprite(*local - drawn.min(), drawn.size())); });
    return alpha >= hitTestMinimumAlpha;
}

} // namespace OmbraEngine::UI
