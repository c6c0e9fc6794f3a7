/*
 * Keeps the enabled key bindings in an engine-wide list, so that IsBound can tell whether a key is
 * taken, and passes a click or a submit on to the binding's node. OnEnable and OnDisable keep that
 * list right, while Start notes whether the node has an input field. Key state is read in one
 * place, IsModifierActive.
 */
#include "ui/controls/KeyBinding.h"

#include "engine/Engine.h"
#include "engine/LiveList.h"
#include "ui/EventSystem.h"
#include "ui/ExecuteEvents.h"
#include "ui/controls/InputField.h"
#include "util/object/Field.h"
#include "util/object/Message.h"

namespace OmbraEngine::UI {

using namespace EventSystems;

constexpr Message keyBindingMessages[]{
    message<&KeyBinding::OnBindingClick>("OnBindingClick"),
    message<&KeyBinding::OnBindingSubmit>("OnBindingSubmit"),
};
constinit TypeInfo KeyBinding::Type{
    describe<KeyBinding, ScriptBehaviour>("OmbraEngine.UI.KeyBinding", keyBindingMessages)};

std::span<const Field> KeyBinding::fields() {
    // isInput isn't among the stored fields, because Start works it out from the node.
    static constexpr Field all[]{
        stored<&KeyBinding::keyCode>("keyCode"),
        stored<&KeyBinding::modifier>("modifier"),
        stored<&KeyBinding::action>("action"),
    };
    return all;
}

void KeyBinding::Start() { isInput = sceneNode()->GetComponent<InputField>() != nullptr; }
void KeyBinding::OnEnable() { enginePart<LiveList<KeyBinding>>().add(*this); }
void KeyBinding::OnDisable() { enginePart<LiveList<KeyBinding>>().remove(*this); }

bool KeyBinding::IsBound(KeyCode key) {
    bool isBound = false;
    // Modifiers play no part: a binding of the same key with Shift counts as much as one without.
    enginePart<LiveList<KeyBinding>>().each([&](const KeyBinding& one) { isBound |= one.keyCode == key; });
    return isBound;
}

bool KeyBinding::IsModifierActive() const {
    const Input& input = Engine::current().input;
    const bool shift = input.GetKey(KeyCode::LeftShift) || input.GetKey(KeyCode::RightShift);
    const bool control = input.GetKey(KeyCode::LeftCtrl) || input.GetKey(KeyCode::RightCtrl);
    const bool alt = input.GetKey(KeyCode::LeftAlt) || input.GetKey(KeyCode::RightAlt);
    // Shift, Control and Alt ask for their own key and don't mind others: with Shift and Control
    // held, both Shift and Control are active. None needs all three released.
    switch (modifier) {
    case Modifier::Any:
        return true;
    case Modifier::Shift:
        return shift;
    case Modifier::Control:
        return control;
    case Modifier::Alt:
        return alt;
    case Modifier::None:
        return !shift && !control && !alt;
    }
    return false;
}

void KeyBinding::OnBindingClick() {
    // The record is made for this one call and held here until Execute has returned. The submit
    // below does the same with a plain event record.
    const auto pointer = make<PointerEventData>(EventSystem::current());
    ExecuteEvents::Execute(sceneNode(), pointer.get(), EventKind::PointerClick);
}

void KeyBinding::OnBindingSubmit() {
    const auto record = make<BaseEventData>(EventSystem::current());
    ExecuteEvents::Execute(sceneNode(), record.get(), EventKind::Submit);
}

} // namespace OmbraEngine::UI
