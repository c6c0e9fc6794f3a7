#pragma once

#include "ui/graphics/BaseMeshEffect.h"
#include "util/math/Color.h"

namespace OmbraEngine::UI {

class Text;

// Colours a text line by line from top to bottom, and any other graphic over its whole height. What tags have
// coloured keeps its hue.
class Gradient final : public BaseMeshEffect {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Color topColor = Color::white(), bottomColor = Color::black(); // they count in a byte a channel

    void ModifyMesh(VertexHelper& mesh) override;

private:
    Color32 colorAt(float y, float top, float height) const; // over no height: the top colour
    void colorLines(VertexHelper& mesh, Text& text) const;
    void colorWhole(VertexHelper& mesh) const;
};

} // namespace OmbraEngine::UI
