/*
 * Describes layout elements, the two fitters, the rect content and the referring layout element to
 * Lua. The first four tables are single chains, while ReferLayoutElement keeps its limits in a
 * Rule for each axis, so a small template makes the rows for those. uiLayout scripts see flat
 * names such as "maxWidth" and not the Rule behind them.
 */
#include "engine/ui/Canvas.h"
#include "host/lua/Class.h"
#include "ui/layout/AspectRatioFitter.h"
#include "ui/layout/ContentSizeFitter.h"
#include "ui/layout/LayoutElement.h"
#include "ui/layout/ReferLayoutElement.h"

using namespace LuaInterface;
using namespace OmbraEngine;
using namespace OmbraEngine::UI;

namespace Bindings {

namespace {

// Adds one readable and writable row for one member of the Rule on one axis. Along and Member are
// template arguments, so each combination gets its own getter and setter: Horizontal with
// &E::Rule::max gives rule<Horizontal, max> and setRule<Horizontal, max>.
template <Axis Along, auto Member> void addRule(Class<ReferLayoutElement>& table, std::string_view name) {
    using E = ReferLayoutElement;
    // No template keyword is needed before property, since the class of table is fixed and does
    // not depend on Along or Member.
    table.property<&E::rule<Along, Member>, &E::setRule<Along, Member>>(name);
}

} // namespace

// The sizes and layoutPriority can be written here, which sets this table apart from
// referLayoutElement(), where several of the same names have getters only.
ClassTable layoutElement() {
    using E = LayoutElement;
    return Class<E>()
        .property<&E::ignoreLayout, &E::setIgnoreLayout>("ignoreLayout")
        .property<&E::minWidth, &E::setMinWidth>("minWidth")
        .property<&E::minHeight, &E::setMinHeight>("minHeight")
        .property<&E::preferredWidth, &E::setPreferredWidth>("preferredWidth")
        .property<&E::preferredHeight, &E::setPreferredHeight>("preferredHeight")
        .property<&E::flexibleWidth, &E::setFlexibleWidth>("flexibleWidth")
        .property<&E::flexibleHeight, &E::setFlexibleHeight>("flexibleHeight")
        .property<&E::layoutPriority, &E::setLayoutPriority>("layoutPriority")
        .method<&E::CalculateLayoutInputHorizontal>("CalculateLayoutInputHorizontal")
        .method<&E::CalculateLayoutInputVertical>("CalculateLayoutInputVertical");
}

// mode and ratio go through setters; the two SetLayout rows let a script run either axis by
// itself.
ClassTable aspectRatioFitter() {
    using F = AspectRatioFitter;
    return Class<F>()
        .property<&F::mode, &F::setMode>("mode")
        .property<&F::ratio, &F::setRatio>("ratio")
        .method<&F::SetLayoutHorizontal>("SetLayoutHorizontal")
        .method<&F::SetLayoutVertical>("SetLayoutVertical");
}

ClassTable contentSizeFitter() {
    using F = ContentSizeFitter;
    return Class<F>()
        .property<&F::horizontalMode, &F::setHorizontalMode>("horizontalMode")
        .property<&F::verticalMode, &F::setVerticalMode>("verticalMode")
        .method<&F::SetLayoutHorizontal>("SetLayoutHorizontal")
        .method<&F::SetLayoutVertical>("SetLayoutVertical");
}

// onChanged is read-only, so a script can use the member but not put another in its place.
ClassTable rectContent() {
    return Class<RectContent>()
        .property<&RectContent::rectTransform>("rectTransform")
        .readOnlyField<&RectContent::onChanged>("onChanged")
        .property<&RectContent::canvas>("canvas");
}

ClassTable referLayoutElement() {
    using E = ReferLayoutElement;
    using enum Axis;
    // Named because addRule takes the table by non-const reference and adds to it in place.
    Class<E> table;
    // The script name must follow the axis by hand: Horizontal goes with Width and Vertical with
    // Height. Nothing checks the string against the template arguments.
    addRule<Horizontal, &E::Rule::bias>(table, "widthBias");
    addRule<Vertical, &E::Rule::bias>(table, "heightBias");
    // The minimum gets only its switch here; its value has a row in the chain below, because it is
    // read in another way.
    addRule<Horizontal, &E::Rule::enableMin>(table, "enableMinWidth");
    addRule<Horizontal, &E::Rule::enableMax>(table, "enableMaxWidth");
    addRule<Horizontal, &E::Rule::max>(table, "maxWidth");
    addRule<Vertical, &E::Rule::enableMin>(table, "enableMinHeight");
    addRule<Vertical, &E::Rule::enableMax>(table, "enableMaxHeight");
    addRule<Vertical, &E::Rule::max>(table, "maxHeight");
    // Reading and writing take different paths: a write stores Rule::min for the axis, while a
    // read asks E::minWidth. What a script reads back therefore need not be the number it stored.
    // maxWidth, by contrast, both reads and writes the Rule.
    return table.property<&E::minWidth, &E::setRule<Horizontal, &E::Rule::min>>("minWidth")
        .property<&E::minHeight, &E::setRule<Vertical, &E::Rule::min>>("minHeight")
        .property<&E::referRectContent, &E::setReferRectContent>("referRectContent")
        .property<&E::referRectTransform>("referRectTransform")
        .property<&E::ignoreLayout, &E::setIgnoreLayout>("ignoreLayout")
        .property<&E::preferredWidth>("preferredWidth")
        .property<&E::preferredHeight>("preferredHeight")
        .property<&E::flexibleWidth>("flexibleWidth")
        .property<&E::flexibleHeight>("flexibleHeight")
        .property<&E::layoutPriority>("layoutPriority")
        .method<&E::CalculateLayoutInputHorizontal>("CalculateLayoutInputHorizontal")
        .method<&E::CalculateLayoutInputVertical>("CalculateLayoutInputVertical");
}

} // namespace Bindings
