#include "services/storage/Request.h"

#include "engine/Engine.h"
#include "engine/WWW.h"
#include "host/tasks/MainThreadTask.h"
#include "util/Utf8.h"
#include "util/http/Client.h"
#include "util/http/Response.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

namespace Nimbrel::QuvApi::Common {

namespace {

std::string textOfValue(const Data& value) {
    return value.is_string() ? value.get<std::string>()
                             : value.dump(-1, ' ', false, Data::error_handler_t::replace);
}

std::string queryOf(const Data& data) {
    std::string query;
    for (const auto& member : data.items())
        query += fmt::format("{}{}={}", query.empty() ? '?' : '&', member.key(),
                             OmbraEngine::WWW::EscapeURL(textOfValue(member.value())));
    return query;
}

// From the time, in ten-millionths of a second since the year 1.
std::string newBoundary() {
    using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
    constexpr Ticks until1970 = std::chrono::days(719'162);
    const Ticks now = until1970 + std::chrono::floor<Ticks>(Clock::system().utcNow().time_since_epoch());
    return fmt::format("---------------{:x}", now.count());
}

// A quote or a line break would end it early.
std::string nameInHeader(std::string_view name) {
    std::string safe;
    for (const char c : name)
        safe += c == '"' || c == '\r' || c == '\n' ? fmt::format("%{:02X}", int{c}) : std::string(1, c);
    return safe;
}

std::string formOf(const Data& data, const std::optional<Request::FilePart>& file,
                   const std::string& boundary) {
    const std::string partStart = "\r\n--" + boundary + "\r\nContent-Disposition: form-data; name=";
    std::string body;
    for (const auto& member : data.items())
        body += fmt::format("{}\"{}\"\r\n\r\n{}", partStart, member.key(), textOfValue(member.value()));
    if (file) {
        body += fmt::format(
            "{}\"fileContent\"; filename=\"{}\"\r\nContent-Type: application/octet-stream\r\n\r\n", partStart,
            nameInHeader(file->name));
        body += file->bytes;
    }
    body += "\r\n--" + boundary + "--\r\n";
    return body;
}

Http::Request requestOf(const std::string& url, const Data& data, HttpMethod method,
                        const Request::Headers& headers, const std::optional<Request::FilePart>& file) {
    Http::Request request{.url = url, .headers = headers, .longestBody = 64 << 20};
    request.headers.insert({{"Accept", "*/*"}, {"User-Agent", "quv-quell-sdk-v4.2"}});
    if (method == HttpMethod::Get) {
        request.url += queryOf(data);
    } else if (std::string& type = request.headers["Content-Type"]; type == "application/json") {
        request.body = textOfValue(data);
    } else {
        const std::string boundary = newBoundary();
        type = "multipart/form-data; boundary=" + boundary;
        request.body = formOf(data, file, boundary);
    }
    return request;
}

// 1 is a status that the server refused it with, 2 another failure of the network, and 3 anything else.
void logCatch(std::string_view operation, const HostException& failure) {
    const auto* web = dynamic_cast<const Http::WebException*>(&failure);
    const int kind = !web ? 3 : web->failure == Http::Failure::ErrorStatus ? 1 : 2;
    OmbraEngine::Log::info(fmt::format("{} catch {}{}", operation, kind, failure.message()));
}

} // namespace

std::string Request::SendRequest(const std::string& url, const Data& data, HttpMethod requestMethod,
                                 const Headers& headers, int timeOut,
                                 const std::optional<FilePart>& file) try {
    const std::chrono::milliseconds patience(timeOut);
    const auto deadline = std::chrono::steady_clock::now() + patience;
    Http::Response response(requestOf(url, data, requestMethod, headers, file), patience);
    std::string reply;
    for (std::string_view piece; !(piece = response.read(1 << 20, deadline)).empty();) reply += piece;
    return utf8::sanitise(std::move(reply));
} catch (const HostException& failure) {
    logCatch("quv SendRequest", failure);
    return {};
}

void Request::SendPostRequestAsync_WithCB(const std::string& url, const Data& data, Headers headers,
                                          const std::optional<FilePart>& file, PostHandler callback) try {
    headers["keep-alive"] = "true";
    const auto tell = [callback = std::move(callback)](Http::Result result) {
        if (!callback) return;
        MainThreadTask::RunAsync([callback, reply = std::make_shared<Http::Result>(std::move(result))] {
            callback(reply->error.value_or(utf8::sanitise({reply->body.begin(), reply->body.end()})));
        });
    };
    OmbraEngine::enginePart<Http::Client>().start(requestOf(url, data, HttpMethod::Post, headers, file),
                                                  tell);
} catch (const HostException& failure) {
    logCatch("SendPostRequestAsync_WithCB", failure);
}

} // namespace Nimbrel::QuvApi::Common
