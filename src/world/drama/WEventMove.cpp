/*
 * Gives the general move event its driver and its stored fields, and starts the movement when the
 * event starts.
 */
#include "world/drama/WEventMove.h"

#include "engine/rendering/Camera.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

namespace WDE {

constinit TypeInfo WEventMove::Type{describe<WEventMove, WEvent>("WDE.WEventMove")};

std::span<const Field> WEventMove::fields() {
    static const std::vector<Field> all = [] {
        std::vector<Field> list(moveFields().begin(), moveFields().end());
        list.push_back(stored<&WEventMove::mDriverType>("mDriverType"));
        return list;
    }();
    return all;
}

// Null if the chosen driver is gone, if there is no main camera, or if that camera has no parent.
Transform* WEventMove::driver() const {
    if (mDriverType != DRIVERTYPE::MAINCAMERA) return mDriver.get();
    const Camera* camera = Camera::main();
    return camera ? camera->transform()->parent() : nullptr;
}

void WEventMove::OnStart() {
    WEvent::OnStart();
    startMoving();
}

} // namespace WDE
