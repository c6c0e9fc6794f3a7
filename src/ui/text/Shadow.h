#pragma once

#include "ui/graphics/BaseMeshEffect.h"
#include "util/math/Color.h"

namespace OmbraEngine::UI {

// Puts a copy of the graphic behind it, in another colour and a little aside.
class Shadow : public BaseMeshEffect {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Color effectColor() const { return m_color; }
    void setEffectColor(Color color);
    Vector2 effectDistance() const { return m_distance; }
    void setEffectDistance(Vector2 distance); // at most 600 each way
    bool useGraphicAlpha() const { return m_usesGraphicAlpha; }
    void setUseGraphicAlpha(bool uses);

    void ModifyMesh(VertexHelper& mesh) override { addShadows(mesh, std::array{m_distance}); }

protected:
    // One layer for each offset, in that order, and the graphic itself last.
    void addShadows(VertexHelper& mesh, std::span<const Vector2> offsets) const;

private:
    Color32 shadowOf(Color32 vertex) const;

    Color m_color = Color::black().withAlpha(0.5f);
    Vector2 m_distance{1, -1};
    bool m_usesGraphicAlpha = true, m_usesGraphicColor = false;
};

// A shadow towards each of the four corners.
class Outline final : public Shadow {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void ModifyMesh(VertexHelper& mesh) override;
};

} // namespace OmbraEngine::UI
