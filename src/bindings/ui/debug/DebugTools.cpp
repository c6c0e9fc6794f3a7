/*
 * Builds the Lua tables for the immediate-mode debug widgets, the two agents around them and the
 * cubemap tool. uiDebugModule() collects the four results.
 */
#include "host/lua/Class.h"
#include "native/debuggui/DebugWidgets.h"
#include "ui/debug/ImGuiAgent.h"
#include "ui/debug/LImGuiAgent.h"
#include "ui/debug/RenderCubemap.h"

using namespace LuaInterface;

namespace Bindings {

// Bound with function rather than method, so the calls take no widget object. The rows do not pair
// Begin with End or TreeNode with TreePop; that is left to the script.
ClassTable imGui() {
    using W = OrvelMobile::DebugWidgets;
    return Class<W>()
        .function<&W::Begin>("Begin")
        .function<&W::End>("End")
        .function<&W::TreeNode>("TreeNode")
        .function<&W::TreePop>("TreePop")
        .function<&W::SetNextWindowPos>("SetNextWindowPos")
        .function<&W::SetNextWindowSize>("SetNextWindowSize")
        .function<&W::SameLine>("SameLine")
        .function<&W::Separator>("Separator")
        .function<&W::Text>("Text")
        .function<&W::Button>("Button")
        .function<&W::Checkbox>("Checkbox")
        .function<&W::SliderFloat>("SliderFloat")
        .function<&W::InputText>("InputText");
}

// viewportSize can only be read through its row, while sortingOrder and shader are written through
// setters.
ClassTable imGuiAgent() {
    using A = ImGuiAgent;
    return Class<A>()
        .property<&A::viewportSize>("viewportSize")
        .property<&A::sortingOrder, &A::setSortingOrder>("sortingOrder")
        .field<&A::worldCamera>("worldCamera")
        .property<&A::shader, &A::setShader>("shader")
        .field<&A::standardSize>("standardSize")
        .field<&A::onRender>("onRender");
}

ClassTable lImGuiAgent() { return Class<LImGuiAgent>().property<&LImGuiAgent::imGuiAgent>("imGuiAgent"); }

// Offers the one function and no rows for an instance.
ClassTable renderCubemap() {
    return Class<RenderCubemap>().function<&RenderCubemap::CreateCubemap>("CreateCubemap");
}

} // namespace Bindings
