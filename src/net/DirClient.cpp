#include "net/DirClient.h"

#include "host/StopGameCleaner.h"
#include "util/Utf8.h"
#include "util/ZlibWrapper.h"

namespace KORV {

DirClient& DirClient::GetInstance() {
    static const auto instance = std::make_shared<DirClient>();
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register([] { instance->ClearInfo(); });
    return *instance;
}

DirClient::Request DirClient::RequestInfo(const std::string& host, std::int32_t port) {
    {
        const std::lock_guard lock(m_lock);
        m_requesting = true;
    }
    ConnectTo(host, port);
    return ++m_lastRequest;
}

void DirClient::AbortRequest(Request request) {
    if (request == m_lastRequest) leave();
}

bool DirClient::HasGotInfo() const {
    const std::lock_guard lock(m_lock);
    return !m_requesting &&
           (m_dirInfo || (m_overrideVersion && m_overrideVersionList && m_overrideServerList));
}

void DirClient::OnRecvProtocol(const Ref<CommonData>& protocol) {
    if (protocol->getProtocolType() != DirInfo::number) return;
    const Ref<DirInfo> answer = make<DirInfo>();
    answer->unmarshal(*protocol->GetData());
    m_session->Close();
    m_dirInfo = answer;
    m_requesting = false;
}

DirClient::Text DirClient::GetVersion() const {
    return text(m_overrideVersion, &DirInfo::version, &DirInfo::versionLength);
}
DirClient::Text DirClient::GetVersionList() const {
    return text(m_overrideVersionList, &DirInfo::versionList, &DirInfo::versionListLength);
}
DirClient::Text DirClient::GetServerList() const {
    return text(m_overrideServerList, &DirInfo::serverList, &DirInfo::serverListLength);
}

DirClient::Text DirClient::text(const Text& instead, Octets DirInfo::*packed,
                                std::uint32_t DirInfo::*length) const {
    const std::lock_guard lock(m_lock);
    if (instead || !m_dirInfo) return instead;
    const std::string_view data = textOf(m_dirInfo.get()->*packed);
    const std::uint32_t size = m_dirInfo.get()->*length;
    if (size / 1032 > data.size()) return {}; // more than zlib can pack into so few bytes
    Text text = ZlibWrapper::uncompress(data, static_cast<std::int32_t>(size)); // none has 2 GB
    if (text) text = utf8::sanitise(std::move(*text));
    return text;
}

void DirClient::OverrideInfo(Text version, Text versionList, Text serverList) {
    const std::lock_guard lock(m_lock);
    m_overrideVersion = std::move(version);
    m_overrideVersionList = std::move(versionList);
    m_overrideServerList = std::move(serverList);
}

void DirClient::ClearInfo() {
    OverrideInfo({}, {}, {});
    const std::lock_guard lock(m_lock);
    m_requesting = false;
    m_dirInfo = nullptr;
}

} // namespace KORV
