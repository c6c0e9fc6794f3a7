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

constexpr Function functions[]{
    entry<&SetAllRendererViewVisible>("SetAllRendererViewVisible"),
};

} // namespace

Family uiViewFunctions() { return functions; }

} // namespace GameUtil
