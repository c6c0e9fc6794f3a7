#pragma once

#include "util/math/Quaternion.h"
#include "util/math/Vector.h"
#include "util/object/TypeInfo.h"

#include <vector>

namespace OmbraEngine {

enum class DeviceOrientation {
    Unknown,
    Portrait,
    PortraitUpsideDown,
    LandscapeLeft,
    LandscapeRight,
    FaceUp,
    FaceDown
};

struct AccelerationEvent {
    static TypeInfo Type;
    Vector3 acceleration;
    float deltaTime = 0;
};

class Gyroscope final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    Vector3 rotationRate, rotationRateUnbiased; // radians a second
    Vector3 gravity, userAcceleration;
    Quaternion attitude = Quaternion::identity();
    bool enabled = false;
    float updateInterval = 0;
};

class Compass final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};

// How the device is held and moved, a part of the engine. Without a device that fills them in, all read 0.
struct Sensors {
    const Ref<Gyroscope> gyro = make<Gyroscope>();
    const Ref<Compass> compass = make<Compass>();
    Vector3 acceleration;
    std::vector<AccelerationEvent> accelerationEvents;
    DeviceOrientation deviceOrientation = DeviceOrientation::Unknown;
    bool compensateSensors = true;

    int accelerationEventCount() const { return static_cast<int>(accelerationEvents.size()); }
    AccelerationEvent GetAccelerationEvent(int index) const;
};

} // namespace OmbraEngine
