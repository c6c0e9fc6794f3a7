/*
 * Finds out from the directory servers which versions there are, and keeps the outcome for the
 * whole process. GetDirInfoCoroutine empties the shared DirClient, applies the local files, and
 * runs rounds of GetDirInfoOnceCoroutine with a message box between them until there is an answer.
 * Only then does takeDescription parse it into the findings that the getters read. The single
 * round leaves its answer in the client and parses nothing, so the getters don't change with it,
 * except for HasPreviewDirServer, which comes from the local configuration.
 */
#include "update/version/DirQuery.h"

#include "engine/Engine.h"
#include "files/StreamingAssetHelper.h"
#include "host/PlatformConfig.h"
#include "net/DirClient.h"
#include "services/ToskelWrapper.h"
#include "update/UpdateHelpers.h"
#include "update/UpdateMessageBox.h"
#include "update/VeskorLog.h"
#include "update/version/PreviewServerUtility.h"
#include "util/Utf8.h"

#include <fmt/format.h>

using KORV::DirClient;
using OmbraEngine::Log;
using OmbraEngine::Routine;
using ViewEvent = GameUpdateManager::UpdateViewEventType;

namespace ProgramUpdate {
namespace {

// The version stays empty until a description has been parsed. Everything but hasPreviewDirServer
// comes from that description.
struct DirFindings {
    std::optional<VersionParam> versionParam;
    bool isEvaluation = false, isEvaluationUpdate = false, veskorEnabled = false, hasPreviewDirServer = false;
} findings;

struct DirServer {
    std::string host;
    std::int32_t port;
};

// Also notes whether there are preview servers, whichever mode is asked for, so that this is known
// before any server has answered.
std::vector<DirServer> dirServers(bool previewMode) {
    // The nodes below are mere handles into the XML document, so the element is held for as long
    // as they are used.
    const Ref<XmlElement> entry = PlatformConfig::GetUpdateEntryConfig();
    const pugi::xml_node normal = requiredChild(entry->node, "dir_server"), preview = normal.child("preview");
    findings.hasPreviewDirServer = !preview.empty();
    std::vector<DirServer> servers;
    // The preview's addresses replace the normal ones and aren't added to them. Without a preview
    // node, the preview mode uses the normal addresses.
    for (const pugi::xml_node address : (previewMode && preview ? preview : normal).children("address"))
        servers.push_back({requiredText(address, "host"), requiredNumber<std::int32_t>(address, "port")});
    return servers;
}

// Gives its connection up however it ends, unless another request has taken its place.
Routine askDirServer(DirServer server, double timeout) {
    // A destructor does the aborting because the routine can be destroyed while it waits for a
    // frame, and then nothing after the loop would run.
    const struct Asking {
        DirClient::Request request;
        ~Asking() { DirClient::GetInstance().AbortRequest(request); }
    } asking{DirClient::GetInstance().RequestInfo(server.host, server.port)};
    const OmbraEngine::Time& time = OmbraEngine::Engine::current().time;
    const double start = time.realtimeSinceStartup();
    // The answer is checked before the time, so information that is already there ends the wait
    // without a frame. The time is looked at once a frame, so the wait can overrun the timeout a
    // little.
    while (!DirClient::GetInstance().HasGotInfo() && time.realtimeSinceStartup() - start <= timeout)
        co_await OmbraEngine::nextFrame();
}

bool takeDescription() {
    const std::string region = PlatformConfig::GetSpecialRegion();
    try {
        const Ref<XmlElement> root = XmlElement::Parse(DirClient::GetInstance().GetVersion().value_or(""));
        // With a special region, the element of that name below the root is read in place of the
        // root itself.
        const pugi::xml_node version =
            region.empty() ? root->node : requiredChild(root->node, region.c_str());
        findings.versionParam = parseVersionXml(version);
        // A missing attribute reads as an empty text in pugixml, so missing and empty both mean
        // that no version is named. With evaluation_version="12", program 12 and later ones are
        // evaluations; 11 is one only if the evaluation attribute says so.
        const bool namesVersion = *version.attribute("evaluation_version").value();
        findings.isEvaluation =
            (namesVersion &&
             GetProgramCurrentVersion() >= requiredNumber<std::int32_t>(version, "evaluation_version")) ||
            saysTrue(version, "evaluation");
        findings.isEvaluationUpdate = saysTrue(version, "evaluation_update");
        findings.veskorEnabled = saysTrue(version.child("veskor"), "enable");
        // Handed over as a reference-counted element, since a bare node wouldn't keep the document
        // alive after this function.
        PlatformConfig::SetResourceUpdateConfig(
            (region.empty() ? root : root->child(region))->child("resource_update"));
        return true;
    } catch (const FormatException& failure) {
        Log::warning("version.xml has format error");
        Log::exception(failure);
        return false;
    }
}

// Reacts to the start of the query alone and ignores the other events.
class DirRefreshView final : public GameUpdateManager::IUpdateView {
public:
    explicit DirRefreshView(UIPanelUpdate& updatePanel) : m_updatePanel(&updatePanel) {}

    void OnUIEvent(ViewEvent event) override {
        if (event == ViewEvent::DirRefreshStart)
            m_updatePanel->showStatus(GameUpdateManager::GetString("checking for update"));
    }
    Routine PopMessageBox(std::string message, UpdateMessageBox::MessageBoxType type,
                          UpdateMessageBox::Result* result) override {
        return UpdateMessageBox::Pop(std::move(message), type, result);
    }

private:
    Weak<UIPanelUpdate> m_updatePanel;
};

} // namespace

// The view is used again after many frames, so it must live until the routine has ended.
Routine GetDirInfoCoroutine(GameUpdateManager::IUpdateView& view, std::optional<bool> previewMode) {
    // Settled once and passed on, so that every round asks the same servers even if the flag
    // changes meanwhile.
    const bool preview = previewMode.value_or(PreviewServerUtility::HasPreviewModeFlag());
    DirClient& client = DirClient::GetInstance();
    // Clearing has to come before the local files are loaded. The other way round it would drop
    // them, and without it an old answer would pass for a new one.
    client.ClearInfo();
    LoadDebugDirInfo(preview);
    view.OnUIEvent(ViewEvent::DirRefreshStart);
    ToskelWrapper::SetEvent(ToskelWrapper::ToskelEventItem::toskelGetDirBegin, true, "success");

    const bool hasAddress = !dirServers(preview).empty();
    // All three must hold: development mode, no address, and no version from the local files. The
    // description is then skipped, and what an earlier query found in one stays.
    const bool isPlayedAsItIs = startConfig().DevMode && !hasAddress && !client.GetVersion();
    if (!isPlayedAsItIs) {
        for (;;) {
            co_await GetDirInfoOnceCoroutine(true, preview, true);
            if (client.HasGotInfo()) break;
            if (!hasAddress)
                Log::warning(
                    "no address of a dir server is configured in config/update_entry.xml, and only a game "
                    "with DevMode=\"True\" starts without one");
            co_await UpdateMessageBox::popText("failed to check for update. click confirm to retry",
                                               UpdateMessageBox::MessageBoxType::OK);
        }
        // A broken description doesn't lead to another round, and the finish event below isn't
        // sent after it.
        if (!takeDescription()) co_await UpdateMessageBox::endWith("update server has error");
    }
    view.OnUIEvent(ViewEvent::DirRefreshFinish);
}

Routine GetDirInfoOnceCoroutine(bool verboseLog, std::optional<bool> previewMode, bool vkLog) {
    static constexpr double timeouts[] = {6, 3}; // seconds, for each try at one server
    const bool preview = previewMode.value_or(PreviewServerUtility::HasPreviewModeFlag());
    // Loaded here too, because this routine can be started without GetDirInfoCoroutine.
    LoadDebugDirInfo(preview);
    const std::vector<DirServer> servers = dirServers(preview);
    for (const DirServer& server : servers) {
        // Both tries at one server come before the next server. Two silent ones, A and B, are
        // asked as A for 6 seconds, A for 3, B for 6, B for 3, so a round takes about 18 seconds.
        for (const double timeout : timeouts) {
            if (verboseLog)
                Log::info(fmt::format("Connenting to dir server {}:{}", server.host, server.port));
            co_await askDirServer(server, timeout);
            const bool hasAnswered = DirClient::GetInstance().HasGotInfo();
            // Each try is reported, not just the last, and before the return below, so that a
            // success is reported as well.
            if (vkLog) {
                VK::Veskor::LogStepLogReport(hasAnswered ? VeskorLog::STEP_DIR_CONNECTED
                                                         : VeskorLog::STEP_DIR_CONNECT_TIMEOUT,
                                             server.host, std::to_string(server.port));
                if (hasAnswered)
                    VK::Veskor::LogPing(server.host, 5, 3000);
                else
                    VeskorLog::probeSilentHost(server.host);
            }
            if (hasAnswered) co_return;
            Log::warning("get dir info time out");
        }
    }
}

void LoadDebugDirInfo(bool previewMode) {
    // The preview has a folder of its own inside the normal one, so its files and the normal ones
    // can lie side by side.
    const std::string folder = startConfig().AssetsPath + (previewMode ? "/dir/preview/" : "/dir/");
    DirClient::GetInstance().OverrideInfo(SafeReadFileAllString(folder + "version.xml"),
                                          SafeReadFileAllString(folder + "version.txt"),
                                          SafeReadFileAllString(folder + "serverlist.xml"));
}

std::optional<std::string> SafeReadFileAllString(const std::string& path) {
    auto text = StreamingAssetHelper::TryReadAllBytes(path);
    // The file may hold any bytes, so it is made valid UTF-8 before it is used as text. A file
    // that can't be read gives no value, which differs from an empty one.
    if (text) *text = utf8::sanitise(std::move(*text));
    return text;
}

std::unique_ptr<GameUpdateManager::IUpdateView> CreateDirRefreshView(UIPanelUpdate& updatePanel) {
    return std::make_unique<DirRefreshView>(updatePanel);
}

// The pointer leads into the findings: the next description changes what it shows, and
// forgetDirInfo makes it invalid, so it shouldn't be kept.
const VersionParam* GetVersionParam() { return findings.versionParam ? &*findings.versionParam : nullptr; }
bool IsEvaluation() { return findings.isEvaluation; }
bool IsEvaluationUpdate() { return findings.isEvaluationUpdate; }
bool IsVeskorEnabled() { return findings.veskorEnabled; }
bool HasPreviewDirServer() { return findings.hasPreviewDirServer; }

void forgetDirInfo() {
    findings = {};
    // takeDescription sets this together with the findings, so the two are dropped together.
    PlatformConfig::SetResourceUpdateConfig(nullptr);
}

} // namespace ProgramUpdate
