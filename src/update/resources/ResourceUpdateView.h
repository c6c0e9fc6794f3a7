/*
 * Connects the update's events and message boxes to one panel, through a view that is created
 * shared so that whoever still needs it can keep it.
 */
#pragma once

#include "update/UIPanelUpdate.h"
#include "update/resources/ResourceUpdate.h"

namespace ResourceUpdate {

// Shows the patcher's work on the update's own panel.
class ResourceUpdateView final : public GameUpdateManager::IUpdateView {
public:
    explicit ResourceUpdateView(UIPanelUpdate& updatePanel) : m_updatePanel(&updatePanel) {}

    void OnUIEvent(GameUpdateManager::UpdateViewEventType event) override;
    OmbraEngine::Routine PopMessageBox(std::string message, UpdateMessageBox::MessageBoxType type,
                                       UpdateMessageBox::Result* result) override;

private:
    void InitUI();
    void RefreshUI();

    // Held without owning it, since a shared view may be kept longer than the routine that it was
    // made for.
    Weak<UIPanelUpdate> m_updatePanel;
};

inline View CreateResourceUpdateView(UIPanelUpdate& updatePanel) {
    return std::make_shared<ResourceUpdateView>(updatePanel);
}

} // namespace ResourceUpdate
