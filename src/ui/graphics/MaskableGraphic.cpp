/*
 * Lets a graphic be cut by the masks above it in two separate ways. A Mask works through the
 * material, which gets a stencil for its nesting level. A RectMask works through the canvas
 * renderer, with a clip rectangle and a cull flag. Coming, going or moving to another canvas makes
 * the graphic settle its masking, clipping or both anew.
 */
#include "ui/graphics/MaskableGraphic.h"

#include "engine/SceneNode.h"
#include "ui/graphics/Mask.h"
#include "ui/graphics/RectMask.h"
#include "ui/graphics/Stencil.h"
#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo MaskableGraphic::Type{
    describe<MaskableGraphic, Graphic>("OmbraEngine.UI.MaskableGraphic")};

std::span<const Field> MaskableGraphic::fields() {
    static constexpr Field all[]{
        stored<&MaskableGraphic::m_maskable>("maskable"),
        stored<&MaskableGraphic::m_onCullStateChanged>("onCullStateChanged"),
    };
    return all;
}

MaskableGraphic::CullStateChangedEvent* MaskableGraphic::onCullStateChanged() {
    // Made on first request; setCulled tests the member directly, so culling alone never creates
    // the event.
    if (!m_onCullStateChanged) m_onCullStateChanged = make<CullStateChangedEvent>();
    return m_onCullStateChanged.get();
}

void MaskableGraphic::setMaskable(bool maskable) {
    if (std::exchange(m_maskable, maskable) == maskable) return;
    RecalculateMasking();
    RecalculateClipping();
}

// The graphic of a mask gets its material from that mask.
Material* MaskableGraphic::GetModifiedMaterial(Material* baseMaterial) {
    // Level 0 means that the base material is used as it is; under two masking nodes the level is
    // 2.
    const int level = m_maskable && !Mask::on(*sceneNode()) ? Mask::countAbove(*sceneNode()) : 0;
    m_maskedMaterial = level > 0 ? Stencil{.level = level}.applyTo(baseMaterial) : nullptr;
    return m_maskedMaterial ? m_maskedMaterial.get() : baseMaterial;
}

void MaskableGraphic::Cull(Rect clipRect, bool isValid) {
    // An invalid rectangle leaves nothing to see, so the graphic is culled. In SetClipRect invalid
    // means the opposite: no clipping at all.
    setCulled(!isValid || !clipRect.overlaps(RectMask::onRootCanvas(*rectTransform())));
}

void MaskableGraphic::setCulled(bool culled) {
    // Listeners hear only of real changes, as an unchanged flag returns here.
    if (std::exchange(canvasRenderer()->cull, culled) == culled) return;
    if (!culled) queueIfDirty();
    if (m_onCullStateChanged) m_onCullStateChanged->Invoke(culled);
}

void MaskableGraphic::SetClipRect(Rect clipRect, bool isValid) {
    canvasRenderer()->clipRect = isValid ? std::optional(clipRect) : std::nullopt;
}

void MaskableGraphic::RecalculateClipping() {
    if (!isActiveAndEnabled()) return;
    // A mask above takes over from here by being marked dirty. Without one, nothing else would
    // lift an old clip rectangle or cull flag, so both are cleared below.
    if (RectMask* mask = m_maskable ? RectMask::above(*sceneNode()) : nullptr) return mask->setDirty();
    SetClipRect({}, false);
    setCulled(false);
}

void MaskableGraphic::tellOwnMask() {
    // Destruction is checked first, so that the node of a destroyed graphic is not asked for its
    // mask.
    if (Mask* mask = destroyed() ? nullptr : sceneNode()->GetComponent<Mask>())
        mask->OnSiblingGraphicChanged();
}

void MaskableGraphic::OnEnable() {
    Graphic::OnEnable();
    tellOwnMask();
    RecalculateClipping();
}

void MaskableGraphic::OnDisable() {
    Graphic::OnDisable();
    m_maskedMaterial = Ref<Material>();
    tellOwnMask();
}

void MaskableGraphic::onParentChanged() {
    Graphic::onParentChanged();
    RecalculateClipping();
}

void MaskableGraphic::onCanvasChanged() {
    Graphic::onCanvasChanged();
    RecalculateMasking();
    RecalculateClipping();
}

} // namespace OmbraEngine::UI
