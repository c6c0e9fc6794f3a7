#include "bindings/ui/text/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable fadeText();
ClassTable hyperText();
ClassTable outline();
ClassTable shadow();
ClassTable text();
ClassTable textLineAlign();
ClassTable textTypesetting();
ClassTable typesettingImageInfo();

const Module& uiTextModule() {
    static const Module module{
        .classes{
            fadeText(),
            hyperText(),
            outline(),
            shadow(),
            text(),
            textLineAlign(),
            textTypesetting(),
            typesettingImageInfo(),
        },
    };
    return module;
}

} // namespace Bindings
