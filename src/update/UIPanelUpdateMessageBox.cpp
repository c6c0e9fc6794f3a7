/*
 * Takes the window of a message box from its widgets to its end. Awake looks up the buttons, the
 * text and the animator, on which Close and the code that fills the box rely. Close takes effect
 * once: it switches the clicks off, triggers the closing animation, withdraws the message and the
 * question, and starts the routine that destroys the dialog.
 */
#include "update/UIPanelUpdateMessageBox.h"

#include "animation/UIAnimator.h"
#include "engine/ui/Canvas.h"
#include "host/scene/KZOmbraHelper.h"
#include "ui/graphics/GraphicRaycaster.h"
#include "ui/text/Text.h"
#include "update/GameUpdateManager.h"
#include "update/KZUpdateUIManager.h"

using namespace OmbraEngine;

constinit TypeInfo UIPanelUpdateMessageBox::Type{
    describe<UIPanelUpdateMessageBox, ScriptBehaviour>("UIPanelUpdateMessageBox")};

void UIPanelUpdateMessageBox::Awake() {
    const SceneNode& dialog = *sceneNode();
    Btn_OK = KZOmbraHelper::RequireChild(dialog, "Widget/BtnGroup/Btn_OK");
    Btn_Cancel = KZOmbraHelper::RequireChild(dialog, "Widget/BtnGroup/Btn_Cancel");
    Btn_Yes = KZOmbraHelper::RequireChild(dialog, "Widget/BtnGroup/Btn_Yes");
    Btn_No = KZOmbraHelper::RequireChild(dialog, "Widget/BtnGroup/Btn_No");
    Txt_Message = KZOmbraHelper::RequireChildComponent<UI::Text>(dialog, "Widget/Content/Txt_Content");
    Ani_OpenClose = KZOmbraHelper::RequireChildComponent<OmbraAssist::UIAnimator>(dialog, "");
}

void UIPanelUpdateMessageBox::Start() {
    KZOmbraHelper::RequireChildComponent<Canvas>(*sceneNode(), "")->setOverrideSorting(true);
}

void UIPanelUpdateMessageBox::Close() {
    // exchange sets the flag and returns its old value, so a second call leaves here and starts no
    // second destruction.
    if (std::exchange(m_isClosed, true)) return;
    if (auto* raycaster = sceneNode()->GetComponent<UI::GraphicRaycaster>()) raycaster->setEnabled(false);
    Ani_OpenClose->TriggerClose();
    GameUpdateManager::Instance().OnSetMessage("");
    KZUpdateUIManager::Instance().setQuestion(sceneNode(), {});
    StartRoutine(destroyAfterClosing());
}

Routine UIPanelUpdateMessageBox::destroyAfterClosing() {
    // Whoever polls IsClosed goes on without this second, since the flag was set first; only the
    // window lingers.
    co_await seconds(1);
    KZUpdateUIManager::Instance().DestroyDialog(*this);
}
