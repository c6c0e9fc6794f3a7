/*
 * Gives Lua access to the event records that UI handlers receive, one for axis moves and one for
 * pointers. Both tables bind members of the C++ record directly, so a script reads and writes the
 * same record that the handler was given.
 */
#include "engine/rendering/Camera.h"
#include "host/lua/Class.h"
#include "ui/AxisEventData.h"
#include "ui/PointerEventData.h"

using namespace LuaInterface;
using namespace OmbraEngine::EventSystems;

namespace Bindings {

ClassTable axisEventData() {
    // Both values are plain fields, so setting moveVector from a script doesn't recompute
    // moveDirection.
    return Class<AxisEventData>()
        .field<&AxisEventData::moveVector>("moveVector")
        .field<&AxisEventData::moveDirection>("moveDirection");
}

ClassTable pointerEventData() {
    using P = PointerEventData;
    // Properties named with a getter alone are read-only to scripts: lastPressedObject,
    // enterCamera and pressCamera. The pressedObject property has a setter, so an assignment runs
    // C++ code, while a plain field such as rawPressedObject is just stored.
    return Class<P>()
        .field<&P::enteredObject>("enteredObject")
        .property<&P::lastPressedObject>("lastPressedObject")
        .field<&P::rawPressedObject>("rawPressedObject")
        .field<&P::draggedObject>("draggedObject")
        .field<&P::currentRaycast>("currentRaycast")
        .field<&P::pressRaycast>("pressRaycast")
        .field<&P::eligibleForClick>("eligibleForClick")
        .field<&P::pointerId>("pointerId")
        .field<&P::position>("position")
        .field<&P::delta>("delta")
        .field<&P::pressPosition>("pressPosition")
        .field<&P::worldPosition>("worldPosition")
        .field<&P::worldNormal>("worldNormal")
        .field<&P::clickTime>("clickTime")
        .field<&P::clickCount>("clickCount")
        .field<&P::scrollDelta>("scrollDelta")
        .field<&P::useDragThreshold>("useDragThreshold")
        .field<&P::dragging>("dragging")
        .field<&P::button>("button")
        .property<&P::enterCamera>("enterCamera")
        .property<&P::pressCamera>("pressCamera")
        .property<&P::pressedObject, &P::setPressedObject>("pressedObject")
        .field<&P::hoveredObjects>("hoveredObjects")
        .method<&P::IsMoving>("IsMoving")
        .method<&P::IsScrolling>("IsScrolling")
        .method<&P::ToString>("ToString");
}

} // namespace Bindings
