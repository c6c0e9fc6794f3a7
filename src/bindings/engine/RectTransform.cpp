/*
 * Builds the Lua class table for a rectangle's anchors, size, pivot and corners. Corners are
 * offered in two forms that share the same getters: as one list, or as four separate return values
 * that spare the script a table.
 */
#include "engine/RectTransform.h"

#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

using Corners = RectTransform::Corners (RectTransform::*)() const;

template <Corners Get> std::vector<Vector3> asTable(const RectTransform& rectangle) {
    // Kept in a local because begin and end must come from the same object; two calls would give
    // iterators into two different results.
    const RectTransform::Corners corners = (rectangle.*Get)();
    return {corners.begin(), corners.end()};
}

template <Corners Get> int oneByOne(lua_State* L) {
    // The rectangle is argument 1. Corners go onto the stack in the getter's order, which is the
    // order the script receives them.
    for (const Vector3& corner : (LuaStatic::CheckObj<RectTransform>(L, 1)->*Get)())
        LuaValue<Vector3>::push(L, corner);
    // Tells Lua how many of the pushed values are results, so it must equal the number of corners.
    return 4;
}

} // namespace

ClassTable rectTransform() {
    using R = RectTransform;
    return EngineClass<R>()
        .property<&R::rect>("rect")
        .property<&R::anchorMin, &R::setAnchorMin>("anchorMin")
        .property<&R::anchorMax, &R::setAnchorMax>("anchorMax")
        .property<&R::anchoredPosition3D, &R::setAnchoredPosition3D>("anchoredPosition3D")
        .property<&R::anchoredPosition, &R::setAnchoredPosition>("anchoredPosition")
        .property<&R::sizeDelta, &R::setSizeDelta>("sizeDelta")
        .property<&R::pivot, &R::setPivot>("pivot")
        .property<&R::offsetMin, &R::setOffsetMin>("offsetMin")
        .property<&R::offsetMax, &R::setOffsetMax>("offsetMax")
        .method<&asTable<&R::GetLocalCorners>>("GetLocalCorners")
        .method<&asTable<&R::GetWorldCorners>>("GetWorldCorners")
        .method<&R::SetInsetAndSizeFromParentEdge>("SetInsetAndSizeFromParentEdge")
        .method<&R::SetSizeWithCurrentAnchors>("SetSizeWithCurrentAnchors")
        .method<&R::ForceUpdateRectTransforms>("ForceUpdateRectTransforms")
        .raw<&oneByOne<&R::GetLocalCorners>>("GetLocalCornersForLua")
        .raw<&oneByOne<&R::GetWorldCorners>>("GetWorldCornersForLua");
}

} // namespace Bindings
