/*
 * Describes raycasters, masks, canvas sorting helpers and renderer views to Lua. Most rows bind a
 * member directly; Raycast goes through a local function that checks its arguments first. The
 * tables are collected by uiGraphicsModule().
 */
#include "engine/rendering/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "host/lua/Class.h"
#include "ui/PointerEventData.h"
#include "ui/graphics/CanvasSortingOrderHelper.h"
#include "ui/graphics/Graphic.h"
#include "ui/graphics/GraphicRaycaster.h"
#include "ui/graphics/Mask.h"
#include "ui/graphics/RectMask.h"
#include "ui/graphics/RendererView.h"

using namespace LuaInterface;
using namespace OmbraEngine;
using namespace OmbraEngine::EventSystems;
using namespace OmbraEngine::UI;

namespace Bindings {

namespace {

// The hits are added to a copy of the script's list, so it gets none of them.
void raycast(GraphicRaycaster& raycaster, const PointerEventData* pointer,
             std::vector<RaycastResult> results) {
    // Comes before the nil check, so a raycaster without graphics accepts a nil pointer event and
    // quietly does nothing.
    if (!raycaster.hasGraphics()) return;
    // Lua's nil arrives here as a null pointer. The next line dereferences it, so the script gets
    // an error naming the expected type instead.
    if (!pointer) throw Wrapping::nilFor(PointerEventData::Type);
    raycaster.Raycast(*pointer, results);
}

} // namespace

// Raycast is the free function above: its first parameter, the raycaster, takes the place of the
// object, so it can stand in a method row.
ClassTable graphicRaycaster() {
    using R = GraphicRaycaster;
    return Class<R>()
        .field<&R::blockingObjects>("blockingObjects")
        .property<&R::eventCamera>("eventCamera")
        .field<&R::ignoreReversedGraphics>("ignoreReversedGraphics")
        .method<&raycast>("Raycast");
}

// Only showMaskGraphic can be written; rectTransform and graphic have getters alone.
ClassTable mask() {
    return Class<Mask>()
        .property<&Mask::rectTransform>("rectTransform")
        .property<&Mask::showMaskGraphic, &Mask::setShowMaskGraphic>("showMaskGraphic")
        .property<&Mask::graphic>("graphic")
        .method<&Mask::IsMasking>("IsMasking")
        .method<&Mask::OnSiblingGraphicChanged>("OnSiblingGraphicChanged")
        .method<&Mask::TestRaycastLocation>("TestRaycastLocation")
        .method<&Mask::GetModifiedMaterial>("GetModifiedMaterial");
}

// Has no rows for members at all, just the reflectOnly() mark.
ClassTable rectMask() { return Class<RectMask>().reflectOnly(); }

// Helpers that are called without an object, hence function rows.
ClassTable canvasSortingOrderHelper() {
    using H = CanvasSortingOrderHelper;
    return Class<H>()
        .function<&H::SetCanvasSortingOrder>("SetCanvasSortingOrder")
        .function<&H::SetCanvasSortingOrderEx>("SetCanvasSortingOrderEx")
        .function<&H::RefreshRendererViewInChildren>("RefreshRendererViewInChildren");
}

ClassTable rendererView() {
    using V = RendererView;
    return Class<V>()
        .field<&V::RelativeSortingOrder>("RelativeSortingOrder")
        .property<&V::canvas>("canvas")
        .property<&V::canvasGroup>("canvasGroup")
        .property<&V::visible, &V::setVisible>("visible")
        .method<&V::GetSortingOrder>("GetSortingOrder")
        .method<&V::Refresh>("Refresh")
        .method<&V::Rebuild>("Rebuild")
        .method<&V::LayoutComplete>("LayoutComplete")
        .method<&V::GraphicUpdateComplete>("GraphicUpdateComplete");
}

} // namespace Bindings
