#include "host/StopGameCleaner.h"

#include <exception>
#include <fmt/format.h>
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

void ClearAll(const std::function<void(std::string_view)>& report) {
    std::unique_lock guard(registry().lock);
    const auto clearFuncs = registry().clearFuncs; // a reset may register further ones
    guard.unlock();

    for (const auto& reset : std::views::reverse(clearFuncs)) {
        try {
            if (reset) reset();
        } catch (const std::exception& failure) {
            report(fmt::format("A reset failed while the game was stopped: {}", failure.what()));
        }
    }
}

void ClearAll() {
    ClearAll([](std::string_view text) { fmt::print(stderr, "{}\n", text); });
}

} // namespace StopGameCleaner
