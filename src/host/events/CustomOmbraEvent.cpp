#include "host/events/CustomOmbraEvent.h"

namespace OmbraEngineEx::Events {

constinit TypeInfo OmbraEventEx::Type{describe<OmbraEventEx, Object>("OmbraEngineEx.Events.OmbraEventEx")};

std::string OmbraEventEx::ToString() const { return Object::ToString() + " " + Object::ToString(); }

} // namespace OmbraEngineEx::Events
