#pragma once

#include "engine/RectTransform.h"
#include "ui/UIBehaviour.h"

namespace OmbraEngine::UI {

// Lays its rectangle over another one: in every update, or in one, after which it disables itself.
class Snap : public EventSystems::UIBehaviour {
public:
    static std::span<const Field> fields();

    Weak<RectTransform> Target;
    bool RunOnlyOnce = true;

    void Reposition();
    void Update() override;

protected:
    bool needsRectangle() const override { return true; }
    // `diagonal` leads across the target, in the world.
    virtual void cover(Vector3 diagonal, RectTransform::Placement& placement) = 0;
};

// By its size.
class ResizedSnap final : public Snap {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

private:
    void cover(Vector3 diagonal, RectTransform::Placement& placement) override;
};

// By its scale.
class ScaledSnap final : public Snap {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

private:
    void cover(Vector3 diagonal, RectTransform::Placement& placement) override;
};

} // namespace OmbraEngine::UI
