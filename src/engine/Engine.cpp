/*
 * Plays the game a frame at a time and carries out at fixed points what was asked for in between.
 * Pause, Quit and destroyLater only note a request; Step takes it up at its own place in the
 * frame. Step refuses to be entered twice, and memory is freed only after the last callbacks.
 * Parts are kept by slot for quick lookup and by age for their ending.
 */
#include "engine/Engine.h"

#include "engine/SceneNode.h"
#include "engine/Sensors.h"
#include "util/object/ReleaseLater.h"

#include <algorithm>

namespace OmbraEngine {

namespace {

Engine* currentEngine = nullptr;

void play(Signal<>& pass, std::string_view where) {
    pass.each([where](auto& callback) { guarded(where, callback); });
}

} // namespace

Engine::Engine(const Clock& clock) : time(clock) {
    // Checked before the assignment: a constructor that throws runs no destructor, so the engine
    // already running stays the current one.
    if (currentEngine) throw InvalidOperationException("an engine is running already");
    currentEngine = this;
    Log::deliverWaiting();
}

Engine::~Engine() {
    m_stepping = true; // no last callback may play a frame
    // Scenes go first, while their last callbacks still find routines, assets and parts;
    // currentEngine is cleared last, so current() works until then.
    scenes.destroyAll();
    routines.StopAll();
    m_doomed.clear();
    std::exchange(resources, {});
    endParts();
    currentEngine = nullptr;
}

std::size_t Engine::newSlot() {
    static std::atomic<std::size_t> slots = 0;
    return slots++;
}

void Engine::adopt(std::size_t slot, std::shared_ptr<void> part) {
    // The table never shrinks: slot 4 in a table of 2 makes it 5, with nulls between. A part that
    // asks for another in its constructor is adopted after it, and so ends before it.
    m_slots.resize(std::max(m_slots.size(), slot + 1));
    m_slots[slot] = part.get();
    m_parts.emplace_back(slot, std::move(part));
}

// What one of them lets go of may ask for another, which is then made anew.
void Engine::endParts() {
    for (releaseNow(); !m_parts.empty(); releaseNow()) {
        // Taken out of both tables before it dies at the end of this pass, as its destructor may
        // cause another to be adopted.
        const auto [slot, part] = std::move(m_parts.back());
        m_parts.pop_back();
        m_slots[slot] = nullptr;
    }
}

Engine& Engine::current() {
    return currentEngine ? *currentEngine : throw InvalidOperationException("no engine is running");
}

void Engine::Step(float seconds) {
    if (m_stepping) throw InvalidOperationException("a frame is being played already");
    m_stepping = true;
    struct End {
        bool& stepping;
        ~End() { stepping = false; }
    } end{m_stepping};

    time.advance(seconds);
    input.sample();
    routines.beginFrame(static_cast<std::uint64_t>(time.frameCount), time.time);
    Log::deliverWaiting();
    // The list is swapped out first, so a Pause called from a callback waits for the next frame.
    // True, false, true adds 2 to pauseCount.
    for (const bool paused : std::exchange(m_pauses, {})) {
        application.isPaused = paused;
        application.pauseCount += paused;
        tellAll([paused](ScriptBehaviour& component) { component.OnApplicationPause(paused); });
    }
    if (std::exchange(m_quits, false))
        tellAll([](ScriptBehaviour& component) { component.OnApplicationQuit(); });

    components.callStarts();
    components.callUpdates();
    routines.runDue();
    play(animationPass, "while animating");
    play(soundPass, "while playing sounds");
    components.callLateUpdates();

    for (Signal<>* pass : {&canvasPass, &cameraPass, &rendering}) play(*pass, "while rendering");
    ++time.renderedFrameCount;
    routines.runEndOfFrame();

    part<Sensors>().accelerationEvents.clear(); // they were those of this frame
    destroyDue();
    scenes.applyChanges();
    resources.unloadUnusedNow();
    releaseNow();
}

void Engine::Pause(bool paused) { m_pauses.push_back(paused); }
void Engine::Quit() { m_quits = true; }
void Engine::CancelQuit() { m_quits = false; }

template <class Call> void Engine::tellAll(Call call) {
    // The list is a snapshot, so a callback may destroy a component further on; that one is
    // skipped.
    for (EngineObject* object : EngineObject::FindObjectsOfType(&ScriptBehaviour::Type))
        if (!object->destroyed())
            guarded(object->type().fullName, [&] { call(static_cast<ScriptBehaviour&>(*object)); });
}

void Engine::destroyLater(EngineObject& object, float delay) {
    // With no delay it is due in the running frame. Called at 10 with a delay of 0.5 and frames of
    // 0.2, it goes at 10.6.
    m_doomed.push_back({&object, time.time + delay});
}

bool Engine::isDoomed(const SceneNode& branch, bool withGuests) const {
    return std::ranges::any_of(m_doomed, [&](const Doomed& doomed) {
        EngineObject* object = doomed.object.get();
        if (isNull(object)) return false;
        const Component* part = as<Component>(object);
        const SceneNode* node = part ? part->sceneNode() : as<SceneNode>(object);
        if (!node || !node->transform()->IsChildOf(branch.transform())) return false;
        // A doomed guest node is judged by its parent, so it counts itself; a component is judged
        // by its own node, so one on a guest doesn't.
        const SceneNode* bearer = part || node == &branch || !withGuests ? node : node->parent();
        return !bearer->isGuestOf(branch);
    });
}

void Engine::destroyDue() {
    for (std::size_t i = 0; i < m_doomed.size(); ++i) { // a last callback may doom others
        if (m_doomed[i].due > time.time) continue;
        // The entry is emptied but stays, which keeps the indices valid; no reference is held,
        // since the call may grow m_doomed.
        const Ref<EngineObject> object = std::exchange(m_doomed[i].object, nullptr);
        guarded("while destroying", [&] { EngineObject::DestroyImmediate(object.get()); });
    }
    std::erase_if(m_doomed, [](const Doomed& doomed) { return !doomed.object.get(); });
}

} // namespace OmbraEngine
