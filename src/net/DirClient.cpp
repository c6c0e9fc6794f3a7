/*
 * Fetches packed texts from a directory server in one answer and unpacks them when they are asked
 * for. RequestInfo connects, OnRecvProtocol stores the answer and closes the session, and the
 * getters unpack their text anew on each call. The methods for polling, reading and overriding
 * take m_lock around the state that they share with the arriving answer.
 */
#include "net/DirClient.h"

#include "engine/Log.h"
#include "host/StopGameCleaner.h"
#include "util/Utf8.h"
#include "util/ZlibWrapper.h"

#include <fmt/format.h>

namespace KORV {

DirClient& DirClient::GetInstance() {
    static const auto instance = std::make_shared<DirClient>();
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register([] { instance->ClearInfo(); });
    return *instance;
}

DirClient::Request DirClient::RequestInfo(const std::string& host, std::int32_t port) {
    {
        // Set before connecting, so that an answer that comes at once can't have its false
        // overwritten and look unfinished.
        const std::lock_guard lock(m_lock);
        m_requesting = true;
    }
    ConnectTo(host, port);
    return ++m_lastRequest;
}

void DirClient::AbortRequest(Request request) {
    // After requests 1 and 2, aborting 1 leaves the connection of 2 alone.
    if (request == m_lastRequest) leave();
}

bool DirClient::HasGotInfo() const {
    const std::lock_guard lock(m_lock);
    // An older answer doesn't count while a request runs. Without an answer, the three overrides
    // must be there together.
    return !m_requesting &&
           (m_dirInfo || (m_overrideVersion && m_overrideVersionList && m_overrideServerList));
}

void DirClient::OnRecvProtocol(const Ref<CommonData>& protocol) {
    if (protocol->getProtocolType() != DirInfo::number) return;
    const Ref<DirInfo> answer = make<DirInfo>();
    // Read before anything changes: if this throws, m_dirInfo and m_requesting stay as they were.
    answer->unmarshal(*protocol->GetData());
    m_session->Close();
    m_dirInfo = answer;
    m_requesting = false;
}

DirClient::Text DirClient::GetVersion() const {
    return text("description", 1 << 20, m_overrideVersion, &DirInfo::version, &DirInfo::versionLength);
}
DirClient::Text DirClient::GetVersionList() const {
    return text("version list", 16 << 20, m_overrideVersionList, &DirInfo::versionList,
                &DirInfo::versionListLength);
}
DirClient::Text DirClient::GetServerList() const {
    return text("server list", 16 << 20, m_overrideServerList, &DirInfo::serverList,
                &DirInfo::serverListLength);
}

DirClient::Text DirClient::text(std::string_view what, std::uint32_t most, const Text& instead,
                                Octets DirInfo::*packed, std::uint32_t DirInfo::*length) const {
    Ref<DirInfo> answer; // never changed once it is there
    {
        const std::lock_guard lock(m_lock);
        if (instead || !m_dirInfo) return instead;
        // This reference keeps the answer alive should ClearInfo drop it meanwhile, so the slow
        // unpacking can run without the lock.
        answer = m_dirInfo;
    }
    const std::string_view data = textOf(answer.get()->*packed);
    const std::uint32_t size = answer.get()->*length;
    if (data.empty() && size == 0) return {}; // it wasn't sent
    // The announced size is held against the limit before unpacking: a description of 1048576
    // bytes may pass, one of 1048577 gives no text and an error in the log.
    Text text = size <= most ? ZlibWrapper::uncompress(data, size) : std::nullopt;
    if (text)
        text = utf8::sanitise(std::move(*text));
    else
        OmbraEngine::Log::error(fmt::format("the directory's {} is damaged or too long", what));
    return text;
}

void DirClient::OverrideInfo(Text version, Text versionList, Text serverList) {
    const std::lock_guard lock(m_lock);
    m_overrideVersion = std::move(version);
    m_overrideVersionList = std::move(versionList);
    m_overrideServerList = std::move(serverList);
}

void DirClient::ClearInfo() {
    // OverrideInfo takes m_lock itself, so it has to be finished before the lock below is taken.
    OverrideInfo({}, {}, {});
    const std::lock_guard lock(m_lock);
    m_requesting = false;
    m_dirInfo = nullptr;
}

} // namespace KORV
