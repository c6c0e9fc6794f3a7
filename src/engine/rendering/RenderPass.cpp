/*
 * Runs the cameras of a frame and the callbacks around them. playFrame sorts the enabled cameras
 * by depth and has each render; render() then tells watchers and listeners, while a Picture clears
 * the camera's area, runs its command buffers and passes the result through the image effects.
 * Callbacks may destroy or disable what is in use, so the steps ask again whether camera and
 * target are still there. Watchers are marked as seen during the renderings, and tellVisibility
 * compares and resets these marks once at the end of the frame.
 */
#include "engine/rendering/RenderPass.h"

#include "engine/Engine.h"
#include "engine/graphics/Graphics.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/CameraListener.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/RendererWatcher.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <functional>

namespace OmbraEngine {

namespace {

// The components of a node that offer an interface, as they were: a callback may add and destroy others.
template <class Interface> class Offering {
public:
    explicit Offering(const SceneNode& node) {
        for (const Ref<Component>& component : node.components())
            if (component->isActiveAndEnabled() && as<Interface>(component.get()))
                m_components.push_back(component.get());
    }
    std::size_t size() const { return m_components.size(); }

    // The component is asked again whether it is enabled, as an earlier callback may have switched
    // it off. The result turns true only after the call has returned, so a callback that throws
    // counts as not done.
    template <class Call> bool tell(std::size_t index, Call call) const { // whether it did its part
        Component& component = *m_components[index];
        bool done = false;
        if (component.isActiveAndEnabled())
            guarded(component.type().fullName, [&] {
                std::invoke(call, *as<Interface>(&component));
                done = true;
            });
        return done;
    }
    template <class Call> void tellAll(Call call) const {
        for (std::size_t i = 0; i < size(); ++i) tell(i, call);
    }

private:
    std::vector<Component*> m_components;
};

// What one camera draws in one rendering.
class Picture {
public:
    // The target is held from here on, so a callback that gives the camera another one doesn't
    // redirect a rendering under way.
    explicit Picture(Camera& camera)
        : m_camera(camera), m_target(camera.targetTexture ? camera.targetTexture : nullptr) {}

    RenderTexture* target() const { return m_target.get(); }
    bool isWanted() const { return !m_camera.destroyed() && !(m_target.get() && m_target->destroyed()); }

    void draw() {
        const Rect pixels = m_camera.pixelRect();
        const auto whole = [](float value) { return static_cast<int>(std::lround(value)); };
        // The edges are rounded, not the size, so that neighbours meet exactly. Areas from 0 to
        // 100.5 and from 100.5 to 201 become 0 to 101 and 101 to 201; rounding the second width
        // instead would give 101 and reach 202.
        const int x = whole(pixels.x), y = whole(pixels.y);
        m_area = PixelRect{x, y, whole(pixels.xMax()) - x, whole(pixels.yMax()) - y}.within(
            surface().width(), surface().height());
        const CameraClearFlags flags = m_camera.clearFlags;
        // A skybox is cleared to the background colour as well. With other flags the pixels stay
        // as earlier drawing left them.
        if (flags == CameraClearFlags::Skybox || flags == CameraClearFlags::SolidColor)
            surface().clear(m_camera.backgroundColor.toColor32(), m_area);
        m_camera.commandBuffers.run(target(), m_area.width, m_area.height);
    }

    // An effect that fails, or is gone, hands on what it was given.
    void applyEffects() {
        const Offering<ImageEffect> effects(*m_camera.sceneNode());
        if (effects.size() == 0 || m_area.empty()) return;
        Ref<RenderTexture> source = cutOut();
        for (std::size_t i = 0; i < effects.size() && source && isWanted(); ++i) {
            // Only an area that fills the target lets the last effect write straight into it, and
            // for the screen that destination is null. Otherwise the effect works on a borrowed
            // texture of the area's size, which putBack then copies to its place.
            const bool isFinal = i + 1 == effects.size() && fillsTarget();
            const Ref<RenderTexture> destination = isFinal ? m_target : borrow();
            const auto apply = [&](ImageEffect& effect) { effect.OnRenderImage(*source, destination.get()); };
            // The borrowed texture may be half written or hold old pixels, so the source is copied
            // over it for the next effect.
            if (!effects.tell(i, apply) && !isFinal && destination)
                Graphics::Blit(source.get(), destination.get());
            // Given back as soon as the effect is done with it, so this loop holds two borrowed
            // textures at most.
            RenderTexture::ReleaseTemporary(source.get());
            source = isFinal ? nullptr : destination;
        }
        if (source && isWanted()) putBack(*source);
        // Also reached when the loop stops early because the camera or target is gone, so the last
        // borrowed texture still goes back.
        RenderTexture::ReleaseTemporary(source.get());
    }

private:
    Surface& surface() const { return Graphics::current().surfaceOf(target()); }
    bool fillsTarget() const { return m_area == PixelRect{0, 0, surface().width(), surface().height()}; }
    Ref<RenderTexture> borrow() const { return RenderTexture::GetTemporary(m_area.width, m_area.height); }

    Ref<RenderTexture> cutOut() const {
        const Ref<RenderTexture> part = borrow();
        // An area of one colour needs no copy pixel by pixel: clearing the part gives the same
        // picture.
        if (const auto color = surface().plainColor(m_area))
            part->surface().clear(*color);
        else
            copyPixels(surface().read(), m_area, part->surface().write(), 0, 0);
        return part;
    }

    void putBack(RenderTexture& part) const {
        if (const auto color = part.surface().plainColor()) return surface().clear(*color, m_area);
        copyPixels(part.image(), {0, 0, m_area.width, m_area.height}, surface().write(), m_area.x, m_area.y);
    }

    Camera& m_camera;
    Ref<RenderTexture> m_target; // none: the screen
    PixelRect m_area;
};

} // namespace

RenderPass::RenderPass(Engine& engine) {
    // The callback keeps both this and the engine by address, so the pass must stay where it is
    // for as long as the engine may call it.
    engine.cameraPass.add([this, &engine] { playFrame(static_cast<float>(engine.time.deltaTime)); });
}

RenderPass& RenderPass::current() { return enginePart<RenderPass>(); }

void RenderPass::playFrame(float seconds) {
    m_byDepth.clear();
    // Each camera goes in before the first deeper one, so equal depths keep the order of the
    // enabled list: depths 1, 0, 1 for A, B, C give B, A, C. Working on a second list lets
    // callbacks enable and disable cameras meanwhile.
    for (Camera* camera : m_enabled) {
        const auto isLater = [camera](const Camera* other) { return other->depth > camera->depth; };
        m_byDepth.insert(std::ranges::find_if(m_byDepth, isLater), camera);
    }
    for (Camera* camera : m_byDepth) {
        // A callback of a camera before it may have switched this one off.
        if (!camera->isActiveAndEnabled()) continue;
        guarded(Camera::Type.fullName, [&] { camera->Render(); });
        if (!camera->destroyed()) camera->rememberFrame(seconds);
    }
    tellVisibility();
}

void RenderPass::render(Camera& camera) {
    // A callback that renders its own camera again would never come to an end, but it may render
    // another. The check stands before the push, so a refusal leaves the stack as it was.
    if (std::ranges::count(m_rendering, &camera))
        throw InvalidOperationException(fmt::format("{} is rendering already", camera.ToString()));
    // Gathered before any callback runs, so a listener added by one of them is first told in the
    // next rendering.
    const Offering<CameraListener> listeners(*camera.sceneNode());
    m_rendering.push_back(&camera);
    // Takes the camera off the stack on each way out, early return and exception included.
    struct End {
        RenderPass& pass;
        ~End() { pass.m_rendering.pop_back(); }
    } end{*this};

    Picture picture(camera);
    Camera::SetUpCurrent(&camera);
    beforeAnyCamera.each([&](auto& callback) {
        if (picture.isWanted()) guarded("before a camera", [&] { callback(camera); });
    });
    if (picture.isWanted()) tellSeen(camera);
    if (!picture.isWanted()) return;
    listeners.tellAll(&CameraListener::OnPreRender);
    if (picture.isWanted()) picture.draw();
    // Told even if a callback has ended the drawing, so listeners that are still enabled can undo
    // what they did in OnPreRender.
    listeners.tellAll(&CameraListener::OnPostRender);
    if (picture.isWanted()) picture.applyEffects();
}

void RenderPass::tellSeen(Camera& camera) {
    if (m_watchers.empty()) return;
    const Frustum frustum = camera.frustum();
    const auto isSeen = [&](const Ref<Component>& component) {
        const Renderer* renderer = as<Renderer>(component.get());
        return renderer && camera.sees(*renderer, frustum);
    };
    // Going by index, up to the count at the start, allows a callback to add watchers, which may
    // move the vector's memory. The new ones wait for the next rendering.
    for (std::size_t i = 0, count = m_watchers.size(); i < count && !camera.destroyed(); ++i) {
        RendererWatcher* watcher = m_watchers[i].get();
        if (!watcher || !watcher->isActiveAndEnabled()) continue;
        if (std::ranges::none_of(watcher->sceneNode()->components(), isSeen)) continue;
        // Set before the callback, so the watcher counts as seen even if that throws.
        watcher->m_state.seen = true;
        guarded(watcher->type().fullName, [&] { watcher->OnWillRenderObject(camera); });
    }
}

void RenderPass::tellVisibility() {
    for (std::size_t i = 0, count = m_watchers.size(); i < count; ++i) {
        RendererWatcher* watcher = m_watchers[i].get();
        if (!watcher) continue;
        // Reading the mark also clears it for the next frame. An invisible watcher that is seen in
        // frames 1 and 2 but not in 3 hears OnBecameVisible in 1, nothing in 2 and
        // OnBecameInvisible in 3. A disabled one isn't marked, so it turns invisible too.
        const bool visible = std::exchange(watcher->m_state.seen, false);
        if (visible == std::exchange(watcher->m_state.visible, visible)) continue;
        guarded(watcher->type().fullName,
                [&] { visible ? watcher->OnBecameVisible() : watcher->OnBecameInvisible(); });
    }
    // Left until after the loop, which would skip entries if the list shrank under it.
    std::erase_if(m_watchers, [](const Weak<RendererWatcher>& watcher) { return !watcher; });
}

} // namespace OmbraEngine
