#pragma once

#include "util/http/Request.h"

#include <cstdint>
#include <functional>
#include <memory>

namespace Http {

struct Result {
    std::optional<std::string> error;
    std::vector<std::uint8_t> body; // all of it, unless there is an error
};

// One thread that carries out any number of requests side by side, so that a slow server holds up no other.
// It also reads "file://" URLs. Its end cancels what is under way, and nobody is told.
class Client {
public:
    using Done = std::function<void(Result)>; // called on the client's thread; must not throw

    Client();
    ~Client();

    void start(Request request, Done done); // on any thread; a malformed request is an exception

private:
    struct State;
    const std::unique_ptr<State> m_state;
};

} // namespace Http
