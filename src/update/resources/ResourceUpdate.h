#pragma once

#include "update/GameUpdateManager.h"

// Brings the packages up to the version that the directory has announced, by the patcher's two stages.
namespace ResourceUpdate {

enum class ResourceUpdateRetcode : std::int32_t { NotSuccess, Success, Cancel, Fail, Retry };
using Result = ReturnTuple<ResourceUpdateRetcode>;
using View = std::shared_ptr<GameUpdateManager::IUpdateView>; // a box of the patcher may outlast the routine

// After a failure they show a box, and never end. Skipping leaves packages that open, and fetches nothing.
OmbraEngine::Routine NormalUpdateCoroutine(View view, bool bSkipResourceUpdate, Result& result);

// The preview lies over the game's own resources, so a device needs those first.
bool IsPreviewBaseResourceReady();
OmbraEngine::Routine SwitchToPreviewCoroutine(View view, Result& result);

inline std::string GetStringTableFilePath() { return "patcher/stringtable"; }

} // namespace ResourceUpdate
