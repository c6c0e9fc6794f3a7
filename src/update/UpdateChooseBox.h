#pragma once

#include "engine/Routine.h"
#include "util/ReturnTuple.h"

#include <string>

// The two choices of a program update. Each ends at the click.
namespace UpdateChooseBox {

// Whether to update, and whether the player wants no reminder of this version.
OmbraEngine::Routine ChooseWhetherUpdate(std::string title, std::string content,
                                         ReturnTuple<bool, bool>& choice);

enum class WRMUpdateStyle { None, InGame, PopWRM }; // who downloads: the game, or the store's application
OmbraEngine::Routine ChooseWRMUpdateStyle(ReturnTuple<WRMUpdateStyle>& style);

} // namespace UpdateChooseBox
