/*
 * Gathers the tables of the layout classes into one module description for the script host. The
 * factories are declared here by hand and defined in the binding sources. The first call to
 * uiLayoutModule runs them all and keeps the result, and later calls return the same object.
 */
#include "bindings/ui/layout/module.h"

#include "ui/layout/CanvasScaler.h"
#include "ui/layout/EdgeAnchor.h"
#include "ui/layout/UIAdjustmentsByDevices.h"
#include "ui/layout/VariantTransform.h"

using namespace LuaInterface;

namespace Bindings {

// These declarations must match the definitions in name, namespace and return type, or the program
// does not link. A new class needs a line here and a call in the list below.
ClassTable aspectRatioFitter();
ClassTable canvasScaler();
ClassTable contentSizeFitter();
ClassTable gridLayoutGroup();
ClassTable horizontalLayoutGroup();
ClassTable layoutElement();
ClassTable layoutGroup();
ClassTable layoutRebuilder();
ClassTable linearLayoutGroup();
ClassTable offsetSetting();
ClassTable orientationTransform();
ClassTable rectContent();
ClassTable referLayoutElement();
ClassTable resizedSnap();
ClassTable scaledSnap();
ClassTable uiAdjustmentsByDevices();
ClassTable verticalLayoutGroup();

const Module& uiLayoutModule() {
    // A local static is built at the first call and not at program start, so the factories do not
    // depend on the order in which source files are initialised. The returned reference stays
    // valid until the program exits.
    static const Module module{
        .classes{
            aspectRatioFitter(),
            canvasScaler(),
            contentSizeFitter(),
            gridLayoutGroup(),
            horizontalLayoutGroup(),
            layoutElement(),
            layoutGroup(),
            layoutRebuilder(),
            linearLayoutGroup(),
            offsetSetting(),
            orientationTransform(),
            rectContent(),
            referLayoutElement(),
            resizedSnap(),
            scaledSnap(),
            uiAdjustmentsByDevices(),
            verticalLayoutGroup(),
        },
        .storedOnly{
            &OmbraEngine::UI::CanvasScalerRotator::Type,
            &OmbraEngine::UI::EdgeAnchor::Type,
            &UIAdjustmentsByLocale::Type,
            &OmbraEngine::UI::VersionTransform::Type,
        },
    };
    return module;
}

} // namespace Bindings
