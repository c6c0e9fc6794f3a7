#pragma once

#include "update/GameUpdateManager.h"
#include "update/UIPanelUpdate.h"
#include "update/version/VersionParam.h"

// Asks the directory servers what is new. Without a mode, the preview's flag says which of them.
namespace ProgramUpdate {

// Ends with a description, however often the player has to try; never after a broken one. In development mode
// it also ends when there is nobody to ask.
OmbraEngine::Routine GetDirInfoCoroutine(GameUpdateManager::IUpdateView& view,
                                         std::optional<bool> previewMode = {});

// Tries each server twice, until one answers. DirClient::HasGotInfo says whether one did.
OmbraEngine::Routine GetDirInfoOnceCoroutine(bool verboseLog, std::optional<bool> previewMode, bool vkLog);

// The files in the folder "dir" of the assets count instead of what a server says.
void LoadDebugDirInfo(bool previewMode);
std::optional<std::string> SafeReadFileAllString(const std::string& path);

std::unique_ptr<GameUpdateManager::IUpdateView> CreateDirRefreshView(UIPanelUpdate& updatePanel);

// What the last query has found. It outlasts a restart of the game.
const VersionParam* GetVersionParam(); // null before the first description
bool IsEvaluation();
bool IsEvaluationUpdate(); // such a version is updated all the same
bool IsVeskorEnabled();
bool HasPreviewDirServer();
void forgetDirInfo(); // as at the start of the process

} // namespace ProgramUpdate
