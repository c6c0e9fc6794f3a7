#include "bindings/ui/controls/SharedRows.h"
#include "ui/controls/Slider.h"

using namespace LuaInterface;
using namespace OmbraEngine::UI;

namespace Bindings {

ClassTable slider() {
    using S = Slider;
    Class<S> table;
    table.property<&S::fillRect, &S::setFillRect>("fillRect")
        .property<&S::handleRect, &S::setHandleRect>("handleRect")
        .property<&S::direction, &S::setDirection>("direction")
        .property<&S::minValue, &S::setMinValue>("minValue")
        .property<&S::maxValue, &S::setMaxValue>("maxValue")
        .property<&S::wholeNumbers, &S::setWholeNumbers>("wholeNumbers")
        .property<&S::value, &S::setValue>("value")
        .property<&S::normalizedValue, &S::setNormalizedValue>("normalizedValue")
        .field<&S::onValueChanged>("onValueChanged");
    withIdleCanvasHooks(table)
        .method<&S::OnPointerDown>("OnPointerDown")
        .method<&S::OnDrag>("OnDrag")
        .method<&S::OnMove>("OnMove")
        .method<&S::OnInitializePotentialDrag>("OnInitializePotentialDrag");
    return withNeighbours(table).method<&S::SetDirection>("SetDirection");
}

} // namespace Bindings
