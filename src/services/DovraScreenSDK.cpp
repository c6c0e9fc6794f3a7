/*
 * Answers the game's calls to a screen recorder with a refusal. The setters keep one handler for
 * each kind of question, and the four calls that have a handler go through answerNo, which calls
 * it before it returns. The other calls on the recorder end in checkRecorder, for the sake of its
 * warning. Init has to come before the calls, but handlers may be set earlier.
 */
#include "services/DovraScreenSDK.h"

#include "engine/Log.h"
#include "host/GamePart.h"

constinit TypeInfo DovraScreenSDK::Type{describeStatic("DovraScreenSDK")};

namespace {

struct ScreenRecorder {
    bool isInited = false, logs = true;
    DovraScreenSDK::checkSDKFeatureHandler onFeature;
    DovraScreenSDK::checkSDKPermissionHandler onPermission;
    DovraScreenSDK::startMomentsRecordingHandler onStart;
    DovraScreenSDK::stopMomentsRcordingHandler onStop;
};

// Looked up at each use and not kept, as stopping the game resets it.
ScreenRecorder& recorder() { return gamePart<ScreenRecorder>(); }

// SetEnableLog(false) silences the warning, but the result is still false before Init.
bool checkRecorder() {
    if (!recorder().isInited && recorder().logs) OmbraEngine::Log::warning("Quell DovraSDK is not init now!");
    return recorder().isInited;
}

// With false or 0 for everything. By value: a handler may replace itself.
template <class... A> void answerNo(std::function<void(A...)> handler) {
    // checkRecorder stands first, so that it warns without a handler too. An empty std::function
    // would throw if called. For two bools, A{}... gives (false, false).
    if (checkRecorder() && handler) handler(A{}...);
}

} // namespace

// Handlers that were set before stay.
bool DovraScreenSDK::Init() { return recorder().isInited = true; }
void DovraScreenSDK::SetEnableLog(bool enable) { recorder().logs = enable; }

void DovraScreenSDK::SetCheckSDKFeatureHandler(checkSDKFeatureHandler handler) {
    recorder().onFeature = std::move(handler);
}
void DovraScreenSDK::SetCheckSDKPermissionHandler(checkSDKPermissionHandler handler) {
    recorder().onPermission = std::move(handler);
}
void DovraScreenSDK::SetStartMomentsRecordingHandler(startMomentsRecordingHandler handler) {
    recorder().onStart = std::move(handler);
}
void DovraScreenSDK::SetStopMomentsRecordingHandler(stopMomentsRcordingHandler handler) {
    recorder().onStop = std::move(handler);
}

void DovraScreenSDK::CheckSDKFeature() { answerNo(recorder().onFeature); }
void DovraScreenSDK::CheckSDKPermission() { answerNo(recorder().onPermission); }
void DovraScreenSDK::StartMomentsRecording() { answerNo(recorder().onStart); }
void DovraScreenSDK::StopMomentsRecording() { answerNo(recorder().onStop); }

void DovraScreenSDK::RefreshVarnelTicket(std::string_view, std::string_view, int, std::string_view) {
    checkRecorder();
}
void DovraScreenSDK::SetVideoQuality(int) { checkRecorder(); }
void DovraScreenSDK::GenerateMomentsVideo(const std::vector<std::int64_t>&, std::string_view,
                                          const std::map<std::string, std::string>&) {
    checkRecorder();
}
void DovraScreenSDK::StartManualRecorder() { checkRecorder(); }
void DovraScreenSDK::StopManualRecorder() { checkRecorder(); }
