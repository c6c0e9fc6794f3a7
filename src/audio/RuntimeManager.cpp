/*
 * Starts the sound studio on demand, ticks it in the engine's sound pass and turns transforms into
 * 3D attributes. The static functions share a weak reference to one component, which owns the
 * studio. StudioSystem and Reinitialize both start it through studioIfItStarts, which reads the
 * settings anew for each start.
 */
#include "audio/RuntimeManager.h"

#include "audio/Settings.h"
#include "engine/Engine.h"
#include "engine/SceneNode.h"

#include <fmt/format.h>

namespace FMODOmbra {

constinit TypeInfo RuntimeManager::Type{
    describe<RuntimeManager, ScriptBehaviour>("FMODOmbra.RuntimeManager")};

namespace {

Weak<RuntimeManager> runtime;

} // namespace

Studio::System* RuntimeManager::studioIfRunning() { return runtime ? runtime->m_studio.get() : nullptr; }

Studio::System* RuntimeManager::studioIfItStarts() {
    if (Studio::System* studio = studioIfRunning()) return studio;
    const Studio::Format format = Settings::Instance().format();
    // Asked before anything is created, so a refused format leaves no new node behind.
    if (Studio::System::stepThatRefuses(format)) return nullptr;
    // The component can be there without a studio, as after the reset in Reinitialize, and is then
    // used again.
    if (!runtime) {
        runtime = OmbraEngine::SceneNode::Create(std::string(Type.fullName))->AddComponent<RuntimeManager>();
        DontDestroyOnLoad(runtime.get());
    }
    runtime->m_studio.reset(new Studio::System(format));
    return studioIfRunning();
}

Studio::System& RuntimeManager::StudioSystem() {
    if (Studio::System* studio = studioIfItStarts()) return *studio;
    throw InvalidOperationException(
        fmt::format("FMODOmbra.RuntimeManager.StudioSystem is null: the start failed at \"{}\"",
                    Studio::System::stepThatRefuses(Settings::Instance().format())));
}

void RuntimeManager::Reinitialize() {
    if (!studioIfRunning()) return;
    // The old studio must go first, or StudioSystem would find it running and start nothing. If
    // the new start is refused, this throws and no studio is left.
    runtime->m_studio.reset();
    StudioSystem();
}

void RuntimeManager::ReleaseInstance() {
    if (runtime) DestroyImmediate(runtime->sceneNode());
    runtime = nullptr;
}

void RuntimeManager::OnEnable() {
    // The handler captures this, so OnDisable has to remove it by the id kept here.
    m_tick = OmbraEngine::Engine::current().soundPass.add([this] { tick(); });
}

void RuntimeManager::OnDisable() { OmbraEngine::Engine::current().soundPass.remove(m_tick); }

void RuntimeManager::tick() {
    if (!m_studio) return;
    const auto& engine = OmbraEngine::Engine::current();
    m_studio->standsStill = engine.application.isPaused && BankLoadedExternally;
    // Unscaled time keeps the studio's pace independent of the game's time scale.
    m_studio->update(engine.time.unscaledDeltaTime);
}

Studio::Attributes3D attributesOf(const OmbraEngine::Transform& transform) {
    using OmbraEngine::Vector3;
    const OmbraEngine::Quaternion rotation = transform.rotation();
    return {.position = transform.position(),
            .forward = rotation * Vector3::forward(),
            .up = rotation * Vector3::up()};
}

} // namespace FMODOmbra
