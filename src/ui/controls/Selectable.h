#pragma once

#include "ui/EventHandlers.h"
#include "ui/controls/StateLooks.h"
#include "ui/graphics/Graphic.h"
#include "util/object/OwnRef.h"

namespace OmbraEngine {
class Animation;
class Animator;
} // namespace OmbraEngine

namespace OmbraEngine::UI {

using EventSystems::AxisEventData;
using EventSystems::BaseEventData;
using EventSystems::MoveDirection;
using EventSystems::PointerEventData;
using OmbraEngineEx::Events::NamedEvent;
using OmbraEngineEx::Events::OwnEvent;

class Image;
class Selectable;

// Where the selection goes by keys or a stick.
struct Navigation {
    static TypeInfo Type;
    static std::span<const Field> fields();

    enum class Mode { None, Horizontal, Vertical, Automatic, Explicit }; // Automatic is both of those before
    Mode mode = Mode::Automatic;
    Weak<Selectable> up, down, left, right; // for Explicit

    bool operator==(const Navigation&) const;
};

// The base of the controls: it can be pressed and selected, shows which it is, and knows its neighbours.
class Selectable : public EventSystems::UIBehaviour,
                   public EventSystems::IMoveHandler,
                   public EventSystems::IPointerDownHandler,
                   public EventSystems::IPointerUpHandler,
                   public EventSystems::IPointerEnterHandler,
                   public EventSystems::IPointerExitHandler,
                   public EventSystems::ISelectHandler,
                   public EventSystems::IDeselectHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static std::vector<Selectable*> allSelectables(); // those that are enabled, the oldest first

    bool interactable() const { return m_interactable; }
    void setInteractable(bool interactable);
    virtual bool IsInteractable() const; // also by the canvas groups

    // How the state is shown: by a tint, a sprite, a trigger of the animator, or a clip of the animation.
    enum class Transition { None, ColorTint, SpriteSwap, Animation, AnimationOptimized };
    Transition transition() const { return m_transition; }
    void setTransition(Transition transition) { set(m_transition, transition); }
    const ColorBlock& colors() const { return m_colors; }
    void setColors(const ColorBlock& colors) { set(m_colors, colors); }
    const SpriteState& spriteState() const { return m_spriteState; }
    void setSpriteState(const SpriteState& sprites) { set(m_spriteState, sprites); }
    AnimationTriggers* animationTriggers() const { return m_triggers.get(); }
    void setAnimationTriggers(AnimationTriggers* triggers) { set(m_triggers, triggers); }
    Graphic* targetGraphic() const { return m_targetGraphic.get(); }
    void setTargetGraphic(Graphic* graphic) { set(m_targetGraphic, graphic); }
    Image* image() const; // the target graphic, if it is one
    void setImage(Image* image);
    Animator* animator() const;
    Animation* animationComp() const;

    const Navigation& navigation() const { return m_navigation; }
    void setNavigation(const Navigation& navigation) { set(m_navigation, navigation); }
    Selectable* FindSelectable(Vector3 direction) const;     // the nearest and straightest, in the world
    virtual Selectable* neighbour(MoveDirection side) const; // as the navigation has it
    Selectable* FindSelectableOnLeft() const { return neighbour(MoveDirection::Left); }
    Selectable* FindSelectableOnRight() const { return neighbour(MoveDirection::Right); }
    Selectable* FindSelectableOnUp() const { return neighbour(MoveDirection::Up); }
    Selectable* FindSelectableOnDown() const { return neighbour(MoveDirection::Down); }
    virtual void Select();

    void OnMove(AxisEventData& move) override;
    void OnPointerDown(PointerEventData& pointer) override;
    void OnPointerUp(PointerEventData& pointer) override;
    void OnPointerEnter(PointerEventData&) override { set(m_input.isInside, true); }
    void OnPointerExit(PointerEventData&) override { set(m_input.isInside, false); }
    void OnSelect(BaseEventData*) override { set(m_input.isSelected, true); }
    void OnDeselect(BaseEventData*) override { set(m_input.isSelected, false); }

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    bool needsRectangle() const override { return true; }
    void onCanvasGroupChanged() override;
    void onParentChanged() override { onCanvasGroupChanged(); }
    void onAnimated() override { showState(); }
    void onAnimationEnabled() override {
        if (m_transition == Transition::AnimationOptimized) showState();
    }

    bool isUsable() const { return IsActive() && IsInteractable(); }

    SelectionState currentSelectionState() const; // never Disabled
    void showState(bool instant = false);         // that one, or that it is disabled
    virtual void DoStateTransition(SelectionState state, bool instant);

    // For the events that come back when they are asked for, after a script has set them to nil.
    template <class Event> static Event* madeIfMissing(OwnEvent<Event>& event) {
        if (!event) event = OwnEvent<Event>();
        return event.get();
    }

private:
    template <class V> void set(V& member, const std::type_identity_t<V>& value) {
        if (member == value) return;
        member = value;
        showState();
    }
    bool groupsAllowInteraction() const;
    bool isSelectedNode() const;
    void showLook(SelectionState state, Color tint, float fadeDuration);
    void TriggerAnimation(SelectionState state);
    void TriggerAnimationOptimized(SelectionState state);

    Navigation m_navigation;
    Transition m_transition = Transition::ColorTint;
    ColorBlock m_colors;
    SpriteState m_spriteState;
    OwnRef<AnimationTriggers> m_triggers = make<AnimationTriggers>();
    Weak<Graphic> m_targetGraphic;
    float m_blendSpeed = 5; // weight a second, of a clip that fades in
    bool m_interactable = true;

    struct Input {
        bool isInside = false, isDown = false, isSelected = false;
        bool groupsAllowedIt = true; // when they were last heard of
    };
    NotCopied<Input> m_input;
};

} // namespace OmbraEngine::UI
