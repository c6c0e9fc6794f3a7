#include "util/http/Response.h"

#include "util/http/Transfer.h"

#include <algorithm>

namespace Http {

using std::chrono::milliseconds;
using std::chrono::steady_clock;

struct Response::State {
    State(Request request, std::stop_token token)
        : transfer(std::move(request), "ftp"), stop(std::move(token)) {
        transfer.join(multi.get());
    }

    // Lets the transfer go on until it has what is wanted, or has ended.
    void runUntil(auto isThere, steady_clock::time_point deadline = steady_clock::time_point::max()) {
        const std::stop_callback wake(stop, [this] { curl_multi_wakeup(multi.get()); });
        while (!isThere() && !result) {
            if (stop.stop_requested()) throw WebException(Failure::Canceled, "The request was canceled");
            step();
            if (isThere() || result) return;
            const auto left = std::chrono::ceil<milliseconds>(deadline - steady_clock::now()).count();
            if (left <= 0) throw WebException(Failure::Timeout, "The request timed out");
            curl_multi_poll(multi.get(), nullptr, 0, static_cast<int>(std::min<std::int64_t>(left, 1000)),
                            nullptr);
        }
    }

    void step() {
        int count = 0;
        if (const CURLMcode failure = curl_multi_perform(multi.get(), &count); failure != CURLM_OK)
            throw WebException(Failure::Unknown, curl_multi_strerror(failure));
        if (const CURLMsg* end = curl_multi_info_read(multi.get(), &count)) result = end->data.result;
    }

    // How the transfer ended counts only when all that came before has been read.
    void throwIfFailed(bool isAllRead) const {
        if (const auto failure = transfer.judge(isAllRead ? result : std::nullopt)) throw *failure;
    }

    const Multi multi = makeMulti();
    Transfer transfer;
    const std::stop_token stop;
    std::optional<CURLcode> result;
    std::size_t taken = 0; // of what the transfer holds
};

Response::Response(Request request, milliseconds timeout, std::stop_token stop)
    : m_state(std::make_unique<State>(std::move(request), std::move(stop))) {
    const bool& hasAnswer = m_state->transfer.hasAnswer;
    m_state->runUntil([&] { return hasAnswer; }, steady_clock::now() + timeout);
    m_state->throwIfFailed(!hasAnswer);
}

Response::~Response() = default;

bool Response::isHttp() const { return m_state->transfer.isHttp(); }
int Response::status() const { return m_state->transfer.status(); }
std::int64_t Response::contentLength() const { return m_state->transfer.contentLength(); }
std::string Response::header(const char* name) const { return m_state->transfer.header(name); }
std::optional<ContentRange> Response::part() const { return m_state->transfer.part(); }

std::string Response::serverAddress() const {
    const char* address = nullptr;
    curl_easy_getinfo(m_state->transfer.handle(), CURLINFO_PRIMARY_IP, &address);
    return address ? address : "";
}

std::string_view Response::read(std::size_t most, Deadline deadline) {
    std::vector<std::uint8_t>& received = m_state->transfer.received;
    std::size_t& taken = m_state->taken;
    if (taken == received.size()) {
        received.clear();
        taken = 0;
        m_state->runUntil([&] { return !received.empty(); }, deadline);
        m_state->throwIfFailed(received.empty());
    }
    const std::string_view piece(reinterpret_cast<const char*>(received.data()) + taken,
                                 std::min(most, received.size() - taken));
    taken += piece.size();
    return piece;
}

} // namespace Http
