#pragma once

#include "engine/RectTransform.h"
#include "ui/UIBehaviour.h"

namespace OmbraEngine::UI {

// Lays its rectangle over another one: in every update, or until that has given it a size, after which it
// disables itself. A window may open from a scale of 0.
class Snap : public EventSystems::UIBehaviour {
public:
    static std::span<const Field> fields();

    Weak<RectTransform> Target;
    bool RunOnlyOnce = true;

    void Reposition() { snap(); }
    void Update() override;

protected:
    bool needsRectangle() const override { return true; }
    // `diagonal` leads across the target, in the world. Gives the room that it takes.
    virtual Vector2 cover(Vector3 diagonal, RectTransform::Placement& placement) = 0;

private:
    bool snap(); // whether that can be the last time
};

// By its size.
class ResizedSnap final : public Snap {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

private:
    Vector2 cover(Vector3 diagonal, RectTransform::Placement& placement) override;
};

// By its scale.
class ScaledSnap final : public Snap {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

private:
    Vector2 cover(Vector3 diagonal, RectTransform::Placement& placement) override;
};

} // namespace OmbraEngine::UI
