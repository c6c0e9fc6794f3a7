#pragma once

#include "engine/AsyncOperation.h"
#include "util/Signal.h"

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace OmbraEngine {

enum class RuntimePlatform { Windows = 2, IOS = 8, Android = 11, Linux = 13 };
enum class NetworkReachability { None, CarrierData, LocalNetwork };
enum class UserAuthorization { Camera = 1, Microphone };
enum class ThreadPriority { Low, BelowNormal, Normal, High };

// A method of the application's Java side. Truth values are "true" and "false" here, numbers are decimal, and
// an object is what its constructor takes.
struct AndroidCall {
    static constexpr const char* activity = "android.app.Activity"; // stands for the current one

    std::string className, method;
    std::vector<std::string> arguments;
};

// The running program as the game sees it. Whoever starts the engine fills in what it knows.
struct Application {
    static TypeInfo Type;
    static constexpr std::string_view ombraVersion = "1.0.0"; // the engine's

    std::string dataPath;            // where the program is installed
    std::string streamingAssetsPath; // the files shipped with it
    std::string persistentDataPath;  // the folder that is its own to write in
    std::string temporaryCachePath;
    std::string absoluteURL; // the link that started it
    std::string assistantPipe =
        "/dev/virtpipe-common"; // the device through which the desktop assistant speaks
    std::string identifier;
    std::string version;
    RuntimePlatform platform = RuntimePlatform::Linux;
    int systemLanguage = 10; // English, among the systemLanguageNames
    NetworkReachability internetReachability = NetworkReachability::LocalNetwork;
    ThreadPriority backgroundLoadingPriority = ThreadPriority::BelowNormal;
    int targetFrameRate = -1; // as fast as the display
    bool runInBackground = false;
    bool isFocused = true;
    bool isPaused = false; // in the background
    int pauseCount = 0;    // how often it went there
    std::string clipboard;
    std::vector<UserAuthorization> granted;

    // What the device does for the game. Empty: it can't.
    std::function<bool(const std::string& path, int controlMode, int scalingMode)> playMovie;
    std::function<void(const std::string& url)> openUrl;
    std::function<bool(UserAuthorization)> askPermission;
    std::function<std::optional<std::string>(const AndroidCall&)> callAndroid; // its result, if it has one
    std::function<bool(const std::string& program, const std::string& arguments)> startProcess;

    std::function<void()> kill; // ends the process; must be set before the game ends

    void OpenURL(const std::string& url) const;
    // Where the device can't, these two log an error, and give nothing or false. A method without a result
    // gives the empty text.
    std::optional<std::string> CallAndroid(const AndroidCall& call) const;
    bool StartProcess(const std::string& program, const std::string& arguments) const;
    bool HasUserAuthorization(UserAuthorization kind) const;
    Ref<AsyncOperation> RequestUserAuthorization(UserAuthorization kind); // done when the user has answered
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
