#pragma once

#include <optional>
#include <string>

class HostApplication;

// What a dialog says that the start waits for. Nobody here could answer it.
std::optional<std::string> questionOfStart(const HostApplication& game);

// Why the last start did not come to the scripts' StartGame, and what to do. Empty when it did.
std::string adviceOnStart(const HostApplication& game, const std::string& folder);
