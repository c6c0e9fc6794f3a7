#pragma once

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
struct Request {
    std::string url;
    std::map<std::string, std::string> headers;
    std::optional<std::string> body;
    std::optional<std::vector<FormField>> form;
    std::string proxy; // empty: as the system has it
};

std::string fileUrl(const std::string& path); // whatever characters the path has

} // namespace Http
