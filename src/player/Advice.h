#pragma once

#include <string>

class HostApplication;

// Why the last start did not come to the scripts' StartGame, and what to do. Empty when it did.
std::string adviceOnStart(const HostApplication& game, const std::string& folder);
