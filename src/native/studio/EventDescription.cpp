/*
 * Makes stopped instances and enters them in the system's list, through which update moves them on
 * and later drops them.
 */
#include "native/studio/EventDescription.h"

#include "native/studio/System.h"

namespace Studio {

constinit TypeInfo EventDescription::Type{describe<EventDescription, Object>("Studio.EventDescription")};

Ref<EventInstance> EventDescription::createInstance() {
    return isValid() ? m_system->m_instances.emplace_back(new EventInstance(*this)) : nullptr;
}

} // namespace Studio
