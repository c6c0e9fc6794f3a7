#pragma once

#include "ui/graphics/MaskableGraphic.h"

namespace OmbraEngine::UI {

// Shows a texture, or the part of it that a rectangle from 0 to 1 selects.
class RawImage : public MaskableGraphic {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Texture* texture() const { return m_texture ? m_texture.get() : nullptr; }
    void setTexture(Texture* texture);
    Rect uvRect() const { return m_uvRect; }
    void setUvRect(Rect rect) { setForVertices(m_uvRect, rect); }

    Texture* mainTexture() const override { return m_texture ? texture() : textureOfMaterial(); }
    void SetNativeSize() override;

protected:
    void OnPopulateMesh(VertexHelper& mesh) override;
    void sayFarewell() override;

private:
    Ref<Texture> m_texture;
    Rect m_uvRect{0, 0, 1, 1};
};

} // namespace OmbraEngine::UI
