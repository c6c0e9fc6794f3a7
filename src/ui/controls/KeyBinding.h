#pragma once

#include "engine/KeyCode.h"
#include "engine/ScriptBehaviour.h"

namespace OmbraEngine::UI {

// Names the key that works its node. It watches no keys itself: that is left to the scripts.
class KeyBinding final : public ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum class Modifier { Any, Shift, Control, Alt, None };
    enum class Action { Click, Submit, Press, Select };
    KeyCode keyCode = KeyCode::None;
    Modifier modifier = Modifier::Any;
    Action action = Action::Click;
    bool isInput = false; // its node had an input field when it started

    static bool IsBound(KeyCode key); // by one that is enabled
    bool IsModifierActive() const;
    void OnBindingClick(); // these send the event to its node
    void OnBindingSubmit();

    void Start() override;
    void OnEnable() override;
    void OnDisable() override;
};

} // namespace OmbraEngine::UI
