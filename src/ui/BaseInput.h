/*
 * Forwards queries and IME settings to the static functions of InputEx, through virtual methods. A
 * subclass can replace one of them, say the touches, while the others keep reading the real input.
 * The class adds no state of its own, so two instances differ only by what their subclasses
 * override.
 */
#pragma once

#include "host/input/InputEx.h"
#include "ui/UIBehaviour.h"

namespace OmbraEngine::EventSystems {

// Where an input module and the widgets read their input. One that derives from it can take its place.
class BaseInput : public UIBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    virtual bool touchSupported() const { return InputEx::touchSupported(); }
    virtual int touchCount() const { return InputEx::touchCount(); }
    virtual TouchEx GetTouch(int index) const { return InputEx::GetTouch(index); }

    virtual bool mousePresent() const { return InputEx::mousePresent(); }
    virtual Vector2 mousePosition() const { return InputEx::mousePosition(); }
    virtual Vector2 mouseScrollDelta() const { return InputEx::mouseScrollDelta(); }
    virtual bool GetMouseButton(int button) const { return InputEx::GetMouseButton(button); }
    virtual bool GetMouseButtonDown(int button) const { return InputEx::GetMouseButtonDown(button); }
    virtual bool GetMouseButtonUp(int button) const { return InputEx::GetMouseButtonUp(button); }

    virtual float GetAxisRaw(std::string_view name) const { return InputEx::GetAxisRaw(name); }
    virtual bool GetButtonDown(std::string_view name) const { return InputEx::GetButtonDown(name); }

    // Comes back by reference, so an override has to return a string that outlives the call, such
    // as a field, and not a temporary.
    virtual const std::string& compositionString() const { return InputEx::compositionString(); }
    virtual void setImeCompositionMode(IMECompositionMode mode) { InputEx::setImeCompositionMode(mode); }
    virtual void setCompositionCursorPos(Vector2 position) { InputEx::setCompositionCursorPos(position); }
};

} // namespace OmbraEngine::EventSystems
