/*
 * Keeps one list of the renderers in the water and one of the cameras that carry a command buffer,
 * both shared by all instances. A renderer that enters or leaves changes the first list and marks
 * the buffers as out of date. The next OnWillRenderObject of a camera that has one then removes
 * the buffers from all cameras and records a new one for that camera. Nothing is recorded outside
 * of that call, so a change in the list shows only after it.
 */
#include "environment/water/CommandBuffer_ClearWater.h"

#include "engine/Engine.h"
#include "engine/rendering/Camera.h"
#include "host/StopGameCleaner.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo CommandBuffer_ClearWater::Type{
    describe<CommandBuffer_ClearWater, ScriptBehaviour>("CommandBuffer_ClearWater")};

std::span<const Field> CommandBuffer_ClearWater::fields() {
    static constexpr Field all[]{stored<&CommandBuffer_ClearWater::m_BlurShader>("m_BlurShader")};
    return all;
}

namespace {

// What all the waters of a game share.
struct Waters {
    struct Carrier {
        Weak<Camera> camera;
        // Held here because a single buffer is taken off its camera by naming it.
        Ref<CommandBuffer> buffer;
    };
    using Wader = CommandBuffer::Drawing; // a renderer, and its material under water

    std::vector<Carrier> cameras;
    std::vector<Wader> waders;
    bool isDirty = false; // the buffers draw other waders

    bool isWading(const Renderer& renderer) const {
        return std::ranges::any_of(waders, [&](const Wader& wader) { return wader.renderer == &renderer; });
    }

    // Takes out the waders that the given test picks. The test also gets those whose renderer is
    // gone, so it must check before it uses one.
    template <class Which> void letOut(Which leaves) {
        // Only adds to the flag: a call that lets nobody out must not hide an earlier change.
        isDirty |= 0 < std::erase_if(waders, [&](const Wader& wader) {
                       if (!leaves(wader)) return false;
                       // No earlier queue is remembered; -1 replaces the one that RendererEnter
                       // set.
                       if (wader.renderer && wader.renderer->sharedMaterial())
                           wader.renderer->sharedMaterial()->setRenderQueue(-1);
                       return true;
                   });
    }

    // Being in the list isn't enough: if the camera's event was emptied elsewhere, it needs a new
    // buffer.
    bool hasBuffer(const Camera& camera) const {
        return std::ranges::any_of(cameras,
                                   [&](const Carrier& carrier) { return carrier.camera == &camera; }) &&
               !camera.commandBuffers.at(CommandBuffer_ClearWater::evt).empty();
    }

    void addBuffer(Camera& camera) {
        using enum CommandBuffer::BuiltIn;
        // Must come before the recording below, which uses both pointers of each wader.
        std::erase_if(waders, [](const Wader& wader) { return !wader.renderer || !wader.material; });
        const PropertyId screenCopy("_ScreenCopyTexture");
        const Ref<CommandBuffer> buffer = make<CommandBuffer>();
        buffer->name = "Grab screen and blur";
        buffer->GetTemporary(screenCopy, -1, -1); // the screen's size may change
        buffer->SetRenderTarget(CurrentActive);
        for (const Wader& wader : waders) buffer->DrawRenderer(wader.renderer.get(), wader.material.get());
        // Copies after the waders are drawn; the other way round they would be missing from what
        // the water shows.
        buffer->Blit(CurrentActive, screenCopy);
        buffer->SetGlobalTexture("_GrabBlurTexture", screenCopy);

        // Leaves one entry for each camera. An older one for this camera can only remain when its
        // event was found empty.
        std::erase_if(cameras,
                      [&](const Carrier& carrier) { return !carrier.camera || carrier.camera == &camera; });
        cameras.push_back({&camera, buffer});
        camera.commandBuffers.add(CommandBuffer_ClearWater::evt, *buffer);
    }

    // Takes off just the buffers made here, while others at the same event stay. The list is
    // emptied first, so hasBuffer is false for each camera afterwards.
    void removeBuffers() {
        for (const auto& [camera, buffer] : std::exchange(cameras, {}))
            if (camera) camera->commandBuffers.remove(CommandBuffer_ClearWater::evt, *buffer);
    }
};

Waters& waters() {
    // Registered once, at the first use. The cleaner puts the waders' queues back before it takes
    // the buffers off.
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register([] {
        CommandBuffer_ClearWater::RendererClear();
        waters().removeBuffers();
    });
    return enginePart<Waters>();
}

} // namespace

// ---- Who is in the water

bool CommandBuffer_ClearWater::IsNeedRenderUnderWater(Renderer& render) {
    // The switch is asked first, so that no material is made for a renderer while drawing under
    // water is off.
    const Material* own = drawUnderWater && !render.destroyed() ? render.material() : nullptr;
    if (!own || !own->shader) return false;
    const std::string name = own->shader->name().value_or("");
    // The shader's queue, not the material's, which RendererEnter changes. The range takes in the
    // opaque queue and the 199 after it.
    const int queue = own->shader->renderQueue;
    return name.starts_with("Character/") && std::ranges::count(ignoreShaders, Name(name)) == 0 &&
           queue >= Shader::opaqueQueue && queue < Shader::opaqueQueue + 200;
}

// The test that may create a material comes last, after the cheap reasons to refuse. A renderer
// that is already in is refused, or its queue would be shifted a second time.
void CommandBuffer_ClearWater::RendererEnter(Renderer& renderer) {
    if (!s_functionEnabled || waters().cameras.empty() || waters().isWading(renderer) ||
        !IsNeedRenderUnderWater(renderer))
        return;
    Material& own = *renderer.sharedMaterial();
    // Keeps the distance from the opaque queue: a material 50 above it goes to 2950 with the
    // default of 2900. The sum is made in 64 bits so that an extreme setting can't overflow on the
    // way.
    own.setRenderQueue(
        static_cast<int>(std::int64_t{rendererQueueInWater} + own.renderQueue() - Shader::opaqueQueue));

    const Ref<Material> underWater = make<Material>(own);
    const bool isOpaque = own.renderQueue() < Shader::opaqueQueue + 100; // by the queue that it has now
    const Name& shaderName = isOpaque ? underWaterShaderName : underWaterTransparentShaderName;
    underWater->shader = shaderName ? Shader::Find(*shaderName) : nullptr;
    waters().waders.push_back({&renderer, underWater});
    waters().isDirty = true;
}

void CommandBuffer_ClearWater::RendererExit(Renderer& renderer) {
    if (s_functionEnabled)
        waters().letOut([&](const Waters::Wader& wader) { return wader.renderer == &renderer; });
}

void CommandBuffer_ClearWater::RendererCheckAll() {
    if (!s_functionEnabled) return;
    // The renderer is checked before it is asked whether it is active, as it may be gone.
    waters().letOut([](const Waters::Wader& wader) {
        return !wader.renderer || !wader.material || !wader.renderer->isActiveAndEnabled();
    });
}

void CommandBuffer_ClearWater::RendererClear() {
    waters().letOut([](const Waters::Wader&) { return true; });
}

// ---- The cameras

void CommandBuffer_ClearWater::setFunctionEnabled(bool enabled) {
    // Acts only on the change from on to off. Switching on builds nothing yet; that waits for a
    // camera to see the water.
    if (std::exchange(s_functionEnabled, enabled) && !enabled) RemoveAllCommandBuffer();
}

void CommandBuffer_ClearWater::RemoveAllCommandBuffer() {
    for (const Waters::Carrier& carrier : std::exchange(waters().cameras, {}))
        if (carrier.camera) carrier.camera->commandBuffers.removeAt(evt);
}

void CommandBuffer_ClearWater::OnWillRenderObject(Camera& camera) {
    if (!s_functionEnabled) return cleanUp();
    if (waters().hasBuffer(camera)) {
        // The flag goes down for all cameras at once, which holds because cleanUp takes the
        // buffers of all of them.
        if (!std::exchange(waters().isDirty, false)) return;
        cleanUp(); // the other cameras get their new ones when they come to the water
    }
    // Made again after each cleanUp, unless setMaterial has given one. Without a shader there is
    // none, and the buffer is still added.
    if (!m_own.material && m_BlurShader) {
        m_own.material = make<Material>(m_BlurShader.get());
        m_own.material->setHideFlags(HideAndDontSave);
    }
    waters().addBuffer(camera);
}

// The list is shared, so enabling or disabling one water takes the buffers of the others too,
// until a camera next sees one. The material is destroyed explicitly because its hide flags keep
// it from going with the scene.
void CommandBuffer_ClearWater::cleanUp() {
    waters().removeBuffers();
    DestroyImmediate(std::exchange(m_own.material, nullptr).get());
}

// Lets go of this instance's references alone; the shared lists aren't touched.
void CommandBuffer_ClearWater::letGo() {
    m_BlurShader = nullptr;
    m_own.material = nullptr;
}
