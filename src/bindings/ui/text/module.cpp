#include "bindings/ui/text/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable hyperText();
ClassTable legacyTextGenerator();
ClassTable text();
ClassTable textTypesetting();
ClassTable typesettingImageInfo();

const Module& uiTextModule() {
    static const Module module{
        .classes{
            hyperText(),
            legacyTextGenerator(),
            text(),
            textTypesetting(),
            typesettingImageInfo(),
        },
    };
    return module;
}

} // namespace Bindings
