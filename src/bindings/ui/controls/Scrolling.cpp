/*
 * Describes five scrolling controls to Lua: for each class a function chains rows onto a Class<T>
 * and returns the result as a ClassTable. A row pairs a member, given as a template argument, with
 * the name that scripts use, so renaming a member stops the build, while a changed string only
 * shows up in the scripts. Rows are fields, properties that go through a getter and perhaps a
 * setter, or methods. uiControlsModule() calls these functions when it builds its module.
 */
#include "bindings/ui/controls/SharedRows.h"
#include "engine/SceneNode.h"
#include "host/lua/Class.h"
#include "ui/controls/AutoResizeScrollText.h"
#include "ui/controls/CenterOnChild.h"
#include "ui/controls/ScrollArrow.h"
#include "ui/text/Text.h"

using namespace LuaInterface;
using namespace OmbraEngine;
using namespace OmbraEngine::UI;

namespace Bindings {

// The two axes share member templates, so the axis in the angle brackets must agree with the
// script name: scrollBar<Vertical> and setScrollBar<Vertical> stand behind "verticalScrollBar".
// Nothing in the row itself checks this, and a mixed pair would read one bar and write the other.
ClassTable scrollRect() {
    using S = ScrollRect;
    using enum Axis;
    // The rows from minWidth to layoutPriority have a getter alone, so they give scripts no way to
    // set these values. Fields such as elasticity and velocity are bound directly, and assigning
    // them runs no setter.
    return Class<S>()
        .field<&S::content>("content")
        .field<&S::horizontal>("horizontal")
        .field<&S::vertical>("vertical")
        .field<&S::movementType>("movementType")
        .field<&S::elasticity>("elasticity")
        .field<&S::inertia>("inertia")
        .field<&S::decelerationRate>("decelerationRate")
        .field<&S::scrollSensitivity>("scrollSensitivity")
        .property<&S::viewport, &S::setViewport>("viewport")
        .property<&S::scrollBar<Horizontal>, &S::setScrollBar<Horizontal>>("horizontalScrollBar")
        .property<&S::scrollBar<Vertical>, &S::setScrollBar<Vertical>>("verticalScrollBar")
        .property<&S::barVisibility<Horizontal>, &S::setBarVisibility<Horizontal>>(
            "horizontalScrollBarVisibility")
        .property<&S::barVisibility<Vertical>, &S::setBarVisibility<Vertical>>("verticalScrollBarVisibility")
        .property<&S::barSpacing<Horizontal>, &S::setBarSpacing<Horizontal>>("horizontalScrollBarSpacing")
        .property<&S::barSpacing<Vertical>, &S::setBarSpacing<Vertical>>("verticalScrollBarSpacing")
        .field<&S::onValueChanged>("onValueChanged")
        .field<&S::velocity>("velocity")
        .property<&S::normalizedPosition, &S::setNormalizedPosition>("normalizedPosition")
        .property<&S::position<Horizontal>, &S::setPosition<Horizontal>>("horizontalNormalizedPosition")
        .property<&S::position<Vertical>, &S::setPosition<Vertical>>("verticalNormalizedPosition")
        .property<&S::minWidth>("minWidth")
        .property<&S::preferredWidth>("preferredWidth")
        .property<&S::minHeight>("minHeight")
        .property<&S::preferredHeight>("preferredHeight")
        .property<&S::flexibleHeight>("flexibleHeight")
        .property<&S::layoutPriority>("layoutPriority")
        .method<&S::Rebuild>("Rebuild")
        .method<&S::LayoutComplete>("LayoutComplete")
        .method<&S::GraphicUpdateComplete>("GraphicUpdateComplete")
        .method<&S::IsActive>("IsActive")
        .method<&S::StopMovement>("StopMovement")
        .method<&S::OnScroll>("OnScroll")
        .method<&S::OnInitializePotentialDrag>("OnInitializePotentialDrag")
        .method<&S::OnBeginDrag>("OnBeginDrag")
        .method<&S::OnEndDrag>("OnEndDrag")
        .method<&S::OnDrag>("OnDrag")
        .method<&S::CalculateLayoutInputHorizontal>("CalculateLayoutInputHorizontal")
        .method<&S::CalculateLayoutInputVertical>("CalculateLayoutInputVertical")
        .method<&S::SetLayoutHorizontal>("SetLayoutHorizontal")
        .method<&S::SetLayoutVertical>("SetLayoutVertical");
}

// Mixes rows of its own with two shared groups, so the table is filled in three statements instead
// of one chain.
ClassTable scrollBar() {
    using B = ScrollBar;
    // Needs a name, because the shared helpers take a Class<T>& and a temporary cannot bind to a
    // non-const reference. The calls add their rows to this one object, which is why their results
    // can be dropped.
    Class<B> table;
    table.property<&B::handleRect, &B::setHandleRect>("handleRect")
        .property<&B::direction, &B::setDirection>("direction")
        .property<&B::value, &B::setValue>("value")
        .property<&B::size, &B::setSize>("size")
        .property<&B::numberOfSteps, &B::setNumberOfSteps>("numberOfSteps")
        .field<&B::onValueChanged>("onValueChanged");
    // Scripts can call Rebuild, LayoutComplete and GraphicUpdateComplete on a scroll bar, but they
    // reach skipStage and skipCompletion, whose bodies are empty.
    withIdleCanvasHooks(table)
        .method<&B::OnBeginDrag>("OnBeginDrag")
        .method<&B::OnDrag>("OnDrag")
        .method<&B::OnPointerDown>("OnPointerDown")
        .method<&B::OnPointerUp>("OnPointerUp")
        .method<&B::OnMove>("OnMove");
    // The chain ends in a reference to the local table; the returned ClassTable is made from it
    // before the local goes away.
    return withNeighbours(table)
        .method<&B::OnInitializePotentialDrag>("OnInitializePotentialDrag")
        .method<&B::SetDirection>("SetDirection");
}

// Four plain fields, so an assignment from a script runs no code of ScrollArrow.
ClassTable scrollArrow() {
    return Class<ScrollArrow>()
        .field<&ScrollArrow::LeftArrow>("LeftArrow")
        .field<&ScrollArrow::RightArrow>("RightArrow")
        .field<&ScrollArrow::TopArrow>("TopArrow")
        .field<&ScrollArrow::BottomArrow>("BottomArrow");
}

// curChildIndex is written through setCurChildIndex, whereas dampTime, adjustTime and the other
// plain fields take a script's value directly. The two read-only rows let a script get at these
// members but not replace them.
ClassTable centerOnChild() {
    using C = CenterOnChild;
    return Class<C>()
        .property<&C::curChildIndex, &C::setCurChildIndex>("curChildIndex")
        .readOnlyField<&C::onCenterChange>("onCenterChange")
        .readOnlyField<&C::onAdjustEnd>("onAdjustEnd")
        .field<&C::MoveCount>("MoveCount")
        .field<&C::dampTime>("dampTime")
        .field<&C::nextChildThreshold>("nextChildThreshold")
        .field<&C::adjustTime>("adjustTime")
        .field<&C::m_Velocity>("m_Velocity")
        .method<&C::ForceCenter>("ForceCenter")
        .method<&C::ForceCenterImmediately>("ForceCenterImmediately")
        .method<&C::MoveNext>("MoveNext")
        .method<&C::MovePrev>("MovePrev")
        .method<&C::OnBeginDrag>("OnBeginDrag")
        .method<&C::OnEndDrag>("OnEndDrag");
}

// Only scrollValue passes through a setter. Replacing m_Text, style or paragraphHistory from a
// script does not call into the control.
ClassTable autoResizeScrollText() {
    using A = AutoResizeScrollText;
    return Class<A>()
        .property<&A::scrollValue, &A::setScrollValue>("scrollValue")
        .field<&A::m_Text>("m_Text")
        .field<&A::style>("style")
        .field<&A::paragraphHistory>("paragraphHistory")
        .method<&A::Clear>("Clear")
        .method<&A::Add>("Add");
}

} // namespace Bindings
