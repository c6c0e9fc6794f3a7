/*
 * Gives input modules what they share: their event system and input source, the first usable hit,
 * the direction of a move, and the exit and enter events of a pointer. Enabling or disabling a
 * module makes the event system on its node rebuild its list of modules. The event system is
 * looked up in OnEnable, and the event records are made for that one.
 */
#include "ui/BaseInputModule.h"

#include "ui/ExecuteEvents.h"

#include <cmath>

namespace OmbraEngine::EventSystems {

constinit TypeInfo BaseInputModule::Type{
    describe<BaseInputModule, UIBehaviour>("OmbraEngine.EventSystems.BaseInputModule")};

namespace {

// From a node upwards, without `end`. Noted beforehand, since the handlers may move and destroy them.
std::vector<Weak<SceneNode>> wayUp(SceneNode* from, const SceneNode* end) {
    std::vector<Weak<SceneNode>> way;
    for (SceneNode* node = from; node && node != end; node = node->parent()) way.emplace_back(node);
    return way;
}

// Makes a new record only at first use or after the event system has changed. Otherwise the same
// object goes out again, so a handler that keeps it will see its contents change.
template <class Record> void reuse(Ref<Record>& record, EventSystem* system) {
    if (!record || record->eventSystem() != system) record = make<Record>(system);
    record->used = false;
}

} // namespace

void BaseInputModule::Awake() {
    if (!sceneNode()->GetComponent<EventSystem>()) sceneNode()->AddComponent<EventSystem>();
}

void BaseInputModule::OnEnable() {
    m_system = sceneNode()->GetComponent<EventSystem>();
    if (m_system) m_system->UpdateModules();
}

void BaseInputModule::OnDisable() {
    if (m_system) m_system->UpdateModules();
}

BaseInput& BaseInputModule::input() {
    if (inputOverride) return *inputOverride;
    if (m_defaultInput) return *m_defaultInput;
    const std::vector<BaseInput*> inputs = sceneNode()->GetComponents<BaseInput>();
    // Compares the exact type, so a subclass on the same node is passed over here and takes effect
    // only through inputOverride.
    const auto plain =
        std::ranges::find(inputs, &BaseInput::Type, [](BaseInput* one) { return &one->type(); });
    m_defaultInput = plain != inputs.end() ? *plain : sceneNode()->AddComponent<BaseInput>();
    return *m_defaultInput;
}

RaycastResult BaseInputModule::FindFirstRaycast(std::span<const RaycastResult> candidates,
                                                bool isSimuFinger) {
    for (const RaycastResult& hit : candidates)
        if (hit.sceneNode && !(isSimuFinger && hit.sceneNode->CompareTag("FingerSimulator"))) return hit;
    return {};
}

MoveDirection BaseInputModule::DetermineMoveDirection(Vector2 move) {
    constexpr float deadZone = 0.6f;
    // Squares are compared, which spares a root: (0.3, 0.5) gives 0.34, below 0.36, and so None.
    // (0.5, 0.5) gives 0.5 and passes; as neither axis is greater, the vertical one wins and the
    // result is Up.
    if (dot(move, move) < deadZone * deadZone) return MoveDirection::None;
    if (std::abs(move.x) > std::abs(move.y)) return move.x > 0 ? MoveDirection::Right : MoveDirection::Left;
    return move.y > 0 ? MoveDirection::Up : MoveDirection::Down;
}

SceneNode* BaseInputModule::FindCommonRoot(SceneNode* a, SceneNode* b) {
    if (isNull(b)) return nullptr;
    // Tries the nodes from a upwards against the whole chain above b, so the first match is the
    // nearest shared one. It is a itself if b lies below it, and null if the two share no
    // ancestor.
    for (SceneNode* node = a; !isNull(node); node = node->parent())
        for (const SceneNode* other = b; other; other = other->parent())
            if (other == node) return node;
    return nullptr;
}

void BaseInputModule::HandlePointerExitAndEnter(PointerEventData& pointer, SceneNode* newEnterTarget) {
    const Weak<SceneNode> target = newEnterTarget;
    // Without a target, or without a known entered node, there is no path to compare, so every
    // node in hoveredObjects hears the exit. The list is emptied before the first handler runs.
    if (!target || !pointer.enteredObject) {
        for (const Weak<SceneNode>& node : std::exchange(pointer.hoveredObjects, {}))
            ExecuteEvents::Execute(node.get(), &pointer, EventKind::PointerExit);
        pointer.enteredObject = nullptr;
    }
    // The target is tested again, since an exit handler above may have destroyed it.
    if (!target || target == pointer.enteredObject) return;

    const SceneNode* commonRoot = FindCommonRoot(pointer.enteredObject.get(), target.get());
    const auto left = wayUp(pointer.enteredObject.get(), commonRoot),
               entered = wayUp(target.get(), commonRoot);
    // Going from C in A/B/C to D in A/D, the common root is A: C and B hear the exit, D hears the
    // enter, and A hears nothing, as the pointer is still within it.
    for (const Weak<SceneNode>& node : left) {
        ExecuteEvents::Execute(node.get(), &pointer, EventKind::PointerExit);
        std::erase(pointer.hoveredObjects, node);
    }
    pointer.enteredObject = target;
    for (const Weak<SceneNode>& node : entered) {
        ExecuteEvents::Execute(node.get(), &pointer, EventKind::PointerEnter);
        pointer.hoveredObjects.push_back(node);
    }
}

AxisEventData& BaseInputModule::GetAxisEventData(Vector2 move) {
    reuse(m_axisData, eventSystem());
    m_axisData->moveVector = move;
    m_axisData->moveDirection = DetermineMoveDirection(move);
    return *m_axisData;
}

BaseEventData& BaseInputModule::GetBaseEventData() {
    reuse(m_baseData, eventSystem());
    return *m_baseData;
}

} // namespace OmbraEngine::EventSystems
