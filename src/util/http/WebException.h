#pragma once

#include "util/Exceptions.h"

namespace Http {

// Why a request failed. The numbers go into reports.
enum class Failure {
    NameResolution = 1,
    Connect = 2,
    Receive = 3,
    Send = 4,
    Canceled = 6,
    ErrorStatus = 7, // an HTTP status that is no success
    ConnectionClosed = 8,
    Trust = 9,
    SecureChannel = 10,
    ProtocolViolation = 11,
    Timeout = 14,
    ProxyNameResolution = 15,
    Unknown = 16,
};

struct WebException : HostException {
    WebException(Failure why, std::string_view message, int serverStatus = 0)
        : HostException("WebException", message), failure(why), status(serverStatus) {}

    Failure failure;
    int status; // that the server refused it with; else 0
};

struct UriFormatException : HostException {
    explicit UriFormatException(std::string_view message) : HostException("UriFormatException", message) {}
};

} // namespace Http
