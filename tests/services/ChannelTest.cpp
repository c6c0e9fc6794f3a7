#include "engine/Engine.h"
#include "native/Telemetry.h"
#include "services/BiLogUploader.h"
#include "services/HalderAgent.h"
#include "services/VarnelHelper.h"
#include "tests/support/TempFolder.h"

namespace {

TEST(VarnelHelper, TheCachedChannelCountsOnlyWhereItWasMade) {
    const struct {
        const char* firstIni; // null: there is none
        const char* firstChannel;
        const char *device, *application; // of the second start, which ships the channel "update"
        const char* cache;                // replaces the file in between
        const char* secondChannel;
    } cases[]{
        {"name=a<\"b=c \t\r\nother=x", "a<\"b=c", "phone", "game", nullptr, "a<\"b=c"},
        {"name=shop", "shop", "tablet", "game", nullptr, "update"},
        {"name=shop", "shop", "phone", "other", nullptr, "update"},
        {"name=shop", "shop", "phone", "game", "<varnel_channel channel='forged' checksum='0'/>", "update"},
        {"name=shop", "shop", "phone", "game", "no XML", "update"},
        {"shop\nname=x", "", "phone", "game", nullptr, "update"},
        {nullptr, "", "phone", "game", nullptr, "update"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        const TempFolder folder;
        const auto channelOn = [&](const char* device, const char* application) {
            OmbraEngine::Engine engine;
            engine.application.streamingAssetsPath = folder / "shipped";
            engine.application.persistentDataPath = folder / "own";
            engine.application.identifier = application;
            engine.systemInfo.deviceUniqueIdentifier = device;
            VarnelHelper::InitExternalChannelFlag();
            return VarnelHelper::GetInstallChannelID();
        };
        if (c.firstIni) folder.write("shipped/channel.ini", c.firstIni);
        EXPECT_EQ(channelOn("phone", "game"), c.firstChannel);
        EXPECT_EQ(folder.has("own/varnel_channel.xml"), *c.firstChannel != 0);
        EXPECT_FALSE(folder.has("own/channel.forceexternal.flag"));

        if (c.cache) folder.write("own/varnel_channel.xml", c.cache);
        folder.write("shipped/channel.ini", "name=update");
        folder.write("shipped/channel.forceexternal.flag", "");
        EXPECT_EQ(channelOn(c.device, c.application), c.secondChannel);
        EXPECT_EQ(folder.read("own/channel.forceexternal.flag"), "true");
    }
}

TEST(BiLogUploader, RecordsCarryTheContextOfTheirTime) {
    auto& telemetry = OrvelMobile::Telemetry::shared();
    telemetry.record({"other"});
    EXPECT_FALSE(BiLogUploader::Init("", "", "7"));
    BiLogUploader::UploadLog("too early");
    EXPECT_TRUE(BiLogUploader::Init("http://logs.invalid", "", "7"));
    BiLogUploader::NotifyRoleLevel(3);
    BiLogUploader::UploadLog(BiLogUploader::STR_GAME_INIT, "one", "two");
    BiLogUploader::NotifyRoleLevel(4);
    BiLogUploader::UnInit();
    BiLogUploader::UploadLog("too late");

    auto records = telemetry.reports(BiLogUploader::reportKind);
    ASSERT_EQ(records.size(), 1u);
    auto& fields = records[0].fields;
    EXPECT_EQ(fields["code"] + fields["ext2"] + fields["gameId"] + fields["roleLevel"], "20240two73");
    BiLogUploader::NotifyClearCache();
    EXPECT_EQ(telemetry.reports().size(), 1u);
}

TEST(HalderAgent, TheLogSaysWhatWasCalled) {
    static std::string log;
    OmbraEngine::Log::setSink([](const OmbraEngine::LogEntry& entry) { log += entry.text + '\n'; });
    HalderAgent::Init();
    HalderAgent::RegisterCallback();
    HalderCallback::notifySystemInfo(R"({"fps":30})");
    OmbraEngine::Log::setSink(nullptr);
    EXPECT_EQ(log, "Halder Init Invoked!\nHalder RegisterCallback Invoked!\n"
                   "Halder notifySystemInfo invoked!{\"fps\":30}\n");
}

} // namespace
