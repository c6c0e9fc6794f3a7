#include "ui/AxisEventData.h"

namespace OmbraEngine::EventSystems {

constinit TypeInfo AxisEventData::Type{
    describe<AxisEventData, BaseEventData>("OmbraEngine.EventSystems.AxisEventData")};

} // namespace OmbraEngine::EventSystems
