#include "tests/bindings/ui/controls/ControlsFixture.h"

namespace {

using SelectableTest = ControlsFixture;

TEST_F(SelectableTest, ATouchOnAButtonReachesTheScript) {
    check({
        {"b = control('Button') listen(b, '', 'onClick') tap(b.sceneNode) return heard()", "onClick()"},
        {"return system.currentSelectedSceneNode == b.sceneNode", "true"},
        {"down(0, 0) slide(90, 0) up(90, 0) return heard()", ""},
        {"b:OnSubmit(nil) return heard()", "onClick()"},
        {"local right = Tester.pointer() right.button = 1 b:OnPointerClick(right) return heard()", ""},
        {"b:OnPointerClick(nil)", "PointerEventData", error},
        {"b.onClick = control('Toggle', 'other', 300).onClick", "ButtonClickedEvent expected", error},
        {"b.interactable = false tap(b.sceneNode) b:OnSubmit() return heard(), "
         "system.currentSelectedSceneNode",
         ", nil"},
        {"b.interactable = true b.onClick = nil tap(b.sceneNode) return heard(), b.onClick ~= nil", ", true"},
        {"b:AddOmbraEventListener(b.onClick, function() SceneNode.DestroyImmediate(b.sceneNode) end) "
         "b:OnSubmit() frames(9) return b:IsDestroyed()",
         "true"},
    });
    EXPECT_EQ(log, std::vector<std::string>());
}

} // namespace
