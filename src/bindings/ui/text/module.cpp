/*
 * Collects the tables of the text classes and their effects into one module, built at the first
 * call of uiTextModule. The factories are defined in other sources of this directory and are known
 * here through the declarations alone.
 */
#include "bindings/ui/text/module.h"

#include "ui/text/DisableTextGeneratorExFontCache.h"
#include "ui/text/Gradient.h"
#include "ui/text/Text.h"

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
        .storedOnly{
            &OmbraEngineEx::DisableTextGeneratorExFontCache::Type,
            &OmbraEngine::UI::Gradient::Type,
            &OmbraEngine::UI::LegacyTextGenerator::Type,
        },
    };
    return module;
}

} // namespace Bindings
