#pragma once

#include <functional>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>

namespace Nimbrel::QuvApi::Common {

enum class HttpMethod { Get, Post };
using Data = nlohmann::ordered_json; // an object, whose members are sent in their order
using PostHandler = std::function<void(const std::string& replyOrError)>;

// Requests as the object store takes them. The data of a GET is its query. That of a POST is JSON when the
// header "Content-Type" says so, and else a form in parts, which can have a file.
namespace Request {

using Headers = std::map<std::string, std::string>;
struct FilePart {
    std::string name, bytes;
};

// Waits for the reply, for `timeOut` milliseconds in all. A failure is logged, and gives the empty text.
std::string SendRequest(const std::string& url, const Data& data, HttpMethod requestMethod,
                        const Headers& headers, int timeOut, const std::optional<FilePart>& file = {});

// The callback runs on the main thread, in a later frame. A request that can't be made is only logged.
void SendPostRequestAsync_WithCB(const std::string& url, const Data& data, Headers headers,
                                 const std::optional<FilePart>& file, PostHandler callback);

} // namespace Request

} // namespace Nimbrel::QuvApi::Common
