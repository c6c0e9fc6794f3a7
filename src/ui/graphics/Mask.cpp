/*
 * Confines the graphics below a node to the shape of the graphic on it, by way of stencil
 * materials. The level of a stencil is the number of masking nodes above, which MaskableGraphic
 * also asks for here. When the mask comes or goes, the graphics it affects are told to work out
 * their masking again.
 */
#include "ui/graphics/Mask.h"

#include "engine/SceneNode.h"
#include "ui/graphics/MaskableGraphic.h"
#include "ui/graphics/Stencil.h"
#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo Mask::Type{describe<Mask, EventSystems::UIBehaviour>("OmbraEngine.UI.Mask")};

std::span<const Field> Mask::fields() {
    static constexpr Field all[]{
        stored<&Mask::m_showMaskGraphic>("showMaskGraphic"),
    };
    return all;
}

Mask* Mask::on(const SceneNode& node) {
    Mask* mask = node.GetComponent<Mask>();
    return mask && mask->IsMasking() ? mask : nullptr;
}

int Mask::countAbove(const SceneNode& node) {
    int count = 0;
    // Starts at the parent, so a mask on the node itself is not counted.
    for (const SceneNode* at = parentInReach(node); at; at = parentInReach(*at))
        if (on(*at)) ++count;
    return count;
}

Graphic* Mask::graphic() const { return sceneNode()->GetComponent<Graphic>(); }

bool Mask::IsMasking() const {
    const Graphic* shape = isInForce() ? graphic() : nullptr;
    return shape && shape->isActiveAndEnabled();
}

void Mask::setShowMaskGraphic(bool shows) {
    if (std::exchange(m_showMaskGraphic, shows) == shows) return;
    // Only the mask's own graphic depends on this flag.
    if (Graphic* shape = graphic()) shape->SetMaterialDirty();
}

Material* Mask::GetModifiedMaterial(Material* baseMaterial) {
    if (!IsMasking()) return baseMaterial;
    // The member keeps the material alive, since the caller gets a bare pointer.
    m_material = Stencil{countAbove(*sceneNode()), true, m_showMaskGraphic}.applyTo(baseMaterial);
    return m_material.get();
}

void Mask::OnSiblingGraphicChanged() { tellGraphics(&MaskableGraphic::RecalculateMasking); }

void Mask::OnDisable() {
    m_material = Ref<Material>();
    OnSiblingGraphicChanged();
}

} // namespace OmbraEngine::UI
