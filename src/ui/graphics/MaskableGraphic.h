#pragma once

#include "host/events/CustomOmbraEvent.h"
#include "ui/graphics/Graphic.h"
#include "ui/graphics/Modifiers.h"

namespace OmbraEngine::UI {

// A graphic that the masks above it cut: a Mask through its material, a RectMask by clipping and culling it.
class MaskableGraphic : public Graphic, public IMaterialModifier {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using CullStateChangedEvent =
        OmbraEngineEx::Events::NamedEvent<"OmbraEngine.UI.MaskableGraphic+CullStateChangedEvent", bool>;
    CullStateChangedEvent* onCullStateChanged(); // never null
    void setOnCullStateChanged(CullStateChangedEvent* event) { m_onCullStateChanged = event; }

    bool maskable() const { return m_maskable; }
    void setMaskable(bool maskable);

    Material* GetModifiedMaterial(Material* baseMaterial) override;
    void RecalculateMasking() { SetMaterialDirty(); }

    // The rectangle is in the space of the root canvas. One that isn't valid leaves nothing to see.
    void Cull(Rect clipRect, bool isValid);
    void SetClipRect(Rect clipRect, bool isValid);
    void RecalculateClipping();

    void OnEnable() override;
    void OnDisable() override;

protected:
    MaskableGraphic() = default;
    void onParentChanged() override;
    void onCanvasChanged() override;

private:
    friend class RectMask;

    void setCulled(bool culled);
    void tellOwnMask();

    bool m_maskable = true;
    OmbraEngineEx::Events::OwnEvent<CullStateChangedEvent> m_onCullStateChanged;
    NotCopied<Ref<Material>> m_maskedMaterial;
};

} // namespace OmbraEngine::UI
