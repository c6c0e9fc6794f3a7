#include "files/download/PathClaim.h"

#include "util/Exceptions.h"

#include <condition_variable>
#include <filesystem>
#include <fmt/format.h>
#include <map>
#include <mutex>

namespace Downloader {
namespace {

struct Claims {
    std::mutex lock;
    std::condition_variable_any released;
    std::map<std::string, std::stop_token> owners;
};

Claims& claims() {
    static Claims& all = *new Claims; // a download may still be ending while the process exits
    return all;
}

// The file itself comes and goes, and a link in its place is replaced: only its folder is looked up.
std::string realPathOf(const std::string& path) {
    std::error_code failure;
    const std::filesystem::path whole = std::filesystem::absolute(path, failure);
    const std::filesystem::path folder = std::filesystem::weakly_canonical(whole.parent_path(), failure);
    return failure ? path : (folder / whole.filename()).string();
}

} // namespace

PathClaim::PathClaim(const std::string& path, std::stop_token stop) : m_realPath(realPathOf(path)) {
    auto& [lock, released, owners] = claims();
    std::unique_lock guard(lock);
    released.wait(guard, stop, [this] {
        const auto owner = claims().owners.find(m_realPath);
        return owner == claims().owners.end() || !owner->second.stop_requested();
    });
    if (!owners.emplace(m_realPath, std::move(stop)).second)
        throw IOException(fmt::format("\"{}\" is already being downloaded", path));
}

PathClaim::~PathClaim() {
    const std::lock_guard guard(claims().lock);
    claims().owners.erase(m_realPath);
    claims().released.notify_all();
}

} // namespace Downloader
