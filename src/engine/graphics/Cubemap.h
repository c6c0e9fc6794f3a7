#pragma once

#include "engine/graphics/Surface.h"
#include "engine/graphics/Texture.h"

namespace OmbraEngine {

enum class CubemapFace { PositiveX, NegativeX, PositiveY, NegativeY, PositiveZ, NegativeZ };

// Six square pictures around a point. Used as a flat texture it is its first face.
class Cubemap final : public Texture {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    explicit Cubemap(int size = 0) { setWidth(size); }

    int width() const override { return faces[0].width(); }
    int height() const override { return width(); }
    void setWidth(int size) override;
    void setHeight(int size) override { setWidth(size); }
    const ColorImage& image() const override { return faces[0].read(); }

    std::array<Surface, 6> faces; // by CubemapFace

private:
    void die() override;
};

} // namespace OmbraEngine
