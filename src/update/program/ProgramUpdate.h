#pragma once

#include "update/UIPanelUpdate.h"
#include "update/UpdateTypes.h"
#include "update/version/VersionParam.h"

// Offers a newer program, or demands it, and gets it in the way that the description names. Where the new
// program is to take this one's place, or that has failed, these routines show a box and never end.
namespace ProgramUpdate {

OmbraEngine::Routine UpdateCoroutine(UIPanelUpdate& updatePanel, bool bSkipUpdate, Result& result);
OmbraEngine::Routine UpdateProgram(const VersionParam& versionParam, UIPanelUpdate& updatePanel,
                                   Result& result);
OmbraEngine::Routine InstallCoroutine(const VersionParam& versionParam, UIPanelUpdate& updatePanel,
                                      Result& result);
bool OpenUrl(const std::string& url); // false, with an error in the log, where nothing opens it

// The newest version that the player wants no reminder of; -1 without one. Neither minds a failure of the
// disk.
std::int32_t GetIgnoredProgramVersion();
void SetIgnoredProgramVersion(std::int32_t value);

// Whether that text could be fetched, and the text.
OmbraEngine::Routine GetProgramVersionByUrl(std::string url, ReturnTuple<bool, std::string>& result);

} // namespace ProgramUpdate
