#pragma once

#include "engine/graphics/Sprite.h"
#include "engine/ui/IRaycastFilter.h"
#include "ui/graphics/MaskableGraphic.h"
#include "ui/layout/ILayout.h"

namespace OmbraEngine::UI {

// Shows a sprite: whole, in nine slices, tiled or partly filled. Its mesh is one quad in each case.
class Image : public MaskableGraphic, public ILayoutElement, public IRaycastFilter {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum class ImageType { Simple, Sliced, Tiled, Filled };
    enum class FillMethod { Horizontal, Vertical, Radial90, Radial180, Radial360 };

    Sprite* sprite() const { return m_sprite ? m_sprite.get() : nullptr; }
    void setSprite(Sprite* sprite);
    Sprite* overrideSprite() const { return m_overrideSprite ? m_overrideSprite.get() : nullptr; }
    void setOverrideSprite(Sprite* sprite);
    Sprite* shownSprite() const { return m_overrideSprite ? overrideSprite() : sprite(); }

    ImageType imageType() const { return m_imageType; }
    void setImageType(ImageType type);
    bool preserveAspect() const { return m_preserveAspect; } // unless it is sliced or tiled
    void setPreserveAspect(bool preserves) { setForVertices(m_preserveAspect, preserves); }
    bool fillCenter() const { return m_fillCenter; }
    void setFillCenter(bool fills) { setForVertices(m_fillCenter, fills); }
    FillMethod fillMethod() const { return m_fillMethod; }
    void setFillMethod(FillMethod method) { setForVertices(m_fillMethod, method); }
    float fillAmount() const { return m_fillAmount; }
    void setFillAmount(float amount) { setForVertices(m_fillAmount, clamp01(amount)); }
    bool fillClockwise() const { return m_fillClockwise; }
    void setFillClockwise(bool clockwise) { setForVertices(m_fillClockwise, clockwise); }
    int fillOrigin() const { return m_fillOrigin; } // one of two sides, or of four for the radial methods
    void setFillOrigin(int origin) { setForVertices(m_fillOrigin, origin); }

    // A point is hit where the sprite is at least this opaque.
    float hitTestMinimumAlpha = 0;
    float eventAlphaThreshold() const { return 1 - hitTestMinimumAlpha; }
    void setEventAlphaThreshold(float threshold) { hitTestMinimumAlpha = 1 - threshold; }
    bool TestRaycastLocation(Vector2 screenPoint, Camera* eventCamera) override;

    static Material* defaultETC1Material();
    Texture* mainTexture() const override;
    bool hasBorder() const;
    float pixelsPerUnit() const; // of the sprite, for each unit of the canvas
    void SetNativeSize() override;

    float preferredWidth() override { return preferredSize().x; }
    float preferredHeight() override { return preferredSize().y; }

    void OnBeforeSerialize() {}
    void OnAfterDeserialize(); // brings the filling within its limits
    void OnLoaded() override { OnAfterDeserialize(); }

protected:
    void OnPopulateMesh(VertexHelper& mesh) override;
    void sayFarewell() override;

private:
    bool keepsBorders() const { return m_imageType == ImageType::Sliced || m_imageType == ImageType::Tiled; }
    Vector2 preferredSize() const;
    Rect drawnRect() const;
    Vector2 pointOnSprite(Vector2 offset, Vector2 drawnSize) const;

    Ref<Sprite> m_sprite;
    BeginsAnew<Ref<Sprite>> m_overrideSprite;
    ImageType m_imageType = ImageType::Simple;
    FillMethod m_fillMethod = FillMethod::Radial360;
    float m_fillAmount = 1;
    int m_fillOrigin = 0;
    bool m_preserveAspect = false, m_fillCenter = true, m_fillClockwise = true;
};

} // namespace OmbraEngine::UI
