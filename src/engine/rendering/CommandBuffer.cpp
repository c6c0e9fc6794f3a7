/*
 * Writes rendering steps down as functions and runs them later for a camera. The recording methods
 * only append to a buffer, so pictures are looked up when a step runs. CommandBuffers keeps its
 * entries sorted by event, and run() goes through all of them with one shared Run. That Run holds
 * the camera's target, the default size and the temporary pictures, which lets a later buffer use
 * what an earlier one took.
 */
#include "engine/rendering/CommandBuffer.h"

#include "engine/Log.h"
#include "engine/graphics/Graphics.h"
#include "engine/rendering/Renderer.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

namespace OmbraEngine {

constinit TypeInfo CommandBuffer::Type{describe<CommandBuffer, Object>("OmbraEngine.CommandBuffer")};

// What the buffers of one camera share while they run.
class CommandBuffer::Run {
public:
    Run(RenderTexture* target, int width, int height) : m_target(target), m_width(width), m_height(height) {
        graphics.activeTarget = m_target;
    }
    // The steps may have left another target active, so the camera's own is set again.
    ~Run() {
        for (const auto& [id, texture] : m_temporaries) RenderTexture::ReleaseTemporary(texture.get());
        graphics.activeTarget = m_target;
    }

    RenderTexture& take(PropertyId id, int width, int height) {
        // A picture already taken under this id goes back first; overwriting its entry would lose
        // track of it.
        giveBack(id);
        // Each side falls back by itself: 0 by 256 for a camera of 800 by 600 gives 800 by 256.
        const auto texture =
            RenderTexture::GetTemporary(width > 0 ? width : m_width, height > 0 ? height : m_height);
        return *(m_temporaries[id.number] = texture);
    }
    void giveBack(PropertyId id) {
        // Taking the entry out of the map keeps the destructor from releasing the picture a second
        // time. An unknown id does nothing.
        if (const auto entry = m_temporaries.extract(id.number))
            RenderTexture::ReleaseTemporary(entry.mapped().get());
    }

    RenderTexture* find(const Target& target) const { // null: the screen
        if (const auto* builtIn = std::get_if<BuiltIn>(&target))
            return (*builtIn == BuiltIn::CameraTarget ? m_target : graphics.activeTarget).get();
        // A texture that is gone has to throw, since a null result would mean the screen.
        if (const auto* texture = std::get_if<Ref<RenderTexture>>(&target))
            return *texture ? texture->get() : throw NullReferenceException("the texture of a step is gone");
        const int id = std::get<PropertyId>(target).number;
        if (!m_temporaries.contains(id))
            throw InvalidOperationException(fmt::format("no temporary picture {} was taken", id));
        return m_temporaries.at(id).get();
    }
    Surface& surfaceOf(const Target& target) const { return graphics.surfaceOf(find(target)); }

    Graphics& graphics = Graphics::current();

private:
    Ref<RenderTexture> m_target;
    int m_width, m_height;
    std::map<int, Ref<RenderTexture>> m_temporaries;
};

CommandBuffer::CommandBuffer() = default;
CommandBuffer::~CommandBuffer() = default;

void CommandBuffer::GetTemporary(PropertyId id, int width, int height, FilterMode filter) {
    // The arguments are copied into the step, as it runs after this call has returned.
    m_steps.push_back([=](Run& run) { run.take(id, width, height).filterMode = filter; });
}

void CommandBuffer::SetRenderTarget(Target target) {
    m_steps.push_back([=](Run& run) { run.graphics.activeTarget = run.find(target); });
}

void CommandBuffer::Blit(Target source, Target destination) {
    m_steps.push_back([=](Run& run) { run.surfaceOf(destination).copyFrom(run.surfaceOf(source)); });
}

void CommandBuffer::SetGlobalTexture(PropertyId id, Target picture) {
    m_steps.push_back([=](Run& run) { run.graphics.shaders.SetTexture(id, run.find(picture)); });
}

void CommandBuffer::DrawRenderer(Renderer* renderer, Material* material) {
    m_drawings.push_back({renderer, material});
}

void CommandBuffers::add(int event, CommandBuffer& buffer) {
    // The place is after all entries with the same event: adding 3 to 1, 3, 3, 5 puts it before
    // the 5. The search relies on the entries being sorted already.
    m_entries.insert(std::ranges::upper_bound(m_entries, event, {}, &Entry::event), {event, &buffer});
}

void CommandBuffers::remove(int event, CommandBuffer& buffer) {
    std::erase_if(m_entries, [event, gone = &buffer](const Entry& entry) {
        return entry.event == event && entry.buffer == gone;
    });
}

void CommandBuffers::removeAt(int event) {
    std::erase_if(m_entries, [event](const Entry& entry) { return entry.event == event; });
}

std::vector<CommandBuffer*> CommandBuffers::at(int event) const {
    std::vector<CommandBuffer*> buffers;
    for (const Entry& entry : m_entries)
        if (entry.event == event) buffers.push_back(entry.buffer.get());
    return buffers;
}

void CommandBuffers::run(RenderTexture* target, int width, int height) const {
    // Without buffers no Run is made, so the active target stays untouched.
    if (m_entries.empty()) return;
    CommandBuffer::Run run(target, width, height);
    for (const Entry& entry : m_entries)
        guarded(entry.buffer->name, [&] {
            // A step that throws skips the rest of this buffer only. The next one goes on with the
            // same Run, including the pictures taken and the target set so far.
            for (const auto& step : entry.buffer->m_steps) step(run);
        });
}

} // namespace OmbraEngine
