/*
 * Describes the drawable elements to Lua: Graphic, MaskableGraphic, Image and RawImage, with a
 * function for each that returns its table to uiGraphicsModule(). Members with a setter are bound
 * as properties so that an assignment from a script runs the setter, and members bound as fields
 * are written directly. One method, CrossFadeColor, is offered under two names because its
 * argument lists differ.
 */
#include "engine/rendering/Camera.h"
#include "engine/ui/Canvas.h"
#include "host/lua/Class.h"
#include "ui/graphics/Image.h"
#include "ui/graphics/RawImage.h"

using namespace LuaInterface;
using namespace OmbraEngine;
using namespace OmbraEngine::UI;

namespace Bindings {

namespace {

// The form of CrossFadeColor with four arguments after the object. A member pointer carries no
// default arguments, so binding the member itself makes scripts deal with its full parameter list.
void crossFadeColor(Graphic& graphic, Color target, float duration, bool ignoreTimeScale, bool useAlpha) {
    // Any further parameter of the member takes its default here, which works only because this is
    // an ordinary call.
    graphic.CrossFadeColor(target, duration, ignoreTimeScale, useAlpha);
}

} // namespace

// "CrossFadeColor" is the wrapper above and "CrossFadeColor_2" is the member itself. Swapping the
// two names would change the arguments that scripts have to pass.
ClassTable graphic() {
    using G = Graphic;
    // The dirty callbacks come from one pair of templates, chosen by G::Dirt:
    // RegisterDirtyCallback<G::Dirt::Layout> becomes "RegisterDirtyLayoutCallback". Register and
    // Unregister rows must name the same kind, or a script would try to remove its callback from a
    // different kind than the one it was added to. raycastTarget is the only plain field, so
    // changing it runs no setter, unlike color or material.
    return Class<G>()
        .staticProperty<&G::defaultGraphicMaterial>("defaultGraphicMaterial")
        .property<&G::color, &G::setColor>("color")
        .field<&G::raycastTarget>("raycastTarget")
        .property<&G::depth>("depth")
        .property<&G::rectTransform>("rectTransform")
        .property<&G::canvas>("canvas")
        .property<&G::canvasRenderer>("canvasRenderer")
        .property<&G::defaultMaterial>("defaultMaterial")
        .property<&G::material, &G::setMaterial>("material")
        .property<&G::materialForRendering>("materialForRendering")
        .property<&G::mainTexture>("mainTexture")
        .method<&G::ChangeColorHex>("ChangeColorHex")
        .method<&G::RestoreColor>("RestoreColor")
        .method<&G::SetAllDirty>("SetAllDirty")
        .method<&G::SetLayoutDirty>("SetLayoutDirty")
        .method<&G::SetVerticesDirty>("SetVerticesDirty")
        .method<&G::SetMaterialDirty>("SetMaterialDirty")
        .method<&G::Rebuild>("Rebuild")
        .method<&G::LayoutComplete>("LayoutComplete")
        .method<&G::GraphicUpdateComplete>("GraphicUpdateComplete")
        .method<&G::SetNativeSize>("SetNativeSize")
        .method<&G::Raycast>("Raycast")
        .method<&G::PixelAdjustPoint>("PixelAdjustPoint")
        .method<&G::GetPixelAdjustedRect>("GetPixelAdjustedRect")
        .method<&crossFadeColor>("CrossFadeColor")
        .method<&G::CrossFadeColor>("CrossFadeColor_2")
        .method<&G::CrossFadeAlpha>("CrossFadeAlpha")
        .method<&G::RegisterDirtyCallback<G::Dirt::Layout>>("RegisterDirtyLayoutCallback")
        .method<&G::UnregisterDirtyCallback<G::Dirt::Layout>>("UnregisterDirtyLayoutCallback")
        .method<&G::RegisterDirtyCallback<G::Dirt::Vertices>>("RegisterDirtyVerticesCallback")
        .method<&G::UnregisterDirtyCallback<G::Dirt::Vertices>>("UnregisterDirtyVerticesCallback")
        .method<&G::RegisterDirtyCallback<G::Dirt::Material>>("RegisterDirtyMaterialCallback")
        .method<&G::UnregisterDirtyCallback<G::Dirt::Material>>("UnregisterDirtyMaterialCallback");
}

// Lists just the members for culling, clipping and masking; color, material and the dirty
// callbacks have their rows in graphic(). onCullStateChanged has a setter, so a script can replace
// it as well as read it.
ClassTable maskableGraphic() {
    using G = MaskableGraphic;
    return Class<G>()
        .property<&G::onCullStateChanged, &G::setOnCullStateChanged>("onCullStateChanged")
        .property<&G::maskable, &G::setMaskable>("maskable")
        .method<&G::GetModifiedMaterial>("GetModifiedMaterial")
        .method<&G::Cull>("Cull")
        .method<&G::SetClipRect>("SetClipRect")
        .method<&G::RecalculateClipping>("RecalculateClipping")
        .method<&G::RecalculateMasking>("RecalculateMasking");
}

// The qualified UI::Image names the class in OmbraEngine::UI, whatever other Image the using
// directives may bring into view.
ClassTable image() {
    using I = UI::Image;
    // sprite and overrideSprite are separate rows with separate setters, so a script can set one
    // without naming the other. The fill rows, such as fillAmount and fillOrigin, also go through
    // setters, while hitTestMinimumAlpha is a bare field beside the property eventAlphaThreshold.
    // material is bound again here, through Image's own name for it. The values from minWidth to
    // layoutPriority have getters alone.
    return Class<I>()
        .property<&I::sprite, &I::setSprite>("sprite")
        .property<&I::overrideSprite, &I::setOverrideSprite>("overrideSprite")
        .property<&I::imageType, &I::setImageType>("imageType")
        .property<&I::preserveAspect, &I::setPreserveAspect>("preserveAspect")
        .property<&I::fillCenter, &I::setFillCenter>("fillCenter")
        .property<&I::fillMethod, &I::setFillMethod>("fillMethod")
        .property<&I::fillAmount, &I::setFillAmount>("fillAmount")
        .property<&I::fillClockwise, &I::setFillClockwise>("fillClockwise")
        .property<&I::fillOrigin, &I::setFillOrigin>("fillOrigin")
        .property<&I::eventAlphaThreshold, &I::setEventAlphaThreshold>("eventAlphaThreshold")
        .field<&I::hitTestMinimumAlpha>("hitTestMinimumAlpha")
        .staticProperty<&I::defaultETC1Material>("defaultETC1Material")
        .property<&I::mainTexture>("mainTexture")
        .property<&I::hasBorder>("hasBorder")
        .property<&I::pixelsPerUnit>("pixelsPerUnit")
        .property<&I::material, &I::setMaterial>("material")
        .property<&I::minWidth>("minWidth")
        .property<&I::preferredWidth>("preferredWidth")
        .property<&I::flexibleWidth>("flexibleWidth")
        .property<&I::minHeight>("minHeight")
        .property<&I::preferredHeight>("preferredHeight")
        .property<&I::flexibleHeight>("flexibleHeight")
        .property<&I::layoutPriority>("layoutPriority")
        .method<&I::OnBeforeSerialize>("OnBeforeSerialize")
        .method<&I::OnAfterDeserialize>("OnAfterDeserialize")
        .method<&I::SetNativeSize>("SetNativeSize")
        .method<&I::CalculateLayoutInputHorizontal>("CalculateLayoutInputHorizontal")
        .method<&I::CalculateLayoutInputVertical>("CalculateLayoutInputVertical")
        .method<&I::TestRaycastLocation>("TestRaycastLocation");
}

// A script changes the picture through texture; mainTexture has a getter only.
ClassTable rawImage() {
    return Class<RawImage>()
        .property<&RawImage::mainTexture>("mainTexture")
        .property<&RawImage::texture, &RawImage::setTexture>("texture")
        .property<&RawImage::uvRect, &RawImage::setUvRect>("uvRect")
        .method<&RawImage::SetNativeSize>("SetNativeSize");
}

} // namespace Bindings
