/*
 * Joins the four debug tables into one module, built on the first call of uiDebugModule();
 * ShowMipmap is listed by its Type only and has no table.
 */
#include "bindings/ui/debug/module.h"

#include "ui/debug/ShowMipmap.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable imGui();
ClassTable imGuiAgent();
ClassTable lImGuiAgent();
ClassTable renderCubemap();

const Module& uiDebugModule() {
    static const Module module{
        .classes{
            imGui(),
            imGuiAgent(),
            lImGuiAgent(),
            renderCubemap(),
        },
        .enums{},
        .storedOnly{
            &ShowMipmap::Type,
        },
    };
    return module;
}

} // namespace Bindings
