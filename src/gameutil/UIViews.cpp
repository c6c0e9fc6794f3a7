/*
 * Lets scripts show or hide the renderer views of a whole tree.
 */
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

// Does nothing. It is listed under two names so that scripts which call them find a function there
// instead of nil, which would be an error.
void onlyExpectedByScripts() {}

} // namespace

Family uiViewFunctions() {
    static constexpr Function all[]{
        entry<&SetAllRendererViewVisible>("SetAllRendererViewVisible"),
        entry<&onlyExpectedByScripts>("SetProgress"),
        entry<&onlyExpectedByScripts>("UIReleaseInactive"),
    };
    return all;
}

} // namespace GameUtil
