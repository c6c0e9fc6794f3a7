/*
 * Asks the two questions of a program update. Both use one template: openChoice creates the dialog
 * and shows one of its two groups, waitForClick waits for one of two buttons, and the routine then
 * stores the answer and destroys the dialog. The answer goes into a holder passed by reference, so
 * the caller must keep that holder alive until the routine has ended.
 */
#include "update/UpdateChooseBox.h"

#include "host/scene/KZOmbraHelper.h"
#include "ui/controls/Button.h"
#include "ui/controls/Toggle.h"
#include "ui/text/Text.h"
#include "update/KZUpdateUIManager.h"
#include "update/UpdateMsgBoxSleepControl.h"
#include "update/UpdateTemplates.h"

using namespace OmbraEngine;
using KZOmbraHelper::RequireChild;
using KZOmbraHelper::RequireChildComponent;

namespace UpdateChooseBox {
namespace {

constexpr const char *whetherGroup = "Detail/Group_UpdateChoose",
                     *styleGroup = "Detail/Group_UpdateTypeChoose";

// The dialog with one of its two groups; null without a template.
SceneNode* openChoice(const char* shown, const char* hidden, const std::string& question) {
    SceneNode* dialog = KZUpdateUIManager::Instance().CreateDialog(UpdateTemplates::choice);
    if (!dialog) return nullptr;
    UpdateMsgBoxSleepControl::AddSleepControl(*dialog);
    RequireChild(*dialog, shown)->SetActive(true);
    RequireChild(*dialog, hidden)->SetActive(false);
    KZUpdateUIManager::Instance().setQuestion(dialog, question);
    return dialog;
}

Routine waitForClick(Ref<SceneNode> group, const char* first, const char* second, bool& isFirst) {
    // The pointer starts as null, which the loop below reads as no click yet. Each listener holds
    // a share of it and stores the name of its own button; after two clicks within a frame the
    // later one counts.
    const auto clicked = std::make_shared<const char*>(); // the buttons may outlive this routine
    for (const char* name : {first, second})
        RequireChildComponent<UI::Button>(*RequireChild(*group, "Function/Content"), name)
            ->onClick()
            ->AddListener(nullptr, [=] { *clicked = name; });
    while (!*clicked) co_await nextFrame();
    // Compares pointers, not letters. That is enough, because the listener stored the very pointer
    // that was passed in.
    isFirst = *clicked == first;
}

} // namespace

Routine ChooseWhetherUpdate(std::string title, std::string content, ReturnTuple<bool, bool>& choice) {
    // Both answers start as false, so a missing template counts as no update and leaves the
    // reminder on.
    choice = {};
    const Ref<SceneNode> dialog = openChoice(whetherGroup, styleGroup, title);
    if (!dialog) co_return;
    const Ref<SceneNode> group = RequireChild(*dialog, whetherGroup);
    RequireChildComponent<UI::Text>(*group, "Scroll View_Content/Title/Txt_Title")->setText(title);
    RequireChildComponent<UI::Text>(*group, "Scroll View_Content/Viewport/Content/Txt_Detail")
        ->setText(content);
    co_await waitForClick(group, "Btn_Confirm", "Btn_Cancel", choice.value_0);
    // Read after either button, so a player who cancels can refuse the reminder too. It must come
    // before the dialog is destroyed.
    choice.value_1 = RequireChildComponent<UI::Toggle>(*group, "NoRemind/NoRemind")->isOn();
    KZUpdateUIManager::Instance().DestroyDialog(dialog.get());
}

Routine ChooseWRMUpdateStyle(ReturnTuple<WRMUpdateStyle>& style) {
    const Ref<SceneNode> dialog = openChoice(styleGroup, whetherGroup, UpdateTemplates::styleTitle);
    // Without a dialog nobody can be asked, and the game downloads by itself.
    style.value_0 = dialog ? WRMUpdateStyle::None : WRMUpdateStyle::InGame;
    if (!dialog) co_return;
    const Ref<SceneNode> group = RequireChild(*dialog, styleGroup);
    bool byStore = false;
    co_await waitForClick(group, "Btn_Type01", "Btn_Type02", byStore);
    // Btn_Type01 was passed as the first button, so a click on it makes byStore true and gives
    // PopWRM; Btn_Type02 gives InGame.
    style.value_0 = byStore ? WRMUpdateStyle::PopWRM : WRMUpdateStyle::InGame;
    KZUpdateUIManager::Instance().DestroyDialog(dialog.get());
}

} // namespace UpdateChooseBox
