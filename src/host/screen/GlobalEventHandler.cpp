/*
 * Compares the screen with the values kept from the frame before and tells the listeners what
 * differs. Awake takes the first values, so the initial -1 is not reported as an old size.
 * Instance gets the component from SoleComponent, which makes it at the first use.
 */
#include "host/screen/GlobalEventHandler.h"

#include "engine/Engine.h"
#include "host/scene/SoleComponent.h"

constinit TypeInfo GlobalEventHandler::Type{
    describe<GlobalEventHandler, OmbraEngine::ScriptBehaviour>("GlobalEventHandler")};

namespace {

// Each callback has a guard of its own, so that one that fails does not keep the later ones from
// being called.
template <class... Args> void tell(Signal<Args...>& signal, Args... args) {
    signal.each(
        [&](auto& callback) { OmbraEngine::guarded("in a screen event", [&] { callback(args...); }); });
}

} // namespace

GlobalEventHandler* GlobalEventHandler::Instance() { return &SoleComponent<GlobalEventHandler>::get(); }

void GlobalEventHandler::ForceUpdate(const std::string& reason) {
    tell(OnForceUpdate);
    OmbraEngine::Log::info("EditorForceUpdate: " + reason);
}

void GlobalEventHandler::Awake() {
    DontDestroyOnLoad(this);
    const OmbraEngine::Screen& screen = OmbraEngine::Engine::current().screen;
    m_screenWidth = screen.width;
    m_screenHeight = screen.height;
    m_screenOrientation = static_cast<int>(screen.orientation);
}

void GlobalEventHandler::Update() {
    const OmbraEngine::Screen& screen = OmbraEngine::Engine::current().screen;
    const int newWidth = screen.width, newHeight = screen.height; // a listener may change the screen again
    const int newOrientation = static_cast<int>(screen.orientation);
    // The new values are stored before a listener runs, so a change that a listener makes shows up
    // as a difference in the next frame.
    const int width = std::exchange(m_screenWidth, newWidth);
    const int height = std::exchange(m_screenHeight, newHeight);
    const int orientation = std::exchange(m_screenOrientation, newOrientation);
    if (width != newWidth || height != newHeight)
        tell(OnScreenResolutionChange, width, height, newWidth, newHeight);
    if (orientation != newOrientation) tell(OnScreenOrientationChange, orientation, newOrientation);
}
