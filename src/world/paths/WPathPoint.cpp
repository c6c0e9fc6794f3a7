/*
 * Describes the path point to the type system, as a kind of WEventBase, and lists the four members
 * that are stored by name.
 */
#include "world/paths/WPathPoint.h"

#include "util/object/Field.h"

namespace WDE {

constinit TypeInfo WPathPoint::Type{describe<WPathPoint, WEventBase>("WDE.WPathPoint")};

std::span<const Field> WPathPoint::fields() {
    // Static, so that the returned span stays valid after the call.
    static constexpr Field all[]{
        stored<&WPathPoint::mTime>("mTime"),
        stored<&WPathPoint::mTimeToNextSpeed>("mTimeToNextSpeed"),
        stored<&WPathPoint::mFov>("mFov"),
        stored<&WPathPoint::index>("index"),
    };
    return all;
}

} // namespace WDE
