/*
 * Makes a stack group switch between row and column with the shape of the screen. Each update
 * compares the present direction with the last one applied; when they differ, the look for the new
 * direction is copied into the settings of the base class and the layout is marked dirty. The base
 * class then measures and arranges with these settings as with any others.
 */
#include "ui/layout/LinearLayoutGroup.h"

#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo LinearLayoutGroup::Type{
    describe<LinearLayoutGroup, StackLayoutGroup>("OmbraEngine.UI.LinearLayoutGroup")};

namespace {

// Pairs the getter and the setter of one member in one look, so that the ten split fields need no
// accessors written by hand.
template <Axis Direction, auto Member> constexpr Field storedLook(std::string_view name) {
    return stored<&LinearLayoutGroup::look<Direction, Member>,
                  &LinearLayoutGroup::setLook<Direction, Member>>(name);
}

} // namespace

std::span<const Field> LinearLayoutGroup::fields() {
    using enum Axis;
    static constexpr Field all[]{
        stored<&LinearLayoutGroup::m_orientation>("m_Orientation"),
        stored<&LinearLayoutGroup::m_splitSetting>("m_SplitSetting"),
        storedLook<Horizontal, &Look::padding>("m_HorizontalPadding"),
        storedLook<Vertical, &Look::padding>("m_VerticalPadding"),
        storedLook<Horizontal, &Look::spacing>("m_HorizontalSpacing"),
        storedLook<Vertical, &Look::spacing>("m_VerticalSpacing"),
        storedLook<Horizontal, &Look::childAlignment>("m_HorizontalChildAlignment"),
        storedLook<Vertical, &Look::childAlignment>("m_VerticalChildAlignment"),
        storedLook<Horizontal, &Look::childForceExpandWidth>("m_HorizontalChildForceExpandWidth"),
        storedLook<Vertical, &Look::childForceExpandWidth>("m_VerticalChildForceExpandWidth"),
        storedLook<Horizontal, &Look::childForceExpandHeight>("m_HorizontalChildForceExpandHeight"),
        storedLook<Vertical, &Look::childForceExpandHeight>("m_VerticalChildForceExpandHeight"),
    };
    return all;
}

Axis LinearLayoutGroup::direction() const {
    using enum LinearLayoutOrientation;
    // At 1920 by 1080 the long side gives a row and the short side a column; at 1080 by 1920 it is
    // the reverse. A square screen counts as not wide.
    const bool isWide = LayoutUtility::isScreenWide();
    const bool isColumn =
        m_orientation == Vertial || m_orientation == (isWide ? ScreenShortSide : ScreenLongSide);
    return isColumn ? Axis::Vertical : Axis::Horizontal;
}

void LinearLayoutGroup::Update() {
    // Nothing is remembered before the first update, so that one gets past this test whatever the
    // direction.
    if (m_lastDirection.has_value() && *m_lastDirection == direction()) return;
    m_lastDirection.emplace(direction());
    applyLook();
    setDirty();
}

void LinearLayoutGroup::applyLook() {
    // Without split settings the values set on the base class stay in force.
    if (!m_splitSetting) return;
    const Look& look = m_looks[std::size_t(direction())];
    setPadding(look.padding.get());
    setChildAlignment(look.childAlignment);
    // A look says nothing about controlling the children's sizes, so both flags are carried over
    // from the present stacking; leaving them out would reset them.
    setStacking({look.spacing, look.childForceExpandWidth, look.childForceExpandHeight,
                 stacking().childControlWidth, stacking().childControlHeight});
}

} // namespace OmbraEngine::UI
