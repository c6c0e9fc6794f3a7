#include "ui/layout/Snap.h"

#include "engine/Log.h"
#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo ResizedSnap::Type{
    describe<ResizedSnap, EventSystems::UIBehaviour>("OmbraEngine.UI.ResizedSnap")};
constinit TypeInfo ScaledSnap::Type{
    describe<ScaledSnap, EventSystems::UIBehaviour>("OmbraEngine.UI.ScaledSnap")};

std::span<const Field> Snap::fields() {
    static constexpr Field all[]{
        stored<&Snap::Target>("m_Target"),
        stored<&Snap::RunOnlyOnce>("m_RunOnlyOnce"),
    };
    return all;
}

void Snap::Update() {
    Reposition();
    if (RunOnlyOnce && !destroyed()) setEnabled(false);
}

void Snap::Reposition() {
    if (!Target) return;
    RectTransform& own = *rectTransform();
    const Vector3 position = Target->position();
    const Quaternion rotation = Target->rotation();
    RectTransform::Placement placement{.pivot = Target->pivot(), .sizeDelta = own.sizeDelta()};
    cover(Target->localToWorldMatrix().MultiplyVector(Target->size().withZ()), placement);
    own.setPlacement(placement);
    if (!own.destroyed()) own.SetPositionAndRotation(position, rotation);
}

// Measured as it will be turned: it may have only this one go.
void ResizedSnap::cover(Vector3 diagonal, RectTransform::Placement& placement) {
    transform()->setRotation(Target->rotation());
    placement.sizeDelta = transform()->worldToLocalMatrix().MultiplyVector(diagonal).xy();
}

void ScaledSnap::cover(Vector3 diagonal, RectTransform::Placement& placement) {
    const Transform* parent = transform()->parent();
    if (!parent) throw NullReferenceException("a ScaledSnap needs a parent");
    const Vector3 span = parent->worldToLocalMatrix().MultiplyVector(diagonal);
    const Vector2 size = placement.sizeDelta;
    if (size.x != 0 && size.y != 0)
        transform()->setLocalScale({span.x / size.x, span.y / size.y, 1});
    else
        Log::warning("ScaledSnap on '" + name().value_or("") + "' self size is zero");
}

} // namespace OmbraEngine::UI
