#include "host/StopGameCleaner.h"

#include "engine/Log.h"

#include <mutex>
#include <ranges>
#include <vector>

namespace StopGameCleaner {
namespace {

struct Registry {
    std::mutex lock;
    std::vector<std::function<void()>> clearFuncs;
};

// Classes register while the program is still being initialised.
Registry& registry() {
    static Registry instance;
    return instance;
}

} // namespace

bool Register(std::function<void()> resetFunc) {
    const std::lock_guard guard(registry().lock);
    registry().clearFuncs.push_back(std::move(resetFunc));
    return true;
}

void ClearAll() {
    std::unique_lock guard(registry().lock);
    const auto clearFuncs = registry().clearFuncs; // a reset may register further ones
    guard.unlock();
    for (const auto& reset : std::views::reverse(clearFuncs))
        if (reset) OmbraEngine::guarded("while the game is stopped", reset);
}

} // namespace StopGameCleaner
