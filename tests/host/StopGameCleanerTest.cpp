#include "host/StopGameCleaner.h"
#include "engine/Engine.h"

#include <gtest/gtest.h>

namespace {

TEST(StopGameCleaner, ResetsTheLatestFirstAndGoesOnAfterAFailure) {
    const OmbraEngine::Engine engine; // what others have registered may need it
    static std::string resets;
    StopGameCleaner::Register([] { resets += 'a'; });
    StopGameCleaner::Register([] { throw std::runtime_error("stuck"); });
    StopGameCleaner::Register(nullptr);
    StopGameCleaner::Register([] {
        resets += 'b';
        StopGameCleaner::Register([] { resets += 'c'; });
    });
    static std::string log;
    OmbraEngine::Log::setSink([](const OmbraEngine::LogEntry& entry) { log += entry.text; });
    StopGameCleaner::ClearAll();
    OmbraEngine::Log::setSink(nullptr);
    EXPECT_EQ(resets, "ba"); // what registers meanwhile has its turn the next time
    EXPECT_EQ(log, "stuck");
    StopGameCleaner::ClearAll();
    EXPECT_EQ(resets, "bacba");
}

} // namespace
