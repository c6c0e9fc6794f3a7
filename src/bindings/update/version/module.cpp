/*
 * Offers the preview mode functions to scripts as a module with a single class. The factory sits
 * beside its only caller and is static, so it needs no separate declaration and its name cannot
 * clash with another source file.
 */
#include "bindings/update/version/module.h"

#include "host/lua/Class.h"
#include "update/version/PreviewServerUtility.h"

using namespace LuaInterface;

namespace Bindings {

static ClassTable previewServerUtility() {
    using P = PreviewServerUtility;
    // Everything is bound as a function, so scripts call these without an object. The setting for
    // the next run and the immediate flag have separate entries, and a script must choose the one
    // it means.
    return Class<P>()
        .function<&P::ClearStaticState>("ClearStaticState")
        .function<&P::SetPreviewModeForNextRun>("SetPreviewModeForNextRun")
        .function<&P::GetPreviewModeForNextRun>("GetPreviewModeForNextRun")
        .function<&P::HasPreviewModeFlag>("HasPreviewModeFlag")
        .function<&P::GetPreviewMode>("GetPreviewMode")
        .function<&P::SetPreviewModeFlagImmediate>("SetPreviewModeFlagImmediate")
        .function<&P::CanTurnOffPreviewMode>("CanTurnOffPreviewMode")
        .function<&P::IsCurrentVersionPreviewSpecified>("IsCurrentVersionPreviewSpecified")
        .function<&P::SupportPreview>("SupportPreview")
        .function<&P::IsProgramVersionPreviewSpecified>("IsProgramVersionPreviewSpecified");
}

const Module& updateVersionModule() {
    static const Module module{.classes{previewServerUtility()}};
    return module;
}

} // namespace Bindings
