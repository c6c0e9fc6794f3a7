/*
 * Binds the slow progress bar, the slider and the drop-down list to Lua. The slider table is built
 * in steps on a named object, because two shared helpers each add rows to it, while the others are
 * single chains. Values with a setter run the control's code on assignment, and plain fields are
 * simply stored.
 */
#include "bindings/ui/NilRecord.h"
#include "bindings/ui/controls/SharedRows.h"
#include "ui/controls/DropDown.h"
#include "ui/controls/ProgressBarSlowDecrease.h"
#include "ui/controls/Slider.h"

using namespace LuaInterface;
using namespace OmbraEngine::UI;

namespace Bindings {

ClassTable progressBarSlowDecrease() {
    using P = ProgressBarSlowDecrease;
    // These settings are plain fields, so a new delay or velocity is just stored, with no setter
    // to restart a running decrease.
    return EngineClass<P>()
        .field<&P::foreground>("foreground")
        .field<&P::background>("background")
        .field<&P::delay>("delay")
        .field<&P::velocity>("velocity")
        .method<&P::SetDecreaseFinish>("SetDecreaseFinish");
}

ClassTable slider() {
    using S = Slider;
    // The table has a name so that later statements can go on adding to the same object.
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
    // The result of this chain is discarded, so the helper and the methods after it must work on
    // the table itself; a helper that returned a copy would lose these four rows.
    withIdleCanvasHooks(table)
        .method<&S::OnPointerDown>("OnPointerDown")
        .method<&S::OnDrag>("OnDrag")
        .method<&S::OnMove>("OnMove")
        .method<&S::OnInitializePotentialDrag>("OnInitializePotentialDrag");
    // The last helper's result is what the function returns, with SetDirection added at the end.
    return withNeighbours(table).method<&S::SetDirection>("SetDirection");
}

ClassTable dropDown() {
    using D = DropDown;
    // The member is called listTemplate because template is a C++ keyword, but scripts use the
    // plain word. The three ways to add options have different C++ names and become AddOptions,
    // AddOptions_2 for texts and AddOptions_3 for sprites. OnPointerClick accepts nil for its
    // record.
    return Class<D>()
        .field<&D::listTemplate>("template")
        .property<&D::captionText, &D::setCaptionText>("captionText")
        .property<&D::captionImage, &D::setCaptionImage>("captionImage")
        .field<&D::itemText>("itemText")
        .field<&D::itemImage>("itemImage")
        .property<&D::options, &D::setOptions>("options")
        .field<&D::onValueChanged>("onValueChanged")
        .property<&D::value, &D::setValue>("value")
        .method<&D::RefreshShownValue>("RefreshShownValue")
        .method<&D::AddOptions>("AddOptions")
        .method<&D::addTexts>("AddOptions_2")
        .method<&D::addSprites>("AddOptions_3")
        .method<&D::ClearOptions>("ClearOptions")
        .method<withoutRecord<&D::OnPointerClick>>("OnPointerClick")
        .method<&D::OnSubmit>("OnSubmit")
        .method<&D::OnCancel>("OnCancel")
        .method<&D::Show>("Show")
        .method<&D::Hide>("Hide");
}

} // namespace Bindings
