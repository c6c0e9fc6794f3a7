#pragma once

#include "host/lua/LuaRegistryRef.h"
#include "update/GameUpdateManager.h"

namespace ResourceUpdate {

// Leaves the showing to four functions of a script. Their errors are logged; of those of `refresh`, the
// first.
class ResourceUpdateViewLua final : public GameUpdateManager::IUpdateView {
public:
    using Function = LuaInterface::LuaRegistryRef;

    // refresh(isDownloading, status, progress, totalSize). popMsgBox(message, type) gives two functions: one
    // is called in every frame for as long as it gives a number; then the other hears whether that went well,
    // and gives the number of the button.
    ResourceUpdateViewLua(Function init, Function refresh, Function popMsgBox, Function allFinish);

    void OnUIEvent(GameUpdateManager::UpdateViewEventType event) override;
    OmbraEngine::Routine PopMessageBox(std::string message, UpdateMessageBox::MessageBoxType type,
                                       UpdateMessageBox::Result* result) override;

private:
    void RefreshUI();

    const Function m_init, m_refresh, m_popMsgBox, m_allFinish;
    bool m_refreshHasFailed = false;
};

} // namespace ResourceUpdate
