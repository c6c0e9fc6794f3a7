/*
 * The recorder's calls as the game knows them, all static, in two groups. Those defined in the
 * source file look at whether Init was called. Those with a body here give a fixed answer or do
 * nothing, before Init as after it, and don't warn.
 */
#pragma once

#include "util/math/Vector.h"

#include <functional>
#include <map>
#include <vector>

// The publisher's screen recorder. None is linked in: nothing is supported, permitted or recorded, and the
// handlers hear so at once. Stopping the game resets it.
class DovraScreenSDK {
public:
    // Its definition is constinit, so it is ready before any dynamic initialisation runs.
    static TypeInfo Type;
    static constexpr bool versionFlag_FixApacheHttpOnAndroid9 = true;

    // Returns true, also when called again.
    static bool Init();
    static void SetEnableLog(bool enable);

    using checkSDKFeatureHandler = std::function<void(bool recordsMoments, bool recordsManually)>;
    using checkSDKPermissionHandler = std::function<void(bool permitted)>;
    using startMomentsRecordingHandler = std::function<void(int status)>;
    using stopMomentsRcordingHandler = std::function<void(std::int64_t duration)>;
    // A later handler replaces the earlier one, and an empty one ends the answers.
    static void SetCheckSDKFeatureHandler(checkSDKFeatureHandler handler);
    static void SetCheckSDKPermissionHandler(checkSDKPermissionHandler handler);
    static void SetStartMomentsRecordingHandler(startMomentsRecordingHandler handler);
    static void SetStopMomentsRecordingHandler(stopMomentsRcordingHandler handler);

    // Before Init, these only warn.
    static void CheckSDKFeature();
    static void CheckSDKPermission();
    // The handler gets status 0 inside this call, so what it reads must be set up before.
    static void StartMomentsRecording();
    // The handler hears a duration of 0, whether or not a recording was started.
    static void StopMomentsRecording();
    static void RefreshVarnelTicket(std::string_view appId, std::string_view openId, int platform,
                                    std::string_view accessToken);
    static void SetVideoQuality(int quality);
    static void GenerateMomentsVideo(const std::vector<std::int64_t>& moments, std::string_view title,
                                     const std::map<std::string, std::string>& extraInfo);
    static void StartManualRecorder();
    static void StopManualRecorder();

    static std::int64_t GetSystemCurrentTimeMillis() { return 0; }
    static bool IsRecordingMoments() { return false; }
    static bool IsManualRecording() { return false; }
    static bool IsShowed() { return false; }
    static OmbraEngine::Vector2 GetManualRecorderPosition() { return {}; }

    static void ShowVideoListDialog() {}
    static void CloseVideoListDialog() {}
    static void SetDefaultUploadShareDialogPosition(float /*x*/, float /*y*/) {}
    // The position isn't kept: GetManualRecorderPosition() gives the same one afterwards.
    static void SetManualRecorderPosition(float /*x*/, float /*y*/) {}
    static void LockManualRecorderPosition() {}
    static void UnLockManualRecorderPosition() {}
};
