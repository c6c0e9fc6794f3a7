#pragma once

#include "host/StartConfig.h"
#include "update/resources/ResourceUpdate.h"

// The steps of the update, in their order.
namespace UpdateFlow {

// For a new application: forgets what an earlier one has learnt, tells the settings whom to ask, and begins
// the telemetry. The first comes before the settings are read, the second after.
void connect(StartConfig::Services& services);
void startTelemetry();

// The directory, the program, the expansion files, the resources. Where the game can't start, it never ends.
OmbraEngine::Routine UpdateRoutine();

// The last of these. After Retry its caller has it run again.
OmbraEngine::Routine ResourceUpdateRoutine(bool bSkipResourceUpdate, ResourceUpdate::View view,
                                           ResourceUpdate::Result& updateResult);
OmbraEngine::Routine updateResourcesForScript(bool bSkipResourceUpdate,
                                              ResourceUpdate::View view); // as often as it takes

} // namespace UpdateFlow
