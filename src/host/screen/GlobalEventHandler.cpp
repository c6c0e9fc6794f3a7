#include "host/screen/GlobalEventHandler.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"

constinit TypeInfo GlobalEventHandler::Type{
    describe<GlobalEventHandler, OmbraEngine::ScriptBehaviour>("GlobalEventHandler")};

namespace {

template <class... Args> void tell(Signal<Args...>& signal, Args... args) {
    signal.each(
        [&](auto& callback) { OmbraEngine::guarded("in a screen event", [&] { callback(args...); }); });
}

} // namespace

GlobalEventHandler* GlobalEventHandler::Instance() {
    static Weak<GlobalEventHandler> instance;
    if (!instance)
        instance = OmbraEngine::SceneNode::Create("GlobalEventHandler")->AddComponent<GlobalEventHandler>();
    return instance.get();
}

void GlobalEventHandler::ForceUpdate(const std::string& reason) {
    tell(OnForceUpdate);
    OmbraEngine::Log::info("EditorForceUpdate: " + reason);
}

void GlobalEventHandler::Awake() {
    const OmbraEngine::Screen& screen = OmbraEngine::Engine::current().screen;
    m_screenWidth = screen.width;
    m_screenHeight = screen.height;
    m_screenOrientation = screen.orientation;
}

void GlobalEventHandler::Update() {
    const OmbraEngine::Screen screen = OmbraEngine::Engine::current().screen;
    const int width = std::exchange(m_screenWidth, screen.width);
    const int height = std::exchange(m_screenHeight, screen.height);
    const int orientation = std::exchange(m_screenOrientation, screen.orientation);
    if (width != screen.width || height != screen.height)
        tell(OnScreenResolutionChange, width, height, screen.width, screen.height);
    if (orientation != screen.orientation) tell(OnScreenOrientationChange, orientation, screen.orientation);
}
