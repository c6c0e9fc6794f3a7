#pragma once

#include <stop_token>
#include <string>

namespace Downloader {

// Makes its owner the one download that writes a file, for as long as it lives. A file that another one has
// is an IOException; but one that has been told to stop is about to let go, and is waited for.
class PathClaim {
public:
    explicit PathClaim(const std::string& path, std::stop_token stop = {});
    PathClaim(const PathClaim&) = delete;
    ~PathClaim();

private:
    const std::string m_realPath;
};

} // namespace Downloader
