/*
 * Cuts a rectangle out of a texture and works out its geometry in units. Create() and OnLoaded()
 * both test the rectangle against the texture; a sprite loaded without a texture skips that test.
 * Corners, bounds and uv are computed on each call from rectangle, pivot and scale, so there is
 * nothing to refresh. Overridden vertices and shapes take the place of the corners in vertices(),
 * uv() and GetPhysicsShape().
 */
#include "engine/graphics/Sprite.h"

#include "util/math/Bounds.h"
#include "util/math/Stored.h"

#include <fmt/format.h>

namespace OmbraEngine {

constinit TypeInfo Sprite::Type{describe<Sprite, EngineObject>("OmbraEngine.Sprite")};

std::span<const Field> Sprite::fields() {
    // The scale goes through its setter, so a 0 or a NaN is refused here as in Create(). The
    // rectangle is set unchecked; OnLoaded() tests it once the texture is there too.
    static constexpr Field all[]{
        stored<&Sprite::m_texture>("texture"),
        stored<&Sprite::m_rect>("rect"),
        stored<&Sprite::m_pivot>("pivot"),
        stored<&Sprite::m_border>("border"),
        stored<&Sprite::setPixelsPerUnit>("pixelsPerUnit"),
    };
    return all;
}

namespace {

Vector2 sizeOf(const Texture& texture) {
    return {static_cast<float>(texture.width()), static_cast<float>(texture.height())};
}

void checkLiesOn(const Texture& texture, Rect rect) {
    const Vector2 size = sizeOf(texture);
    // Negated as a whole, so that a NaN, which fails each comparison, is refused too. Edges may
    // touch: on a texture 64 wide, x 48 with width 16 passes and width 17 throws.
    if (!(rect.x >= 0 && rect.y >= 0 && rect.width >= 0 && rect.height >= 0 &&
          rect.x + rect.width <= size.x && rect.y + rect.height <= size.y))
        throw ArgumentException(
            fmt::format("a sprite of {} x {} at ({}, {}) is not inside its texture of {} x {}", rect.width,
                        rect.height, rect.x, rect.y, size.x, size.y));
}

} // namespace

Ref<Sprite> Sprite::Create(Texture2D* texture, Rect rect, Vector2 pivot, float pixelsPerUnit,
                           Vector4 border) {
    if (isNull(texture)) return nullptr;
    checkLiesOn(*texture, rect);
    const Ref<Sprite> sprite = make<Sprite>();
    sprite->setPixelsPerUnit(pixelsPerUnit);
    sprite->m_texture = texture;
    sprite->m_rect = rect;
    sprite->m_pivot = pivot;
    sprite->m_border = border;
    return sprite;
}

void Sprite::OnLoaded() {
    if (!m_texture) return;
    if (m_rect == Rect{}) m_rect = {0, 0, sizeOf(*m_texture).x, sizeOf(*m_texture).y};
    checkLiesOn(*m_texture, m_rect);
}

void Sprite::die() {
    m_texture = nullptr;
    EngineObject::die();
}

void Sprite::setPixelsPerUnit(float pixelsPerUnit) {
    if (!(pixelsPerUnit > 0))
        throw ArgumentOutOfRangeException("pixelsPerUnit", fmt::format("{} is not above 0", pixelsPerUnit));
    m_pixelsPerUnit = pixelsPerUnit;
}

Vector2 Sprite::pivot() const { return {m_pivot.x * m_rect.width, m_pivot.y * m_rect.height}; }

// Clockwise from the bottom left.
Sprite::Shape Sprite::corners() const {
    // With a rectangle of 200 x 100, the pivot in its middle and 100 pixels per unit, low is (-1,
    // -0.5) and high is (1, 0.5).
    const Vector2 low = (Vector2{} - pivot()) / m_pixelsPerUnit;
    const Vector2 high = (Vector2{m_rect.width, m_rect.height} - pivot()) / m_pixelsPerUnit;
    // The default m_triangles index these by position, as 0 1 2 and 2 3 0, so another order would
    // break the quad.
    return {low, {low.x, high.y}, high, {high.x, low.y}};
}

Bounds Sprite::bounds() const {
    const Vector2 size = Vector2{m_rect.width, m_rect.height} / m_pixelsPerUnit;
    // With a pivot of (0, 0) and a size of 2 x 1 the middle is (1, 0.5). Overridden vertices don't
    // change the bounds.
    return Bounds::fromSize({(0.5f - m_pivot.x) * size.x, (0.5f - m_pivot.y) * size.y, 0},
                            {size.x, size.y, 0});
}

// Over a width of 16, an x of 20 becomes 15.5 and -3 becomes 0.5, where bilinear() gives the next
// pixel no weight. Below a width of 1 the outer max decides, so it is still 0.5.
float Sprite::alphaAt(Vector2 point) const {
    if (!m_texture) throw NullReferenceException(ToString() + " has no texture");
    // No further out than the middle of its outermost pixels: its neighbours on the texture don't count.
    const auto inside = [](float at, float length) { return std::max(0.5f, std::min(at, length - 0.5f)); };
    const Vector2 size = sizeOf(*m_texture);
    return m_texture
        ->GetPixelBilinear((m_rect.x + inside(point.x, m_rect.width)) / size.x,
                           (m_rect.y + inside(point.y, m_rect.height)) / size.y)
        .a;
}

// ---- Its mesh

std::vector<Vector2> Sprite::vertices() const { return m_vertices ? *m_vertices : corners(); }

std::vector<Vector2> Sprite::uv() const {
    std::vector<Vector2> points = vertices();
    const bool hasPixels = m_texture && !m_texture->image().empty();
    const Vector2 size = hasPixels ? sizeOf(*m_texture) : Vector2{};
    for (Vector2& point : points) {
        // Undoes the scaling of corners(): (-1, -0.5) at 100 pixels per unit with a pivot of (100,
        // 50) is the rectangle's own origin again.
        const Vector2 pixel = point * m_pixelsPerUnit + pivot() + Vector2{m_rect.x, m_rect.y};
        point = hasPixels ? Vector2{pixel.x / size.x, pixel.y / size.y} : Vector2{};
    }
    return points;
}

void Sprite::OverrideGeometry(std::vector<Vector2> vertices, std::vector<std::uint16_t> triangles) {
    if (triangles.size() % 3 != 0)
        throw ArgumentException(fmt::format("{} indices make no whole triangles", triangles.size()));
    for (const std::uint16_t index : triangles)
        if (index >= vertices.size())
            throw ArgumentOutOfRangeException(
                "triangles", fmt::format("there is no vertex {} among {}", index, vertices.size()));
    // Both checks come before the first change, so a refused mesh leaves the earlier one whole.
    m_vertices = std::move(vertices);
    m_triangles = std::move(triangles);
}

// ---- Its outlines

int Sprite::GetPhysicsShapeCount() const { return m_shapes ? static_cast<int>(m_shapes->size()) : 1; }

int Sprite::GetPhysicsShapePointCount(int index) const {
    return static_cast<int>(GetPhysicsShape(index).size());
}

Sprite::Shape Sprite::GetPhysicsShape(int index) const {
    if (index < 0 || index >= GetPhysicsShapeCount())
        throw ArgumentOutOfRangeException(
            "shapeIdx", fmt::format("there is no shape {} among {}", index, GetPhysicsShapeCount()));
    return m_shapes ? (*m_shapes)[static_cast<std::size_t>(index)] : corners();
}

void Sprite::OverridePhysicsShape(std::vector<Shape> shapes) {
    for (const Shape& shape : shapes)
        if (shape.size() < 3)
            throw ArgumentException(fmt::format("a shape needs 3 points or more, not {}", shape.size()));
    // An empty list passes and leaves no shapes at all, so GetPhysicsShape() then throws for any
    // index.
    m_shapes = std::move(shapes);
}

} // namespace OmbraEngine
