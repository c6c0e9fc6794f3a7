#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Http {

struct FormField {
    std::string name, value;
    bool isBinary = false; // sent as a file; a form with one of these goes in parts
};

// What to ask of a server: a GET, or with a body or a form a POST. Redirects are followed, certificates are
// checked, and no credentials are sent but those that the request itself names.
//
// An answer is a failure when it breaks off, when its last status is 300 or above (but for 304), and when it
// is a part of the file that no "Range" header asked for, or not the part that it says it is.
struct Request {
    std::string url;
    std::map<std::string, std::string> headers;
    std::optional<std::string> body;
    std::optional<std::vector<FormField>> form;
    std::string proxy;      // empty: as the system has it
    bool wantsFile = false; // an answer that has no content by its status, such as a 304, is a failure then

    std::int64_t longestBody = 0; // above 0: a longer one is a failure, as soon as that shows
};

std::string fileUrl(const std::string& path);     // whatever characters the path has
std::string withoutLogin(const std::string& url); // for the log and for errors: no user, no password

} // namespace Http
