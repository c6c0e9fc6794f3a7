#pragma once

#include "engine/graphics/Material.h"
#include "ui/graphics/BaseMask.h"
#include "ui/graphics/Modifiers.h"

namespace OmbraEngine::UI {

class Graphic;

// Shows the graphics below it only where the graphic on its own node is, through their materials.
class Mask final : public BaseMask, public IMaterialModifier {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // Of those that are masking.
    static Mask* on(const SceneNode& node);
    static int countAbove(const SceneNode& node);

    Graphic* graphic() const;
    bool IsMasking() const; // it is active and enabled, and so is its graphic
    bool showMaskGraphic() const { return m_showMaskGraphic; }
    void setShowMaskGraphic(bool shows);

    Material* GetModifiedMaterial(Material* baseMaterial) override;
    void OnSiblingGraphicChanged();

    void OnEnable() override { OnSiblingGraphicChanged(); }
    void OnDisable() override;

private:
    bool m_showMaskGraphic = true;
    NotCopied<Ref<Material>> m_material;
};

} // namespace OmbraEngine::UI
