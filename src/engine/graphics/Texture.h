#pragma once

#include "engine/EngineObject.h"
#include "util/image/Image.h"

namespace OmbraEngine {

class Surface;

enum class FilterMode { Point, Bilinear, Trilinear };
enum class TextureWrapMode { Repeat, Clamp, Mirror };

// A picture that is drawn with.
class Texture : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // Another size loses the pixels.
    virtual int width() const = 0;
    virtual int height() const = 0;
    virtual void setWidth(int width) = 0;
    virtual void setHeight(int height) = 0;

    FilterMode filterMode = FilterMode::Bilinear;
    TextureWrapMode wrapMode = TextureWrapMode::Repeat;
    int anisoLevel = 1;
    float mipMapBias = 0;

    // What a shader sees, also of a texture that scripts can't read: all of its largest level, and the colour
    // at a point (0 to 1 from the bottom left) by the filter and wrap modes.
    virtual const ColorImage& image() const = 0;
    Color sample(Vector2 uv) const;

    virtual void drawInto(Surface& target) const; // all of it, scaled

protected:
    Color texel(int x, int y) const; // wrapped; transparent when there are no pixels
    Color bilinear(Vector2 uv) const;
};

} // namespace OmbraEngine
