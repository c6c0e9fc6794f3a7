/*
 * Builds the class tables that give Lua scripts canvases, canvas groups and canvas renderers. Rows
 * made with property() pass through the engine's getters and setters, while those made with
 * field() name the member itself. The builders share nothing and can run in any order.
 */
#include "engine/graphics/Material.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasRenderer.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

ClassTable canvas() {
    using C = Canvas;
    // isRootCanvas, pixelRect, renderOrder, cachedSortingLayerValue and rootCanvas come with a
    // getter alone, so scripts have no setter to call for them. The last two rows use function()
    // and not method(), because they are called on the class and not on one canvas.
    return EngineClass<C>()
        .property<&C::renderMode, &C::setRenderMode>("renderMode")
        .property<&C::isRootCanvas>("isRootCanvas")
        .property<&C::worldCamera, &C::setWorldCamera>("worldCamera")
        .property<&C::pixelRect>("pixelRect")
        .property<&C::scaleFactor, &C::setScaleFactor>("scaleFactor")
        .property<&C::referencePixelsPerUnit, &C::setReferencePixelsPerUnit>("referencePixelsPerUnit")
        .field<&C::overridePixelPerfect>("overridePixelPerfect")
        .property<&C::pixelPerfect, &C::setPixelPerfect>("pixelPerfect")
        .property<&C::planeDistance, &C::setPlaneDistance>("planeDistance")
        .property<&C::renderOrder>("renderOrder")
        .property<&C::overrideSorting, &C::setOverrideSorting>("overrideSorting")
        .property<&C::sortingOrder, &C::setSortingOrder>("sortingOrder")
        .property<&C::targetDisplay, &C::setTargetDisplay>("targetDisplay")
        .field<&C::sortingGridNormalizedSize>("sortingGridNormalizedSize")
        .field<&C::normalizedSortingGridSize>("normalizedSortingGridSize")
        .property<&C::sortingLayerID, &C::setSortingLayerID>("sortingLayerID")
        .property<&C::cachedSortingLayerValue>("cachedSortingLayerValue")
        .field<&C::additionalShaderChannels>("additionalShaderChannels")
        .property<&C::sortingLayerName, &C::setSortingLayerName>("sortingLayerName")
        .property<&C::rootCanvas>("rootCanvas")
        .function<&C::ForceUpdateCanvases>("ForceUpdateCanvases")
        .function<&C::GetDefaultCanvasMaterial>("GetDefaultCanvasMaterial");
}

ClassTable canvasGroup() {
    using G = CanvasGroup;
    // All four values have a setter, so a change from a script goes through CanvasGroup's own code
    // and not straight into a field.
    return EngineClass<G>()
        .property<&G::alpha, &G::setAlpha>("alpha")
        .property<&G::interactable, &G::setInteractable>("interactable")
        .property<&G::blocksRaycasts, &G::setBlocksRaycasts>("blocksRaycasts")
        .property<&G::ignoreParentGroups, &G::setIgnoreParentGroups>("ignoreParentGroups")
        .method<&G::TestRaycastLocation>("TestRaycastLocation");
}

// Adds no rows of its own; the table is there so that the module can list the class.
ClassTable canvasRenderer() { return EngineClass<CanvasRenderer>(); }

} // namespace Bindings
