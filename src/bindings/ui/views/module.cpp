/*
 * Collects the three view tables into one module at the first call of uiViewsModule and returns
 * that same object from then on.
 */
#include "bindings/ui/views/module.h"

#include "ui/views/ModelViewCamera.h"
#include "ui/views/ModelViewConfigModel.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable modelView();
ClassTable modelViewEnhance();
ClassTable photoUtils();

const Module& uiViewsModule() {
    static const Module module{
        .classes{
            modelView(),
            modelViewEnhance(),
            photoUtils(),
        },
        .enums{},
        .storedOnly{
            &OmbraEngine::UI::ModelViewCamera::Type,
            &OmbraEngine::UI::ModelViewConfigModel::Type,
        },
    };
    return module;
}

} // namespace Bindings
