/*
 * Describes to Lua the components that adapt a layout to the screen: the canvas scaler, two kinds
 * of snap, the orientation transform and the adjustments by device. The snaps share one template,
 * and the other classes have a function each.
 */
#include "host/lua/Class.h"
#include "ui/layout/CanvasScaler.h"
#include "ui/layout/Snap.h"
#include "ui/layout/UIAdjustmentsByDevices.h"
#include "ui/layout/VariantTransform.h"

using namespace LuaInterface;
using namespace OmbraEngine;
using namespace OmbraEngine::UI;

namespace Bindings {

namespace {

// Works for a class that has Target, RunOnlyOnce and Reposition; one without them stops the build.
// The word template before field and method is required, because Class<S> depends on S and the
// compiler would otherwise read the < as less-than.
template <class S> ClassTable snap() {
    return Class<S>()
        .template field<&S::Target>("Target")
        .template field<&S::RunOnlyOnce>("RunOnlyOnce")
        .template method<&S::Reposition>("Reposition");
}

} // namespace

// Bound entirely as fields, so a script's assignment runs no setter and nothing here checks its
// range.
ClassTable canvasScaler() {
    using S = CanvasScaler;
    return Class<S>()
        .field<&S::uiScaleMode>("uiScaleMode")
        .field<&S::referencePixelsPerUnit>("referencePixelsPerUnit")
        .field<&S::scaleFactor>("scaleFactor")
        .field<&S::referenceResolution>("referenceResolution")
        .field<&S::screenMatchMode>("screenMatchMode")
        .field<&S::matchWidthOrHeight>("matchWidthOrHeight")
        .field<&S::physicalUnit>("physicalUnit")
        .field<&S::fallbackScreenDPI>("fallbackScreenDPI")
        .field<&S::defaultSpriteDPI>("defaultSpriteDPI")
        .field<&S::dynamicPixelsPerUnit>("dynamicPixelsPerUnit");
}

// Plain functions around the template, which is local to this file and so cannot be called from
// the module list.
ClassTable resizedSnap() { return snap<ResizedSnap>(); }
ClassTable scaledSnap() { return snap<ScaledSnap>(); }

// Assigning one of the three fields calls nothing in the class; Refresh is there for a script to
// call itself.
ClassTable orientationTransform() {
    using O = OrientationTransform;
    return Class<O>()
        .field<&O::HorizontalTransform>("HorizontalTransform")
        .field<&O::VerticalTransform>("VerticalTransform")
        .field<&O::ControlReferTransformActiveState>("ControlReferTransformActiveState")
        .method<&O::Refresh>("Refresh");
}

// ForceUpdateCanvases belongs to one component and DefaultForceUpdateCanvases to the class. The
// setup and Simulate calls are function rows, so they need no component.
ClassTable uiAdjustmentsByDevices() {
    using A = UIAdjustmentsByDevices;
    return Class<A>()
        .field<&A::LeftSetting>("LeftSetting")
        .field<&A::RightSetting>("RightSetting")
        .field<&A::TopSetting>("TopSetting")
        .field<&A::BottomSetting>("BottomSetting")
        .field<&A::HSymmetric>("HSymmetric")
        .field<&A::ForceUpdateCanvases>("ForceUpdateCanvases")
        .staticField<&A::DefaultForceUpdateCanvases>("DefaultForceUpdateCanvases")
        .function<&A::SetupDevice>("SetupDevice")
        .function<&A::SetupDeviceWithConfigXML>("SetupDeviceWithConfigXML")
        .function<&A::Simulate>("Simulate");
}

// Unlike rectMask(), this table adds fields after reflectOnly(), so a script can change the
// members of a setting it has got from a component.
ClassTable offsetSetting() {
    using S = UIAdjustmentsByDevices::OffsetSetting;
    return Class<S>()
        .reflectOnly()
        .field<&S::bEnabled>("bEnabled")
        .field<&S::bCorner>("bCorner")
        .field<&S::bEdge>("bEdge")
        .field<&S::cornerFactor>("cornerFactor")
        .field<&S::edgeFactor>("edgeFactor");
}

} // namespace Bindings
