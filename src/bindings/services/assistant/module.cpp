/*
 * Offers Lua the desktop assistant's helper checks, its input object and a small message record.
 * Scripts reach the input object through the static Instance property and then call methods on it
 * for keys, mouse, cursor and messages. Mouse positions take a detour through an adapter that
 * widens them to three dimensions, while the other entries bind members directly. The three tables
 * are joined in one module that is built on first request.
 */
#include "bindings/services/assistant/module.h"

#include "host/lua/Class.h"
#include "services/assistant/VqGameAssistantHelper.h"
#include "services/assistant/VqGameAssistantInput.h"

using namespace LuaInterface;
using namespace VQGameAssistant;

namespace Bindings {

namespace {

using Assistant = VqGameAssistantInput;

// Turns a two-dimensional position getter into one that gives a Vector3. The getter is a template
// argument, so one body serves both the plain and the raw position.
template <auto Position> Vector3 mouseInSpace(const Assistant& assistant) {
    // The getter is called once and its result kept, so x and y come from the same reading.
    const Vector2 position = (assistant.*Position)();
    // Depth is fixed at zero: (120, 45) reaches the script as (120, 45, 0).
    return {position.x, position.y, 0};
}

// These entries are registered as functions, so scripts call them without a helper object.
ClassTable assistantHelper() {
    using Helper = VqGameAssistantHelper;
    return Class<Helper>()
        .function<&Helper::IsRunningInAssistant>("IsRunningInAssistant")
        .function<&Helper::IsCustomizedVersion>("IsCustomizedVersion")
        .function<&Helper::IsRunAsNormalVersion>("IsRunAsNormalVersion")
        .function<&Helper::IsRunningCustomizedVersionInAssistant>("IsRunningCustomizedVersionInAssistant");
}

ClassTable assistantInput() {
    // Instance and IsActive have no setter here, whereas the three static fields are bound as
    // plain data members. GetMouseScrollDelta is bound directly and keeps its own return type,
    // unlike the two mouse positions.
    return Class<Assistant>()
        .property<&Assistant::IsActive>("IsActive")
        .staticProperty<&Assistant::Instance>("Instance")
        .staticField<&Assistant::MouseTouchDistanceThreshold>("MouseTouchDistanceThreshold")
        .staticField<&Assistant::RecentTouchFrameCount>("RecentTouchFrameCount")
        .staticField<&Assistant::LoseFocusResetKeyStateMask>("LoseFocusResetKeyStateMask")
        .method<&Assistant::Start>("Start")
        .method<&Assistant::Stop>("Stop")
        .method<&Assistant::RegisterNewMessageType>("RegisterNewMessageType")
        .method<&Assistant::EnableMessageHandlerForLua>("EnableMessageHandlerForLua")
        .method<&Assistant::ProcessInputEveryFrame>("ProcessInputEveryFrame")
        .method<&Assistant::ProcessUITouchEveryFrame>("ProcessUITouchEveryFrame")
        .method<&Assistant::SendMessage>("SendMessage")
        .method<&Assistant::SendRawMessage>("SendRawMessage")
        .method<&Assistant::ShowCursor>("ShowCursor")
        .method<&Assistant::SetCursorPos>("SetCursorPos")
        .method<&Assistant::OnApplicationPause>("OnApplicationPause")
        .method<&Assistant::GetAnyKey>("GetAnyKey")
        .method<&Assistant::GetAnyKeyDown>("GetAnyKeyDown")
        .method<&Assistant::GetKey>("GetKey")
        .method<&Assistant::GetKeyDown>("GetKeyDown")
        .method<&Assistant::GetKeyUp>("GetKeyUp")
        .method<&Assistant::GetMouseButton>("GetMouseButton")
        .method<&Assistant::GetMouseButtonDown>("GetMouseButtonDown")
        .method<&Assistant::GetMouseButtonUp>("GetMouseButtonUp")
        .method<&mouseInSpace<&Assistant::GetMousePosition>>("GetMousePosition")
        .method<&mouseInSpace<&Assistant::GetMousePositionRaw>>("GetMousePositionRaw")
        .method<&Assistant::GetMouseScrollDelta>("GetMouseScrollDelta")
        .method<&Assistant::GetPerformanceData>("GetPerformanceData")
        .method<&Assistant::ResetKeyStates>("ResetKeyStates");
}

ClassTable sentMessage() {
    // The constructor takes no arguments, so a script that makes a message fills in type, arg1 and
    // arg2 afterwards.
    return Class<SentMessage>()
        .reflectOnly()
        .field<&SentMessage::type>("type")
        .field<&SentMessage::arg1>("arg1")
        .field<&SentMessage::arg2>("arg2")
        .constructor<>();
}

} // namespace

const Module& servicesAssistantModule() {
    // A local static is initialised once, even when threads race for it, and the returned
    // reference stays good until the program shuts down.
    static const Module module{
        .classes{
            assistantHelper(),
            assistantInput(),
            sentMessage(),
        },
    };
    return module;
}

} // namespace Bindings
