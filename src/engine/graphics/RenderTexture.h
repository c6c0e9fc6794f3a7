#pragma once

#include "engine/graphics/Surface.h"
#include "engine/graphics/Texture.h"
#include "util/object/Box.h"

namespace OmbraEngine {

class RenderTexture;

enum class RenderTextureFormat { Default, ARGB32, Depth };
enum class RenderTextureColorSpace { Default, Linear, Gamma };
enum class TextureDimension { Flat = 2, Volume, Cube };

// All that a render texture is made from.
struct RenderTextureDescriptor {
    static TypeInfo Type;
    int width = 256, height = 256;
    int depth = 0; // bits of the depth buffer
    RenderTextureFormat format = RenderTextureFormat::Default;
    bool sRGB = false;
    int antiAliasing = 1;
    int memorylessMode = 0;
    int vrUsage = 0;
    bool useDynamicScale = false;
    TextureDimension dimension = TextureDimension::Flat;
    int volumeDepth = 1;
    bool useMipMap = false;
    bool autoGenerateMips = true;
    bool bindTextureMS = false;
    bool enableRandomWrite = false;

    bool operator==(const RenderTextureDescriptor&) const = default;
};

// The colours or the depths of a render texture, as something to draw into. Of none: those of the screen.
struct RenderBuffer {
    static TypeInfo Type;
    Weak<RenderTexture> texture;
    bool isDepth = false;

    bool operator==(const RenderBuffer&) const = default;
};

// A texture that cameras and copies draw into. It holds one flat picture, whatever else its descriptor says.
class RenderTexture final : public Texture {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    RenderTexture() : RenderTexture(RenderTextureDescriptor()) {}
    RenderTexture(int width, int height, int depth,
                  RenderTextureFormat format = RenderTextureFormat::Default);
    explicit RenderTexture(const RenderTextureDescriptor& descriptor);

    // Borrowed from the engine's pool, transparent. Giving back null, or what isn't borrowed, does nothing.
    static Ref<RenderTexture> GetTemporary(const RenderTextureDescriptor& descriptor);
    static Ref<RenderTexture> GetTemporary(int width, int height, int depth = 0,
                                           RenderTextureFormat format = RenderTextureFormat::Default);
    static void ReleaseTemporary(RenderTexture* texture);

    static RenderTexture* active(); // null: the screen
    static void setActive(RenderTexture* target);
    static bool SupportsStencil(const RenderTexture* target);

    const RenderTextureDescriptor& descriptor() const { return m_descriptor; }
    void setDescriptor(const RenderTextureDescriptor& descriptor); // another size releases it

    // One setting of the descriptor.
    template <auto Setting> auto get() const { return m_descriptor.*Setting; }
    template <auto Setting>
    void set(std::remove_cvref_t<decltype(RenderTextureDescriptor().*Setting)> value) {
        RenderTextureDescriptor changed = m_descriptor;
        changed.*Setting = value;
        setDescriptor(changed);
    }

    int width() const override { return m_descriptor.width; }
    int height() const override { return m_descriptor.height; }
    void setWidth(int width) override { set<&RenderTextureDescriptor::width>(width); }
    void setHeight(int height) override { set<&RenderTextureDescriptor::height>(height); }
    RenderTextureFormat format() const { return m_descriptor.format; }
    bool isPowerOfTwo = false;

    // Whether it has that dimension. Switching it off makes it flat.
    template <TextureDimension Dimension> bool has() const { return m_descriptor.dimension == Dimension; }
    template <TextureDimension Dimension> void setHas(bool on) {
        if (on != has<Dimension>())
            set<&RenderTextureDescriptor::dimension>(on ? Dimension : TextureDimension::Flat);
    }

    bool Create();  // false for an empty size
    void Release(); // the pixels are lost
    bool IsCreated() const { return m_created; }

    Surface& surface(); // to draw into, which creates it
    const Surface& surface() const { return m_surface; }
    const ColorImage& image() const override { return m_surface.read(); }
    void drawInto(Surface& target) const override { target.copyFrom(m_surface); }

    void SetGlobalShaderProperty(std::string_view propertyName);

    RenderBuffer colorBuffer() { return {this, false}; }
    RenderBuffer depthBuffer() { return {this, true}; }
    IntPtr GetNativeDepthBufferPtr() { return {&m_surface}; }
    Vector2 GetTexelOffset() const { return {}; }
    void ResolveAntiAliasedSurface(RenderTexture* target); // copies; into itself there is nothing to do

private:
    void die() override;

    RenderTextureDescriptor m_descriptor;
    Surface m_surface;
    bool m_created = false;
};

} // namespace OmbraEngine
