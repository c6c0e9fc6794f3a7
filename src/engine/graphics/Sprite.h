#pragma once

#include "engine/graphics/Texture2D.h"

namespace OmbraEngine {

struct Bounds;

enum class SpriteMeshType { Rectangle, Outline };
enum class SpritePackingMode { Outline, Rectangle };
enum class SpritePackingRotation { None, FlipHorizontal, FlipVertical, Rotate180 };

// A rectangle of a texture with a pivot, a border and a scale. Its mesh is a quad and its one physics shape
// that quad's outline, until they are overridden; both are in units, around the pivot.
class Sprite final : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // The pivot runs from 0 to 1 over the rectangle, which must lie on the texture. Null without a texture.
    static Ref<Sprite> Create(Texture2D* texture, Rect rect, Vector2 pivot, float pixelsPerUnit = 100,
                              Vector4 border = {});

    Texture2D* texture() const { return m_texture ? m_texture.get() : nullptr; }
    Rect rect() const { return m_rect; }        // in pixels
    Rect textureRect() const { return m_rect; } // nothing is ever trimmed off
    Vector2 pivot() const;                      // in pixels from the rectangle's bottom left
    Vector4 border() const { return m_border; } // in pixels: left, bottom, right, top
    float pixelsPerUnit() const { return m_pixelsPerUnit; }
    Bounds bounds() const;

    // At a point in pixels from the rectangle's bottom left. Throws without a texture that can be read.
    float alphaAt(Vector2 point) const;

    std::vector<Vector2> vertices() const;
    std::vector<Vector2> uv() const;
    const std::vector<std::uint16_t>& triangles() const { return m_triangles; }
    void OverrideGeometry(std::vector<Vector2> vertices, std::vector<std::uint16_t> triangles);

    using Shape = std::vector<Vector2>;
    int GetPhysicsShapeCount() const;
    int GetPhysicsShapePointCount(int index) const;
    Shape GetPhysicsShape(int index) const;
    void OverridePhysicsShape(std::vector<Shape> shapes); // each of three points or more

    void OnLoaded() override; // without a rectangle it is all of its texture

private:
    void die() override;
    void setPixelsPerUnit(float pixelsPerUnit);
    Shape corners() const;

    Ref<Texture2D> m_texture;
    Rect m_rect;
    Vector2 m_pivot{0.5f, 0.5f};
    Vector4 m_border;
    float m_pixelsPerUnit = 100;
    std::optional<std::vector<Vector2>> m_vertices;
    std::vector<std::uint16_t> m_triangles{0, 1, 2, 2, 3, 0};
    std::optional<std::vector<Shape>> m_shapes;
};

} // namespace OmbraEngine
