/*
 * Drives the UI input of a frame, keeps the selected node and sorts raycast hits. Enabled systems
 * stand in one shared list, whose first entry is the current one; Update does nothing for the
 * others. It first updates the listed modules, then chooses one, and either switches to it or, if
 * it is running already, lets it process. Selection changes go out through ExecuteEvents, and hits
 * are gathered from the live raycasters.
 */
#include "ui/EventSystem.h"

#include "engine/Engine.h"
#include "engine/rendering/Camera.h"
#include "ui/BaseInputModule.h"
#include "ui/ExecuteEvents.h"
#include "util/Restore.h"
#include "util/object/Field.h"

#include <fmt/format.h>

namespace OmbraEngine::EventSystems {

constinit TypeInfo EventSystem::Type{
    describe<EventSystem, UIBehaviour>("OmbraEngine.EventSystems.EventSystem")};

std::span<const Field> EventSystem::fields() {
    static constexpr Field all[]{
        stored<&EventSystem::firstSelectedSceneNode>("m_FirstSelected"),
        stored<&EventSystem::sendNavigationEvents>("m_sendNavigationEvents"),
        stored<&EventSystem::pixelDragThreshold>("m_DragThreshold"),
    };
    return all;
}

namespace {

struct EnabledSystems : std::vector<Weak<EventSystem>> {};

// What decides which of two hits is in front. A finger over stacked windows has hundreds of hits, so each is
// asked only once.
struct Standing {
    // In place, greater means further in front, compared from left to right. Distance and index
    // are negated because the smaller one wins: with equal layer, order and depth, distances 2 and
    // 3 become -2 and -3, so the hit at 2 comes first.
    explicit Standing(RaycastResult& of)
        : hit(&of),
          raycaster(of.module.get()),
          camera(raycaster->eventCamera()),
          priority(raycaster->sortOrderPriority(), raycaster->renderOrderPriority()),
          place(SortingLayer::GetLayerValueFromID(of.sortingLayer), of.sortingOrder, of.depth, -of.distance,
                -of.index) {}

    bool isInFrontOf(const Standing& other) const {
        // Cameras and priorities count only between different raycasters. Camera depth decides if
        // both have a camera and the depths differ; otherwise the priorities are compared, and if
        // these are equal too, the hits' own places.
        if (raycaster != other.raycaster) {
            if (camera && other.camera && camera->depth != other.camera->depth)
                return camera->depth > other.camera->depth;
            if (priority != other.priority) return priority > other.priority;
        }
        return place > other.place;
    }

    RaycastResult* hit;
    BaseRaycaster* raycaster;
    const Camera* camera;
    std::pair<int, int> priority;
    std::tuple<int, int, int, float, int> place;
};

// Raycasters with and without cameras are in no strict order, which the library's sorts would rely on.
std::vector<RaycastResult> frontToBack(std::vector<RaycastResult> hits) {
    std::vector<Standing> order(hits.begin(), hits.end());
    // An insertion sort: each hit moves forward while it is in front of its neighbour. It ends
    // even where the comparisons contradict each other, and hits of equal standing keep their
    // order.
    for (std::size_t next = 1; next < order.size(); ++next)
        for (std::size_t i = next; i > 0 && order[i].isInFrontOf(order[i - 1]); --i)
            std::swap(order[i], order[i - 1]);
    std::vector<RaycastResult> sorted;
    // The hits are moved out only now, as each Standing points into the vector until the order is
    // settled.
    for (const Standing& next : order) sorted.push_back(std::move(*next.hit));
    return sorted;
}

} // namespace

EventSystem* EventSystem::current() {
    const EnabledSystems& systems = enginePart<EnabledSystems>();
    return systems.empty() ? nullptr : systems.front().get();
}

void EventSystem::setCurrent(EventSystem* system) {
    EnabledSystems& systems = enginePart<EnabledSystems>();
    // Moves the system to the front and keeps the order of the rest: with A, B, C in the list,
    // setting C gives C, A, B. A system that isn't enabled isn't in the list, and nothing changes.
    const auto found = std::find(systems.begin(), systems.end(), system);
    if (found != systems.end()) std::rotate(systems.begin(), found, found + 1);
}

bool EventSystem::isFocused() { return Engine::current().application.isFocused; }

void EventSystem::OnEnable() {
    enginePart<EnabledSystems>().emplace_back(this);
    UpdateModules();
}

void EventSystem::OnDisable() {
    std::erase(enginePart<EnabledSystems>(), this);
    switchTo(nullptr);
}

// ---- Input modules

BaseInputModule* EventSystem::currentInputModule() const { return m_running.module.get(); }

void EventSystem::UpdateModules() {
    const std::vector<BaseInputModule*> modules = sceneNode()->GetComponents<BaseInputModule>();
    // Only the list is rebuilt. The running module stays as it is until the next Update chooses
    // again.
    m_running.modules.clear();
    for (BaseInputModule* module : modules)
        if (module->IsActive()) m_running.modules.emplace_back(module);
}

void EventSystem::Update() {
    if (current() != this) return;
    const std::vector<Weak<BaseInputModule>>& modules = m_running.modules;
    // Goes by index, since a module that is enabled or disabled in UpdateModule makes this same
    // list be rebuilt during the loop.
    for (std::size_t i = 0; i < modules.size(); ++i)
        if (modules[i]) modules[i]->UpdateModule();

    // A newly chosen module is only activated in this frame; it gets its first Process in a later
    // one, if it is chosen again.
    if (BaseInputModule* chosen = chooseModule(); chosen != currentInputModule())
        switchTo(chosen);
    else if (chosen)
        chosen->Process();
}

// One that was switched off is given up: it would go on sending events.
BaseInputModule* EventSystem::chooseModule() const {
    // The first supported module that wants to be active wins, even over the running one. If none
    // wants to, the running one stays while it is active, and after that the first supported one
    // takes over, or null if there is none.
    BaseInputModule* firstSupported = nullptr;
    for (const Weak<BaseInputModule>& module : m_running.modules) {
        if (!module || !module->IsModuleSupported()) continue;
        if (module->ShouldActivateModule()) return module.get();
        if (!firstSupported) firstSupported = module.get();
    }
    return m_running.module && m_running.module->IsActive() ? currentInputModule() : firstSupported;
}

void EventSystem::switchTo(BaseInputModule* module) {
    const Weak<BaseInputModule> next = module;
    // The running module is cleared before the old one is told, so there is no current module
    // during DeactivateModule. The strong reference keeps the old one alive through that call.
    if (const Ref<BaseInputModule> old = std::exchange(m_running.module, nullptr).get())
        old->DeactivateModule();
    // Checked only now, because DeactivateModule may have destroyed the next module or disabled
    // this system. OnDisable passes null and ends here.
    if (!next || !isActiveAndEnabled()) return;
    m_running.module = next.get();
    next->ActivateModule();
}

// ---- Selection

void EventSystem::SetSelectedSceneNode(SceneNode* node) {
    if (!m_running.ownData) m_running.ownData = make<BaseEventData>(this);
    SetSelectedSceneNode(node, m_running.ownData.get());
}

void EventSystem::SetSelectedSceneNode(SceneNode* node, BaseEventData* data) {
    const Weak<SceneNode> next = node;
    if (m_running.selecting) {
        Log::error(fmt::format("Attempting to select {}while already selecting an object.",
                               next ? next->ToString() : ""));
        return;
    }
    if (next.get() == m_selected.get()) return;

    // A handler may destroy this system. Locals go in reverse order, so the flag is put back first
    // and only then is the system let go.
    const Ref<Object> held = this;
    const Restore selecting(m_running.selecting, true);
    // During Deselect the old node still counts as selected, during Select the new one does. If a
    // Deselect handler destroys the new node, the selection ends up empty.
    ExecuteEvents::Execute(m_selected.get(), data, EventKind::Deselect);
    m_selected = Weak(next.get());
    ExecuteEvents::Execute(next.get(), data, EventKind::Select);
}

// ---- Pointers

std::vector<RaycastResult> EventSystem::RaycastAll(const PointerEventData& pointer) {
    std::vector<RaycastResult> hits;
    const std::vector<Weak<BaseRaycaster>>& raycasters = BaseRaycaster::all();
    // Goes by index, as a raycaster that is enabled or disabled meanwhile changes this shared
    // list.
    for (std::size_t i = 0; i < raycasters.size(); ++i)
        if (raycasters[i] && raycasters[i]->IsActive()) raycasters[i]->Raycast(pointer, hits);
    return frontToBack(std::move(hits));
}

bool EventSystem::IsPointerOverSceneNode(int pointerId) const {
    return m_running.module && m_running.module->IsPointerOverSceneNode(pointerId);
}

std::string EventSystem::ToString() const {
    return fmt::format("<b>Selected:</b>{}\n\n\n{}\n", m_selected ? m_selected->ToString() : "",
                       m_running.module ? m_running.module->ToString() : "No module");
}

} // namespace OmbraEngine::EventSystems
