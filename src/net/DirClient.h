#pragma once

#include "net/NetClient.h"
#include "net/ProtocolRecords.h"

namespace KORV {

// Asks a directory server for the texts that describe the current version and the game servers. Whoever asks
// looks every frame whether they have come, and gives up by himself. Texts that are handed in count instead.
class DirClient final : public NetClient {
public:
    static DirClient& GetInstance();
    using NetClient::NetClient;

    // A request takes the place of the one that runs. Aborting it does nothing once another has taken its own
    // place; else it still counts as running, until the next one or ClearInfo.
    using Request = std::uint32_t;
    Request RequestInfo(const std::string& host, std::int32_t port);
    void AbortRequest(Request request);
    bool HasGotInfo() const;

    using Text = std::optional<std::string>;
    Text GetVersion() const;
    Text GetVersionList() const;
    Text GetServerList() const;
    void OverrideInfo(Text version, Text versionList, Text serverList);
    void ClearInfo();

private:
    void OnRecvProtocol(const Ref<CommonData>& protocol) override;
    Text text(std::string_view what, std::uint32_t most, const Text& instead, Octets DirInfo::*packed,
              std::uint32_t DirInfo::*length) const;

    std::atomic<Request> m_lastRequest = 0;
    bool m_requesting = false;
    Ref<DirInfo> m_dirInfo;
    Text m_overrideVersion, m_overrideVersionList, m_overrideServerList;
};

} // namespace KORV
