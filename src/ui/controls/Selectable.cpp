/*
 * Keeps what the pointer, the selection and the canvas groups say about a control in m_input,
 * derives one SelectionState from it and shows that by tint, sprite or animation. showState picks
 * the state, DoStateTransition looks up its colour and fade, and showLook carries it out for the
 * chosen transition. Enabled controls are also kept in a shared list, which FindSelectable
 * searches when a move has to find the next control. OnEnable and OnDisable keep that list and
 * start m_input afresh.
 */
#include "ui/controls/Selectable.h"

#include "engine/Engine.h"
#include "engine/LiveList.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "engine/ui/CanvasGroup.h"
#include "ui/EventSystem.h"
#include "ui/graphics/Image.h"
#include "util/object/Field.h"
#include "util/object/Message.h"

namespace OmbraEngine::UI {

using EventSystems::EventSystem;

constexpr Message selectableMessages[]{
    message<&Selectable::setInteractable>("set_interactable"),
    message<&Selectable::Select>("Select"),
};
constinit TypeInfo Selectable::Type{
    describe<Selectable, UIBehaviour>("OmbraEngine.UI.Selectable", selectableMessages)};
constinit TypeInfo Navigation::Type{describeValue<Navigation>("OmbraEngine.UI.Navigation")};

std::span<const Field> Navigation::fields() {
    static constexpr Field all[]{
        stored<&Navigation::mode>("mode"),   stored<&Navigation::up>("up"),
        stored<&Navigation::down>("down"),   stored<&Navigation::left>("left"),
        stored<&Navigation::right>("right"),
    };
    return all;
}

bool Navigation::operator==(const Navigation&) const = default;

std::span<const Field> Selectable::fields() {
    static constexpr Field all[]{
        stored<&Selectable::m_navigation>("m_Navigation"),
        stored<&Selectable::m_transition>("m_Transition"),
        stored<&Selectable::m_colors>("m_Colors"),
        stored<&Selectable::m_spriteState>("m_SpriteState"),
        stored<&Selectable::m_triggers>("m_AnimationTriggers"),
        stored<&Selectable::m_interactable>("m_Interactable"),
        stored<&Selectable::m_targetGraphic>("m_TargetGraphic"),
        stored<&Selectable::m_blendSpeed>("m_BlendSpeed"),
    };
    return all;
}

// ---- Its life

static LiveList<Selectable>& enabledOnes() { return enginePart<LiveList<Selectable>>(); }

std::vector<Selectable*> Selectable::allSelectables() {
    // The caller gets a list of its own, which later enabling or disabling does not alter; its
    // pointers do not keep the controls alive.
    std::vector<Selectable*> all;
    enabledOnes().each([&](Selectable& one) { all.push_back(&one); });
    return all;
}

void Selectable::Awake() {
    if (!m_targetGraphic) m_targetGraphic = sceneNode()->GetComponent<Graphic>();
}

void Selectable::OnEnable() {
    enabledOnes().add(*this);
    // Starts afresh: a pointer that was inside or down before does not count, while selection and
    // groups are asked again. The look then changes at once, without a fade.
    m_input = Input{.isSelected = isSelectedNode(), .groupsAllowedIt = groupsAllowInteraction()};
    showState(true);
}

void Selectable::OnDisable() {
    enabledOnes().remove(*this);
    m_input = Input();
    // Calls showLook directly, past the test for an active control in DoStateTransition, and uses
    // white instead of the normal colour from m_colors.
    showLook(SelectionState::Normal, Color::white(), 0);
}

// ---- Being used

void Selectable::setInteractable(bool interactable) {
    if (std::exchange(m_interactable, interactable) == interactable) return;
    // m_interactable already has its new value here, so handlers that run on the deselection see
    // it. isSelectedNode is true only with an event system, which makes the pointer valid.
    if (!interactable && isSelectedNode()) EventSystem::current()->SetSelectedSceneNode(nullptr);
    showState();
}

bool Selectable::IsInteractable() const { return m_interactable && groupsAllowInteraction(); }

bool Selectable::groupsAllowInteraction() const {
    // A destroyed control counts as allowed, so that its node is not touched.
    return destroyed() || CanvasGroup::effectOn(*sceneNode()).interactable;
}

void Selectable::onCanvasGroupChanged() { set(m_input.groupsAllowedIt, groupsAllowInteraction()); }

bool Selectable::isSelectedNode() const {
    const EventSystem* system = EventSystem::current();
    return system && !destroyed() && system->currentSelectedSceneNode() == sceneNode();
}

void Selectable::Select() {
    EventSystem* system = EventSystem::current();
    // Does nothing while a selection is under way, as when a handler of that selection calls it.
    if (system && !system->alreadySelecting()) system->SetSelectedSceneNode(sceneNode());
}

void Selectable::OnPointerDown(PointerEventData& pointer) {
    if (!isPrimary(pointer)) return;
    EventSystem* system = EventSystem::current();
    // A control without navigation is not selected by a press, yet it still counts as pressed
    // below.
    if (system && IsInteractable() && m_navigation.mode != Navigation::Mode::None)
        system->SetSelectedSceneNode(sceneNode(), &pointer);
    set(m_input.isDown, true);
}

void Selectable::OnPointerUp(PointerEventData& pointer) {
    if (isPrimary(pointer)) set(m_input.isDown, false);
}

// ---- Navigation

// Where a line from the middle leaves the rectangle.
static Vector2 pointOnEdge(const Rect& rectangle, Vector2 direction) {
    // Dividing by the longer component brings that one to 1 or -1, which puts the point on the
    // edge. In a rectangle of 100 by 40 the direction (1, 0.5) leads to 50 right and 10 up of the
    // centre; a zero direction gives the centre itself.
    const float longer = std::max(std::abs(direction.x), std::abs(direction.y));
    return rectangle.center() + (longer > 0 ? scaled(rectangle.size() / 2, direction / longer) : Vector2());
}

Selectable* Selectable::FindSelectable(Vector3 direction) const {
    direction = direction.normalized();
    const RectTransform& own = *rectTransform();
    const Vector3 origin =
        own.TransformPoint(pointOnEdge(own.rect(), own.InverseTransformDirection(direction).xy()).withZ());

    Selectable* best = nullptr;
    float bestScore = 0;
    for (Selectable* other : allSelectables()) {
        if (other == this || other->m_navigation.mode == Navigation::Mode::None) continue;
        const RectTransform& place = *other->rectTransform();
        const Vector3 way = place.TransformPoint(place.rect().center().withZ()) - origin;
        // This is the cosine of the angle divided by the distance, so near and straight ahead
        // wins. Straight on at 100 scores 0.01, while 45 degrees aside at 50 scores about 0.014
        // and is preferred. What lies behind scores below zero and is not taken; neither is a
        // control exactly at the origin, where 0 / 0 compares false.
        const float score = dot(direction, way) / way.lengthSquared();
        if (score > bestScore && other->IsInteractable()) best = other, bestScore = score;
    }
    return best;
}

Selectable* Selectable::neighbour(MoveDirection side) const {
    using enum Navigation::Mode;
    // The rows are indexed by the number of the MoveDirection, so their order must match it. A
    // number beyond them has no neighbour.
    static constexpr struct {
        Weak<Selectable> Navigation::*given;
        Navigation::Mode mode;
        Vector3 direction;
    } sides[]{
        {&Navigation::left, Horizontal, -Vector3::right()},
        {&Navigation::up, Vertical, Vector3::up()},
        {&Navigation::right, Horizontal, Vector3::right()},
        {&Navigation::down, Vertical, -Vector3::up()},
    };
    if (static_cast<std::size_t>(side) >= std::size(sides)) return nullptr;
    const auto& [given, mode, direction] = sides[static_cast<std::size_t>(side)];
    // An explicit neighbour that is not set means none; no search takes its place.
    if (m_navigation.mode == Explicit) return (m_navigation.*given).get();
    // The modes are compared as bits, so a mode that has the bits of both directions searches
    // along both. The direction turns with the node.
    const bool searches = static_cast<int>(m_navigation.mode) & static_cast<int>(mode);
    return searches ? FindSelectable(transform()->TransformDirection(direction)) : nullptr;
}

void Selectable::OnMove(AxisEventData& move) {
    const Selectable* next = neighbour(move.moveDirection);
    // Matters for explicit neighbours, which may be inactive; the search looks through enabled
    // ones.
    if (next && next->IsActive()) move.setSelectedObject(next->sceneNode());
}

// ---- Showing the state

Image* Selectable::image() const { return as<Image>(targetGraphic()); }
void Selectable::setImage(Image* image) { m_targetGraphic = image; }
Animator* Selectable::animator() const { return sceneNode()->GetComponent<Animator>(); }
Animation* Selectable::animationComp() const { return sceneNode()->GetComponent<Animation>(); }

SelectionState Selectable::currentSelectionState() const {
    // A pointer that was pressed here and then left keeps the control highlighted, and returning
    // shows it pressed again.
    if (m_input.isInside && m_input.isDown) return SelectionState::Pressed;
    if (m_input.isInside || m_input.isDown || m_input.isSelected) return SelectionState::Highlighted;
    return SelectionState::Normal;
}

void Selectable::showState(bool instant) {
    // Disabled outranks what the pointer and the selection say, but only while the control is
    // active.
    DoStateTransition(IsActive() && !IsInteractable() ? SelectionState::Disabled : currentSelectionState(),
                      instant);
}

void Selectable::DoStateTransition(SelectionState state, bool instant) {
    if (loadedAndActive()) showLook(state, m_colors.of(state), instant ? 0 : m_colors.fadeDuration);
}

void Selectable::showLook(SelectionState state, Color tint, float fadeDuration) {
    if (m_transition == Transition::ColorTint && m_targetGraphic)
        m_targetGraphic->CrossFadeColor(tint, fadeDuration, true, true);
    else if (m_transition == Transition::SpriteSwap && image())
        image()->setOverrideSprite(m_spriteState.of(state));
    else if (m_transition == Transition::Animation && m_triggers)
        TriggerAnimation(state);
    else if (m_transition == Transition::AnimationOptimized && m_triggers)
        TriggerAnimationOptimized(state);
}

void Selectable::TriggerAnimation(SelectionState state) {
    Animator* player = animator();
    const std::string_view trigger = m_triggers->of(state);
    if (!player || !player->isActiveAndEnabled() || !player->isInitialized() || trigger.empty()) return;
    // A trigger that an earlier state set and the animator has not used yet would otherwise still
    // fire and could bring back the old look.
    for (const std::string_view other : m_triggers->all()) player->ResetTrigger(other);
    player->SetTrigger(trigger);
}

void Selectable::TriggerAnimationOptimized(SelectionState state) {
    Animation* player = animationComp();
    const std::string_view name = m_triggers->of(state);
    AnimationState* clip =
        player && player->isActiveAndEnabled() && !name.empty() ? player->State(name) : nullptr;
    if (!clip) return;
    clip->wrapMode = WrapMode::ClampForever;
    clip->layer = 1;
    // Fades for the part of the weight that is still lacking: at 0.25 and a blend speed of 5 that
    // is 0.75 / 5 = 0.15 seconds, and a clip already at full weight takes no time.
    player->CrossFade(name, (1 - clip->weight) / m_blendSpeed);
}

} // namespace OmbraEngine::UI
