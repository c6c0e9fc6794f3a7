/*
 * Lays one rectangle over another by copying pivot, position and rotation, while the subclass
 * decides whether size or scale makes it cover the target. The diagonal of the target is carried
 * through world space, so the two may have different parents. An attempt that finds no room is
 * repeated in the next update.
 */
#include "ui/layout/Snap.h"

#include "engine/Log.h"
#include "engine/ui/RectTransformUtility.h"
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
    if (snap() && RunOnlyOnce && !destroyed()) setEnabled(false);
}

bool Snap::snap() {
    // Without a target there is nothing to wait for, so a component that runs once switches itself
    // off.
    if (!Target) return true;
    RectTransform& own = *rectTransform();
    // The target's origin lies at its pivot, which is copied too, so matching the origins matches
    // the rectangles. All this is read before the own rectangle changes, since a target below it
    // would move along.
    const Vector3 position = RectTransformUtility::between(Target.get(), own.parent()).MultiplyPoint3x4({});
    const Quaternion rotation = Target->rotation();
    RectTransform::Placement placement{.pivot = Target->pivot(), .sizeDelta = own.sizeDelta()};
    const Vector2 room =
        cover(Target->localToWorldMatrix().MultiplyVector(Target->size().withZ()), placement);
    own.setPlacement(placement);
    // Setting the placement may destroy the rectangle; nothing of it may be touched after that.
    if (own.destroyed()) return true;
    own.setLocalPosition(position);
    own.setRotation(rotation);
    // A target scaled to 0 along either axis gives no room, so another try is needed.
    return room.x != 0 && room.y != 0;
}

// Measured as it will be turned: it may have only this one go.
Vector2 ResizedSnap::cover(Vector3 diagonal, RectTransform::Placement& placement) {
    transform()->setRotation(Target->rotation());
    return placement.sizeDelta = transform()->worldToLocalMatrix().MultiplyVector(diagonal).xy();
}

Vector2 ScaledSnap::cover(Vector3 diagonal, RectTransform::Placement& placement) {
    const Transform* parent = transform()->parent();
    if (!parent) throw NullReferenceException("a ScaledSnap needs a parent");
    // Measured in the parent's space, since the own scale is what is being sought. A span of 200
    // by 50 over a size of 100 by 100 gives a scale of 2 by 0.5.
    const Vector2 span = parent->worldToLocalMatrix().MultiplyVector(diagonal).xy();
    const Vector2 size = placement.sizeDelta;
    if (size.x != 0 && size.y != 0)
        transform()->setLocalScale({span.x / size.x, span.y / size.y, 1});
    else
        Log::warning("ScaledSnap on '" + name().value_or("") + "' self size is zero");
    return span;
}

} // namespace OmbraEngine::UI
