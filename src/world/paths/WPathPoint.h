#pragma once

#include "world/paths/WEventBase.h"

namespace WDE {

// What a child of a path says about its point, beyond its pose.
class WPathPoint : public WEventBase {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    float mTime = 1;            // seconds from the point before to this one
    float mTimeToNextSpeed = 0; // seconds in which the speed becomes that of the segment that starts here
    float mFov = -1;            // negative: the path's default
    int index = 0;              // for the author
};

} // namespace WDE
