/*
 * Shows message boxes and lets routines wait for them. Show fills a box and returns while it is
 * open; a click goes through OnClickMessageBoxButton, which closes the box and then calls the
 * callback. Pop uses such a callback to store the answer and checks once a frame whether the box
 * is closed or gone. endWith shows a box without buttons and then waits for good.
 */
#include "update/UpdateMessageBox.h"

#include "ui/controls/Button.h"
#include "ui/text/Text.h"
#include "update/GameUpdateManager.h"
#include "update/KZUpdateUIManager.h"
#include "update/UpdateMsgBoxSleepControl.h"
#include "update/UpdateTemplates.h"

#include <limits>

using namespace OmbraEngine;

namespace UpdateMessageBox {

UIPanelUpdateMessageBox* Show(const std::string& message, MessageBoxType type, const Callback& callback) {
    const Ref<SceneNode> dialog = KZUpdateUIManager::Instance().CreateDialog(UpdateTemplates::messageBox);
    // The panel's Awake must have found the buttons and the text before the lines below use them.
    auto* panel = dialog->AddComponent<UIPanelUpdateMessageBox>();
    UpdateMsgBoxSleepControl::AddSleepControl(*dialog);

    // Shows or hides a button. A shown one gets a listener if there is a callback, or if the type
    // is OK, whose box must close even without one. The listener copies the callback, because Show
    // has returned by the time of a click.
    const auto offer = [&](SceneNode& button, bool isShown, MessageBoxResult result) {
        button.SetActive(isShown);
        if (isShown && (callback || type == MessageBoxType::OK))
            button.GetComponent<UI::Button>()->onClick()->AddListener(
                panel, [=] { OnClickMessageBoxButton(*panel, callback, result); });
    };
    offer(*panel->Btn_OK, type == MessageBoxType::OK || type == MessageBoxType::OK_CANCEL,
          MessageBoxResult::OK);
    offer(*panel->Btn_Cancel, type == MessageBoxType::OK_CANCEL, MessageBoxResult::CANCEL);
    offer(*panel->Btn_Yes, type == MessageBoxType::YES_NO, MessageBoxResult::YES);
    offer(*panel->Btn_No, type == MessageBoxType::YES_NO, MessageBoxResult::NO);

    panel->Txt_Message->setText(message);
    GameUpdateManager::Instance().OnSetMessage(message);
    KZUpdateUIManager::Instance().setQuestion(dialog.get(), message);
    dialog->SetActive(true);
    return panel;
}

void OnClickMessageBoxButton(UIPanelUpdateMessageBox& panel, const Callback& callback,
                             MessageBoxResult result) {
    // Closing comes first because it clears the published message. A callback that opens another
    // box would otherwise lose the message of that new box.
    panel.Close();
    if (callback) callback(result);
}

Routine Pop(std::string message, MessageBoxType type, Result* result) {
    const auto answer = std::make_shared<MessageBoxResult>(); // the box may outlive this routine
    // The weak reference turns null if the box is destroyed unanswered. The loop then ends too,
    // and the answer is still None.
    const Weak<UIPanelUpdateMessageBox> panel =
        Show(message, type, [answer](MessageBoxResult given) { *answer = given; });
    while (panel && !panel->IsClosed()) co_await nextFrame();
    if (result) result->value_0 = *answer;
}

Routine popText(std::string_view origin, MessageBoxType type, Result* result) {
    return Pop(GameUpdateManager::GetString(origin), type, result);
}

Routine endWith(std::string_view origin) {
    Show(GameUpdateManager::GetString(origin), MessageBoxType::None);
    return waitForever();
}

Routine waitForever() { co_await seconds(std::numeric_limits<float>::max()); }

} // namespace UpdateMessageBox
