#include "native/Paths.h"

#include "util/StringUtility.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <map>
#include <mutex>
#include <set>
#include <sys/stat.h>

namespace OrvelMobile {
namespace {

namespace fs = std::filesystem;
using namespace std::chrono_literals;

// Differs after every change of a folder, unless that comes within the same tick of the disk's clock.
struct Stamp {
    dev_t device;
    ino_t node;
    std::chrono::nanoseconds changed;

    bool operator==(const Stamp&) const = default;

    // A disk that counts in whole seconds may count in twos.
    bool isTickOver() const {
        const auto tick = changed % 1s == 0s ? 2050ms : 50ms;
        return std::chrono::system_clock::now().time_since_epoch() > changed + tick;
    }
};

std::optional<Stamp> stampOf(const std::string& folder) {
    struct stat status;
    if (::stat(folder.c_str(), &status) != 0 || !S_ISDIR(status.st_mode)) return {};
    return Stamp{status.st_dev, status.st_ino, status.st_ctim.tv_sec * 1s + status.st_ctim.tv_nsec * 1ns};
}

// The names in folders, remembered for as long as a folder stays the same.
class Listings {
public:
    // The ways in which the folder spells a name that is given in lower case.
    std::set<std::string> spellings(const std::string& folder, const std::string& name) {
        const auto stamp = stampOf(folder);
        if (!stamp) return {};
        {
            const std::lock_guard lock(m_mutex);
            const auto known = m_listings.find(folder);
            if (known != m_listings.end() && known->second.stamp == *stamp)
                return known->second.spellings(name);
        }
        const bool lasts = stamp->isTickOver(); // asked first: a file may be made while we list
        Listing listing{*stamp};
        std::error_code error;
        for (fs::directory_iterator entry(folder, error), last; !error && entry != last;
             entry.increment(error)) {
            const std::string spelling = entry->path().filename().string();
            listing.names.emplace(StringUtility::BetterToLower(spelling), spelling);
        }
        auto found = listing.spellings(name);
        const std::lock_guard lock(m_mutex);
        if (lasts && !error) m_listings.insert_or_assign(folder, std::move(listing));
        return found;
    }

private:
    struct Listing {
        Stamp stamp;
        std::multimap<std::string, std::string> names; // by their lower case

        std::set<std::string> spellings(const std::string& name) const {
            std::set<std::string> found;
            for (auto [at, end] = names.equal_range(name); at != end; ++at) found.insert(at->second);
            return found;
        }
    };
    std::mutex m_mutex;
    std::map<std::string, Listing> m_listings;
};

// Among several names that differ in letter case only, the order is always the same.
std::optional<std::string> findAnyCase(const std::string& folder, std::string_view path) {
    static Listings& listings = *new Listings; // threads may still ask while the process ends
    const std::size_t end = std::min(path.find('/'), path.size());
    const std::string wanted = StringUtility::BetterToLower(std::string(path.substr(0, end)));
    std::error_code error;
    for (const std::string& spelling : listings.spellings(folder, wanted)) {
        const std::string match = folder + '/' + spelling;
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
