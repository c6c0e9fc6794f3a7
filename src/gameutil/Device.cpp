/*
 * Gives scripts the soft keyboard, the settings of the shake detector and a fixed answer about
 * resizing. The three keyboard functions differ in method name and flags, and share callSoftInput,
 * which logs the method and passes the call to the application.
 */
#include "engine/Engine.h"
#include "gameutil/GameUtil.h"
#include "host/input/ShakeDetector.h"

using namespace LuaInterface;

namespace GameUtil {

namespace {

void callSoftInput(const std::string& method, std::initializer_list<int> flags) {
    OmbraEngine::Log::info("android " + method);
    OmbraEngine::AndroidCall call{"com.tarsin.QXUtility.QXUtility", method, {}};
    // The call carries its arguments as text, in the order of the flags, so toggling with 2 and 0
    // sends "2", "0".
    for (const int each : flags) call.arguments.push_back(std::to_string(each));
    // Nothing is returned, so a script can't tell from this whether the keyboard moved.
    OmbraEngine::Engine::current().application.CallAndroid(call);
}

void ShowSoftInput(int flags) { callSoftInput("showSoftInput", {flags}); }
void HideSoftInput(int flags) { callSoftInput("hideSoftInput", {flags}); }
void ToggleSoftInput(int showFlags, int hideFlags) {
    callSoftInput("toggleSoftInput", {showFlags, hideFlags});
}

void SetShakeDetectorParam(Unchecked<float> acceleration, Unchecked<float> time, Unchecked<float> interval) {
    ShakeDetector::SetParam(acceleration, time, interval);
}

bool SetWindowResizability() { return false; } // no window can be resized

} // namespace

Family deviceFunctions() {
    static constexpr Function all[]{
        entry<&ShowSoftInput>("ShowSoftInput"),
        entry<&HideSoftInput>("HideSoftInput"),
        entry<&ToggleSoftInput>("ToggleSoftInput"),
        entry<&SetShakeDetectorParam>("SetShakeDetectorParam"),
        entry<&SetWindowResizability>("SetWindowResizability"),
    };
    return all;
}

} // namespace GameUtil
