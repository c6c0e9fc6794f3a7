#pragma once

#include "net/Protocol.h"

namespace KORV {

// The protocols whose fields the host itself reads or writes.

struct Challenge : Record<Challenge, PROTOCOL_CHALLENGE> { // a game server's first word
    Octets nonce;
    std::uint32_t version = 0;
    Octets res_version;
    Octets edition;
    std::int8_t algo = 0; // with NoCompress the server sends plain protocols all along
    std::uint32_t server_time = 0;
    auto fields() { return std::tie(nonce, version, res_version, edition, algo, server_time); }

    static constexpr std::int8_t NoCompress = 0x10;
};

struct Response : Record<Response, 3> {
    Octets identity;
    std::int32_t userid = 0;
    std::int8_t algo = 0;
    Octets response;
    Octets device_info;
    auto fields() { return std::tie(identity, userid, algo, response, device_info); }
};

struct KeyExchange : Record<KeyExchange, PROTOCOL_KEYEXCHANGE> {
    Octets nonce;
    auto fields() { return std::tie(nonce); }
};

struct KeepAlive : Record<KeepAlive, PROTOCOL_KEEPALIVE> {
    std::int8_t code = 0;
    auto fields() { return std::tie(code); }
};

struct GameDataSend : Record<GameDataSend, PROTOCOL_GAMEDATASEND> {
    Octets data; // one game command
    auto fields() { return std::tie(data); }
};

struct MarshalData : Record<MarshalData, PROTOCOL_MARSHALDATA> {
    Octets data; // the frame of another protocol
    std::uint32_t localsid = 0;
    auto fields() { return std::tie(data, localsid); }
};

struct GetClientData : Record<GetClientData, 162> {
    std::int64_t roleid = 0;
    std::uint32_t localsid = 0;
    auto fields() { return std::tie(roleid, localsid); }
};

struct DirInfo : Record<DirInfo, 7101> { // texts packed by zlib, and their lengths
    Octets serverList, version, versionList;
    std::uint32_t serverListLength = 0, versionLength = 0, versionListLength = 0;
    auto fields() {
        return std::tie(serverList, version, versionList, serverListLength, versionLength, versionListLength);
    }
};

} // namespace KORV
