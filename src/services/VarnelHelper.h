#pragma once

#include <string>

// The channel through which the game was installed. It comes from a shipped file, and is kept in the
// application's own folder, so that it outlasts an update from another channel. What fails is logged, and
// gives the empty text.
class VarnelHelper {
public:
    static void PreUpdateInit();
    static void InitChannelID();
    static void InitExternalChannelFlag(); // copies a shipped flag into the application's folder
    static std::string GetInstallChannelID();

    static std::string LoadOriginalChannelID();
    static std::string LoadChannelIDFromConfig(); // only one that this application saved on this device
    static void SaveChannelIDToConfig(const std::string& channel);
    static std::string MakeChannelIDChecksum(const std::string& channel);
};
