#pragma once

#include "util/http/ContentRange.h"
#include "util/http/Request.h"
#include "util/http/WebException.h"

#include <chrono>
#include <cstdint>
#include <memory>
#include <stop_token>

namespace Http {

// The answer of an HTTP or FTP server, its body read piece by piece on the caller's thread. What fails is a
// WebException: also a body that stands still for 300 seconds, and a stop.
class Response {
public:
    // Returns when the headers are there, for which the server has `timeout`.
    Response(Request request, std::chrono::milliseconds timeout, std::stop_token stop = {});
    ~Response();

    bool isHttp() const;
    int status() const;
    std::int64_t contentLength() const;         // -1 when the server doesn't say
    std::string header(const char* name) const; // empty without one
    std::optional<ContentRange> part() const;   // of a 206
    std::string serverAddress() const;

    std::string_view read(std::size_t most); // lasts until the next one; empty only at the end

private:
    struct State;
    const std::unique_ptr<State> m_state;
};

} // namespace Http
