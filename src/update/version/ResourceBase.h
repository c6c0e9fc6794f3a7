#pragma once

#include "host/StartConfig.h"

// The packages that lie below those of the updates: the shipped ones, or a newer copy that an earlier program
// has left in the assets folder. The prologue has its own; where it isn't said which is meant, the one being
// played is.
namespace ProgramUpdate {

inline constexpr const char* resBaseVersionFile = "res_base_version.xml";

// 0 for a base that isn't there, and, with an error in the log, for one whose version can't be read.
std::int32_t LoadResBaseVersion(ResBaseType resBaseType, std::optional<bool> bUsePrologueRes = {});
std::int32_t LoadResBaseVersionContent(std::string_view content);

// Chooses the newer of the two, and deletes a copy that is outdated or was never finished.
void InitResBasePath();
void CheckInitResourceBasePath(); // unless this game has done so

std::string GetActiveResBasePath(std::optional<bool> bUsePrologueRes = {});
std::int32_t GetActiveResBaseVersion(std::optional<bool> bUsePrologueRes = {});
bool IsActiveResBaseCertain(std::optional<bool> bUsePrologueRes = {}); // every version could be read

} // namespace ProgramUpdate
