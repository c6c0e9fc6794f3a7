/*
 * Turns the update's events into text and progress on the panel, reading the patcher's present
 * state on each refresh because an event carries no data of its own.
 */
#include "update/resources/ResourceUpdateView.h"

#include "update/UpdateMessageBox.h"
#include "update/resources/Patcher.h"

using PatcherSpace::Patcher;

namespace ResourceUpdate {

void ResourceUpdateView::OnUIEvent(GameUpdateManager::UpdateViewEventType event) {
    using enum GameUpdateManager::UpdateViewEventType;
    if (event == Init) InitUI();
    if (event == DirRefreshStart)
        m_updatePanel->showStatus(GameUpdateManager::GetString("checking for update"));
    // The end of the directory query redraws as well, so that the patcher's text takes the place
    // of the one set at its start.
    if (event == Refresh || event == DirRefreshFinish) RefreshUI();
}

OmbraEngine::Routine ResourceUpdateView::PopMessageBox(std::string message,
                                                       UpdateMessageBox::MessageBoxType type,
                                                       UpdateMessageBox::Result* result) {
    return UpdateMessageBox::Pop(std::move(message), type, result);
}

void ResourceUpdateView::InitUI() {
    m_updatePanel->showStatus("");
    m_updatePanel->showProgress(0);
    m_updatePanel->sceneNode()->SetActive(true);
}

void ResourceUpdateView::RefreshUI() {
    const Patcher& patcher = Patcher::instance();
    const bool downloads = patcher.getUpdateStage() == Patcher::UpdateStage::Update;
    m_updatePanel->showStatus(patcher.getStatusText());
    // The progress is passed on in every stage, but the size only in the Update stage; in the
    // others the panel gets 0 for it.
    m_updatePanel->showShareOf(patcher.getTotalProgress(), downloads ? patcher.getUpdateTotalSize() : 0);
}

} // namespace ResourceUpdate
