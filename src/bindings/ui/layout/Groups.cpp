/*
 * Builds the script tables for the layout groups and the layout rebuilder. Each factory pairs a
 * C++ member with the name a Lua script uses for it and returns the finished table to its caller,
 * so nothing is registered here. The group factories pass their table through withSteps, which
 * adds the same four layout steps to each of them. The linear group also uses addLook, which turns
 * one member into a horizontal and a vertical property.
 */
#include "host/lua/Class.h"
#include "ui/layout/GridLayoutGroup.h"
#include "ui/layout/LayoutRebuilder.h"
#include "ui/layout/LinearLayoutGroup.h"

using namespace LuaInterface;
using namespace OmbraEngine;
using namespace OmbraEngine::UI;

namespace Bindings {

namespace {

// Each group has these under its own name too, and there they take no other group.
template <class Group> Class<Group> withSteps(Class<Group> table) {
    // The member pointers depend on Group, so the keyword template is needed for the compiler to
    // read the angle brackets as template arguments. The table comes in by value, and the result
    // of the chain is what the caller must keep.
    return table.template method<&Group::CalculateLayoutInputHorizontal>("CalculateLayoutInputHorizontal")
        .template method<&Group::CalculateLayoutInputVertical>("CalculateLayoutInputVertical")
        .template method<&Group::SetLayoutHorizontal>("SetLayoutHorizontal")
        .template method<&Group::SetLayoutVertical>("SetLayoutVertical");
}

// "Spacing": horizontalSpacing and verticalSpacing.
template <auto Member> void addLook(Class<LinearLayoutGroup>& table, const std::string& name) {
    using G = LinearLayoutGroup;
    using enum Axis;
    // The returned value is dropped because the call changes the caller's table in place. With
    // padding and "Padding" this line adds horizontalPadding and the next adds verticalPadding,
    // each fixed to its axis at compile time.
    table.property<&G::look<Horizontal, Member>, &G::setLook<Horizontal, Member>>("horizontal" + name);
    table.property<&G::look<Vertical, Member>, &G::setLook<Vertical, Member>>("vertical" + name);
}

} // namespace

ClassTable layoutGroup() {
    using G = LayoutGroup;
    // The sizes and layoutPriority are given a getter and no setter, so a script can read them but
    // has no way here to assign them.
    return withSteps(Class<G>()
                         .property<&G::padding, &G::setPadding>("padding")
                         .property<&G::childAlignment, &G::setChildAlignment>("childAlignment")
                         .property<&G::minWidth>("minWidth")
                         .property<&G::preferredWidth>("preferredWidth")
                         .property<&G::flexibleWidth>("flexibleWidth")
                         .property<&G::minHeight>("minHeight")
                         .property<&G::preferredHeight>("preferredHeight")
                         .property<&G::flexibleHeight>("flexibleHeight")
                         .property<&G::layoutPriority>("layoutPriority"));
}

ClassTable horizontalLayoutGroup() { return withSteps(Class<HorizontalLayoutGroup>()); }
ClassTable verticalLayoutGroup() { return withSteps(Class<VerticalLayoutGroup>()); }

ClassTable gridLayoutGroup() {
    using G = GridLayoutGroup;
    return withSteps(Class<G>()
                         .property<&G::startCorner, &G::setStartCorner>("startCorner")
                         .property<&G::startAxis, &G::setStartAxis>("startAxis")
                         .property<&G::cellSize, &G::setCellSize>("cellSize")
                         .property<&G::spacing, &G::setSpacing>("spacing")
                         .property<&G::constraint, &G::setConstraint>("constraint")
                         .property<&G::constraintCount, &G::setConstraintCount>("constraintCount"));
}

ClassTable linearLayoutGroup() {
    using G = LinearLayoutGroup;
    // The table is kept in a variable since addLook takes it by reference and returns nothing,
    // which would break a single chain.
    auto table = Class<G>()
                     .property<&G::Orientation, &G::setOrientation>("Orientation")
                     .property<&G::SplitSetting, &G::setSplitSetting>("SplitSetting");
    // The text is appended to a lowercase axis name, so it must start with a capital: "Padding"
    // becomes horizontalPadding, which is the exact name scripts look up.
    addLook<&G::Look::padding>(table, "Padding");
    addLook<&G::Look::spacing>(table, "Spacing");
    addLook<&G::Look::childAlignment>(table, "ChildAlignment");
    addLook<&G::Look::childForceExpandWidth>(table, "ChildForceExpandWidth");
    addLook<&G::Look::childForceExpandHeight>(table, "ChildForceExpandHeight");
    // withSteps receives a copy of the table, so the looks have to be added before this call.
    // Update is chained onto the result because this group alone offers it.
    return withSteps(table).method<&G::Update>("Update");
}

ClassTable layoutRebuilder() {
    using R = LayoutRebuilder;
    // The script name targetTransform reads the C++ member transform. RebuildImmediately and
    // MarkForRebuild are bound as plain functions and need no rebuilder to be called on, while the
    // entries bound as methods take one.
    return Class<R>()
        .property<&R::transform>("targetTransform")
        .method<&R::IsDestroyed>("IsDestroyed")
        .function<&R::RebuildImmediately>("RebuildImmediately")
        .method<&R::Rebuild>("Rebuild")
        .function<&R::MarkForRebuild>("MarkForRebuild")
        .method<&R::LayoutComplete>("LayoutComplete")
        .method<&R::GraphicUpdateComplete>("GraphicUpdateComplete")
        .method<&R::GetHashCode>("GetHashCode")
        .method<&R::Equals>("Equals")
        .method<&R::ToString>("ToString");
}

} // namespace Bindings
