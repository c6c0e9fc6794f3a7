#include "engine/Sensors.h"

#include "util/Exceptions.h"
#include "util/object/Box.h"

namespace OmbraEngine {

constinit TypeInfo AccelerationEvent::Type{describeValue<AccelerationEvent>("OmbraEngine.AccelerationEvent")};
constinit TypeInfo Gyroscope::Type{describe<Gyroscope, Object>("OmbraEngine.Gyroscope")};
constinit TypeInfo Compass::Type{describe<Compass, Object>("OmbraEngine.Compass")};

AccelerationEvent Sensors::GetAccelerationEvent(int index) const {
    if (index < 0 || index >= accelerationEventCount())
        throw ArgumentOutOfRangeException("index", "there is no acceleration event " + std::to_string(index));
    return accelerationEvents[static_cast<std::size_t>(index)];
}

} // namespace OmbraEngine
