/*
 * Collects log entries in a queue and hands them to a callback, oldest first, once per frame.
 * Awake starts listening, save filters and queues, and Update empties the queue as long as the
 * callback accepts. The component is found through weak references and made again if it is gone
 * while its node still lives.
 */
#include "host/log/KZDebug.h"

#include "engine/SceneNode.h"
#include "host/StopGameCleaner.h"
#include "host/log/LogFilter.h"

using OmbraEngine::Log;
using OmbraEngine::LogEntry;
using OmbraEngine::LogType;

constinit TypeInfo KZDebug::Type{describe<KZDebug, OmbraEngine::ScriptBehaviour>("KZDebug")};

namespace {

constexpr std::size_t maxSaved = 10000; // then the oldest go

Weak<OmbraEngine::SceneNode> applicationNode;
Weak<KZDebug> theDebugComponent;

} // namespace

void KZDebug::attachTo(OmbraEngine::SceneNode& application) {
    // The static makes the registration happen once, however often the component is attached.
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register(&KZDebug::ClearStaticState);
    applicationNode = &application;
    theDebugComponent = application.getOrAddComponent<KZDebug>();
}

KZDebug* KZDebug::Instance() {
    if (!theDebugComponent && applicationNode) attachTo(*applicationNode);
    return theDebugComponent.get();
}

void KZDebug::init() {
    if (!Instance()) throw InvalidOperationException("failed to initialize");
}

void KZDebug::Awake() {
    // The listener captures this, so OnDestroy must remove it before the component goes.
    m_listener = Log::received().add([this](const LogEntry& entry) { save(entry); });
}

void KZDebug::OnDestroy() { Log::received().remove(m_listener); }

void KZDebug::SetSuppressLog(bool bSuppress) {
    if (suppressElsewhere) suppressElsewhere(bSuppress);
    setIsSuppressLog(bSuppress);
}

void KZDebug::ClearStaticState() {
    for (std::atomic<bool>* on : {&debugSwitches.IsClientMove, &debugSwitches.AutoLogLuaTrace,
                                  &debugSwitches.LuaRegistryRefTrace, &debugSwitches.IsSuppressLog})
        *on = false;
}

std::string KZDebug::traced(const std::string& text) {
    return debugSwitches.AutoLogLuaTrace && addLuaTrace ? addLuaTrace(text) : text;
}

void KZDebug::save(const LogEntry& entry) {
    // Entries logged during the hand-over are skipped, or a callback that logs could keep its own
    // loop running without end.
    if (this != theDebugComponent.get() || m_handingOver || !KZOmbraHelper::PreprocessLog(entry)) return;
    // Warnings and plain logs go without their stack; for other types it is appended to the text.
    const bool withStack =
        entry.type != LogType::Warning && entry.type != LogType::Log && !entry.stackTrace.empty();
    m_saved.push_back({entry.type, traced(withStack ? entry.text + "\n" + entry.stackTrace : entry.text)});
    // One entry comes in at a time, so dropping one is enough to keep the limit.
    if (m_saved.size() > maxSaved) m_saved.pop_front();
}

void KZDebug::Update() {
    // Without a callback the entries wait in the queue.
    if (!callOnOmbraLog) return;
    m_handingOver = true;
    bool heard = true;
    while (heard && !m_saved.empty()) {
        OmbraEngine::guarded("in OnOmbraLog",
                             [&] { heard = callOnOmbraLog(m_saved.front().type, m_saved.front().text); });
        // A refused entry stays at the front and ends the loop, so the next frame offers it again
        // in the same order.
        if (heard) m_saved.pop_front();
    }
    m_handingOver = false;
}
