#pragma once

#include "util/Signal.h"

#include <array>
#include <functional>
#include <string>

namespace OmbraEngine {

// The running program as the game sees it. Whoever starts the engine fills in what it knows.
struct Application {
    std::string dataPath;            // where the program is installed
    std::string streamingAssetsPath; // the files shipped with it
    std::string persistentDataPath;  // the folder that is its own to write in
    std::string temporaryCachePath;
    std::string identifier;
    std::string version;
    int platform = 13;            // the engine's number for Linux
    int systemLanguage = 10;      // and for English
    int internetReachability = 2; // 0 none, 1 carrier, 2 local network
    int targetFrameRate = -1;     // as fast as the display
    bool runInBackground = false;
    bool isFocused = true;
    bool isPaused = false; // in the background
    int pauseCount = 0;    // how often it went there

    // Plays a film on the device. Empty: it can't.
    std::function<bool(const std::string& path, int controlMode, int scalingMode)> playMovie;

    std::function<void()> kill; // ends the process; must be set before the game ends
};

struct Screen {
    int width = 1280, height = 720;
    int orientation = 3;   // landscape
    int sleepTimeout = -2; // as the system has it; -1 never
    float dpi = 96;
};

// The names of the 32 layers, as the project has them. An empty name is free.
struct LayerTable {
    std::array<std::string, 32> names{"Default",
                                      "TransparentFX",
                                      "Ignore Raycast",
                                      "",
                                      "Water",
                                      "UI",
                                      "",
                                      "",
                                      "Terrain",
                                      "Building",
                                      "Player",
                                      "NPC",
                                      "NPCBlocking",
                                      "Matter",
                                      "Small Building",
                                      "FX",
                                      "FXCG",
                                      "HostPlayer",
                                      "UI_Forever",
                                      "UI_Model_1",
                                      "MineBlocking",
                                      "FarBuilding",
                                      "LakeRiver",
                                      "FenceBlocking",
                                      "",
                                      "",
                                      "",
                                      "",
                                      "PateTextCG",
                                      "UICG",
                                      "PateText",
                                      "Invisible"};

    int NameToLayer(std::string_view name) const; // -1 when no layer has it
};

} // namespace OmbraEngine
