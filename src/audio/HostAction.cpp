/*
 * Defines the type record that presents host functions as System.Action.
 */
#include "audio/HostAction.h"

constinit TypeInfo HostAction::Type{describe<HostAction, Object>("System.Action")};
