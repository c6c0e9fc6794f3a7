/*
 * Collects the tables for the screen root, lists and helpers, together with one enumeration that
 * scripts need by name. All of it is built at the first call of uiRootModule and shared by later
 * callers.
 */
#include "bindings/ui/root/module.h"

#include "ui/root/ScrollAnimation.h"
#include "ui/root/UIHelper.h"

using namespace LuaInterface;
using OmbraEngine::UI::UIHelper;

namespace Bindings {

ClassTable guiRoot();
ClassTable sceneNodeCloner();
ClassTable scrollLayoutElement();
ClassTable scrollRectController();
ClassTable uiHelper();
ClassTable uiMath();
ClassTable uiText();
ClassTable uiUtil();

const Module& uiRootModule() {
    static const Module module{
        .classes{
            guiRoot(),
            sceneNodeCloner(),
            scrollLayoutElement(),
            scrollRectController(),
            uiHelper(),
            uiMath(),
            uiText(),
            uiUtil(),
        },
        .enums{
            enumeration<UIHelper::ScrollToChildAlign::Insight2>(
                "OmbraEngine.UI.UIHelper+ScrollToChildAlign",
                "Top=1 Left Middle Bottom Right Insight Insight2"),
        },
        .storedOnly{
            &ScrollAnimation::Type,
        },
    };
    return module;
}

} // namespace Bindings
