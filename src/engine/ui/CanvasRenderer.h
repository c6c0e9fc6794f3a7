#pragma once

#include "engine/Component.h"
#include "engine/UIListener.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Texture.h"

namespace OmbraEngine {

// What a graphic is drawn by. It records what it is given, and knows its place in the order of drawing.
class CanvasRenderer final : public Component, public UIListener {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    Color color{1, 1, 1, 1};      // a tint on top of the graphic's own colour
    bool cull = false;            // it lies outside of its masks
    std::optional<Rect> clipRect; // in the space of the root canvas
    Ref<Material> material;
    Ref<Texture> texture;
    NotCopied<Ref<Mesh>> mesh;

    // Counted from 0 through the whole root canvas, the higher in front. -1 while it isn't shown, and until
    // a canvas pass has seen it.
    int absoluteDepth() const { return m_drawn.depth; }

    void OnEnable() override { findCanvas(); }
    void OnDisable() override { m_drawn.depth = -1; }

private:
    friend class Canvas;

    bool needsRectangle() const override { return true; }
    void onParentChanged() override { findCanvas(); }
    void onCanvasChanged() override { findCanvas(); }
    void findCanvas();

    struct Drawn {
        int depth = -1;
    };
    NotCopied<Drawn> m_drawn;
};

} // namespace OmbraEngine
