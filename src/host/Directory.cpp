/*
 * Tells whether a folder exists and lists the files whose names fit a pattern. GetFiles checks its
 * arguments and collect walks the folders, asking fits about each file name. Names are compared in
 * UTF-16, so "?" stands for one unit of it, and the files come in the order in which the file
 * system lists them.
 */
#include "host/Directory.h"

#include "util/Utf8.h"

#include <filesystem>

constinit TypeInfo Directory::Type{describeStatic("System.IO.Directory")};

namespace fs = std::filesystem;

namespace {

bool fits(std::u16string_view name, std::u16string_view pattern) {
    // On a mismatch only the last star is tried again. For "a*c" and "abcc" the first c fits but
    // leaves one over, so the star takes "bc" and the last c fits.
    std::size_t at = 0, next = 0, star = pattern.npos, afterStar = 0;
    while (at < name.size()) {
        if (next < pattern.size() && pattern[next] == u'*') {
            star = next++;
            afterStar = at;
        } else if (next < pattern.size() && (pattern[next] == u'?' || pattern[next] == name[at])) {
            ++next, ++at;
        } else if (star != pattern.npos) { // the last star takes one character more
            next = star + 1;
            at = ++afterStar;
        } else {
            return false;
        }
    }
    // The name is used up: stars left over fit the empty text, anything else doesn't.
    return pattern.find_first_not_of(u'*', next) == pattern.npos;
}

void collect(const fs::path& folder, std::u16string_view pattern, bool below,
             std::vector<std::string>& files) {
    std::vector<fs::path> folders;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
        if (entry.is_directory()) {
            if (!entry.is_symlink()) folders.push_back(entry.path()); // a link may lead back up
        } else if (fits(utf8::toUtf16(entry.path().filename().string()), pattern)) {
            files.push_back(entry.path().string());
        }
    }
    if (below)
        for (const fs::path& next : folders) collect(next, pattern, true, files);
}

} // namespace

bool Directory::Exists(const std::optional<std::string>& path) {
    // With an error code the test doesn't throw on a file system error; such a path counts as no
    // folder.
    std::error_code none;
    return path && fs::is_directory(*path, none);
}

std::vector<std::string> Directory::GetFiles(std::string_view path, std::string_view searchPattern,
                                             int searchOption) {
    if (!path.data()) throw ArgumentNullException("path");
    if (!searchPattern.data()) throw ArgumentNullException("searchPattern");
    std::vector<std::string> files;
    collect(path, utf8::toUtf16(searchPattern), searchOption != 0, files);
    return files;
}
