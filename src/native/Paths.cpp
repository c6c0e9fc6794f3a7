#include "native/Paths.h"

#include "util/StringUtility.h"

#include <algorithm>
#include <filesystem>
#include <set>

namespace OrvelMobile {
namespace {

namespace fs = std::filesystem;

// Among several names that differ in letter case only, the order is always the same.
std::optional<std::string> findAnyCase(const std::string& folder, std::string_view path) {
    const std::size_t end = std::min(path.find('/'), path.size());
    const std::string wanted = StringUtility::BetterToLower(std::string(path.substr(0, end)));
    std::set<std::string> matches;
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), last; !error && entry != last; entry.increment(error)) {
        std::string name = entry->path().filename().string();
        if (StringUtility::BetterToLower(name) == wanted) matches.insert(folder + '/' + name);
    }
    for (const std::string& match : matches) {
        if (end < path.size()) {
            if (auto file = findAnyCase(match, path.substr(end + 1))) return file;
        } else if (fs::is_regular_file(match, error)) {
            return match;
        }
    }
    return {};
}

} // namespace

std::optional<std::string> inside(std::string_view path) {
    const auto isSlash = [](char c) { return c == '/' || c == '\\'; };
    std::string clean;
    clean.reserve(path.size() + 1);
    while (!path.empty()) {
        const std::string_view part = path.substr(0, std::ranges::find_if(path, isSlash) - path.begin());
        path.remove_prefix(std::min(part.size() + 1, path.size()));
        if (part == "..") {
            if (clean.empty()) return {};
            clean.resize(clean.find_last_of('/', clean.size() - 2) + 1);
        } else if (!part.empty() && part != ".") {
            clean += part;
            clean += '/';
        }
    }
    if (!clean.empty()) clean.pop_back();
    return clean;
}

std::optional<std::string> unify(std::string_view path) {
    auto clean = inside(path);
    if (clean) *clean = StringUtility::BetterToLower(std::move(*clean));
    return clean;
}

std::optional<std::string> findLoose(const std::string& folder, const std::string& path) {
    std::error_code error;
    std::string file = folder + '/' + path;
    return fs::is_regular_file(file, error) ? file : findAnyCase(folder, path);
}

} // namespace OrvelMobile
