#pragma once

#include "engine/graphics/PropertyId.h"
#include "engine/graphics/RenderTexture.h"

#include <variant>

namespace OmbraEngine {

class Material;
class Renderer;

// Steps that are written down once, and run whenever a camera that has the buffer renders.
class CommandBuffer final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    // A picture: one that is known only when the step runs, a temporary one by its name, or a texture.
    enum class BuiltIn { CurrentActive, CameraTarget };
    using Target = std::variant<BuiltIn, PropertyId, Ref<RenderTexture>>;

    // A side below 1 is the camera's. It goes back when the camera's last buffer has run.
    void GetTemporary(PropertyId id, int width, int height, FilterMode filter = FilterMode::Bilinear);
    void SetRenderTarget(Target target); // until the camera's last buffer has run
    void Blit(Target source, Target destination);
    void SetGlobalTexture(PropertyId id, Target picture);
    void DrawRenderer(Renderer* renderer, Material* material); // only noted

    struct Drawing {
        Weak<Renderer> renderer;
        Ref<Material> material;
    };
    const std::vector<Drawing>& drawings() const { return m_drawings; }

    std::string name;

    CommandBuffer();
    ~CommandBuffer() override;

private:
    friend class CommandBuffers;
    class Run;

    std::vector<std::function<void(Run&)>> m_steps;
    std::vector<Drawing> m_drawings;
};

// The buffers of a camera or a light. Each is added at an event, which is a plain number.
class CommandBuffers {
public:
    void add(int event, CommandBuffer& buffer);
    void remove(int event, CommandBuffer& buffer); // as often as it is there
    void removeAt(int event);
    void clear() { m_entries.clear(); }
    std::vector<CommandBuffer*> at(int event) const;
    int count() const { return static_cast<int>(m_entries.size()); }

    // By event, then as they were added, for a camera of that size. A step that fails ends its buffer, and is
    // logged.
    void run(RenderTexture* target, int width, int height) const;

private:
    struct Entry {
        int event;
        Ref<CommandBuffer> buffer;
    };
    std::vector<Entry> m_entries; // in the order in which they run
};

} // namespace OmbraEngine
