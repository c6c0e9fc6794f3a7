/*
 * Sets up the type descriptions of both touch types and copies a simulated touch into the engine's
 * form, marked as simulated. InputEx::GetTouch later replaces the copied finger id.
 */
#include "host/input/TouchEx.h"

#include "util/object/Box.h"

constinit TypeInfo SimuTouch::Type{describeValue<SimuTouch>("SimuTouch")};
constinit TypeInfo TouchEx::Type{describeValue<TouchEx>("TouchEx")};

TouchEx::TouchEx(const SimuTouch& simulated)
    : Touch{.fingerId = simulated.fingerId,
            .position = simulated.position,
            .deltaPosition = simulated.deltaPosition,
            .deltaTime = simulated.deltaTime,
            .tapCount = simulated.tapCount,
            .phase = simulated.phase},
      isSimuTouch(true) {}
