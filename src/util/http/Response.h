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
// WebException: also a body that stands still, and a stop.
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

    // The piece lasts until the next one, and is empty only at the end. No more is waited for after the
    // deadline.
    using Deadline = std::chrono::steady_clock::time_point;
    std::string_view read(std::size_t most,
                          Deadline deadline = Deadline::clock::now() + std::chrono::seconds(30));

private:
    struct State;
    const std::unique_ptr<State> m_state;
};

} // namespace Http
