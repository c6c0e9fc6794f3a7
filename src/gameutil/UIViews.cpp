#include "engine/SceneNode.h"
#include "gameutil/GameUtil.h"
#include "ui/graphics/RendererView.h"

using namespace OmbraEngine;

namespace GameUtil {

namespace {

void SetAllRendererViewVisible(LuaInterface::Checked<SceneNode> tree, bool visible) {
    for (UI::RendererView* view : tree->GetComponentsInChildren<UI::RendererView>(true))
        view->setVisible(visible);
}

} // namespace

Family uiViewFunctions() {
    static constexpr Function all[]{
        entry<&SetAllRendererViewVisible>("SetAllRendererViewVisible"),
    };
    return all;
}

} // namespace GameUtil
