#include "bindings/ui/text/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable legacyTextGenerator();
ClassTable text();

const Module& uiTextModule() {
    static const Module module{
        .classes{
            legacyTextGenerator(),
            text(),
        },
    };
    return module;
}

} // namespace Bindings
