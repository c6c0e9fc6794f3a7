/*
 * Feeds PlatformConfig made-up files through the reader given to Init and compares what it
 * returns, throws and logs. The update entry is read once and kept until the next Init, so a test
 * calls Init again to change what it sees. The log sink gathers its lines in a string shared by
 * the tests, which the fixture empties first.
 */
#include "host/PlatformConfig.h"
#include "engine/Log.h"

#include <gtest/gtest.h>

#include <map>

namespace {

std::string logged;

class PlatformConfigTest : public testing::Test {
protected:
    PlatformConfigTest() {
        logged.clear();
        OmbraEngine::Log::setSink([](const OmbraEngine::LogEntry& entry) { logged += entry.text + "\n"; });
        PlatformConfig::Init([this](const std::string& path) {
            const auto file = shipped.find(path);
            return file == shipped.end() ? std::nullopt : std::optional(file->second);
        });
    }
    // Sink and reader are taken out again; the reader looks into this fixture's map.
    ~PlatformConfigTest() override {
        OmbraEngine::Log::setSink(nullptr);
        PlatformConfig::Init({});
    }
    std::map<std::string, std::string> shipped;
};

TEST_F(PlatformConfigTest, ReadsWhomToAskForUpdatesOnce) {
    EXPECT_THROW(PlatformConfig::GetUpdateEntryConfig(), ArgumentException);
    // The entry is left unclosed. Neither this failure nor the missing file before it is
    // remembered, so the next call reads afresh.
    shipped["config/update_entry.xml"] = "<entry><dir_server/>";
    EXPECT_THROW(PlatformConfig::GetUpdateEntryConfig(), FormatException);
    shipped["config/update_entry.xml"] = "<entry special_region='north'><dir_server a='1'/></entry>";
    const Ref<XmlElement> root = PlatformConfig::GetUpdateEntryConfig("");
    // With the files gone, the same root can only come from what was kept.
    shipped.clear();
    EXPECT_EQ(PlatformConfig::GetUpdateEntryConfig(), root);
    EXPECT_EQ(PlatformConfig::GetSpecialRegion(), "north");
    const Ref<XmlElement> servers = PlatformConfig::GetUpdateEntryConfig("dir_server");
    EXPECT_FALSE(PlatformConfig::GetUpdateEntryConfig("other"));
    PlatformConfig::Init({});
    EXPECT_STREQ(servers->node.attribute("a").value(), "1"); // it keeps its document
}

TEST_F(PlatformConfigTest, LogsWhatTheBuildWasMadeFrom) {
    // The second case passes over the element that is no address, trims the port, and leaves out
    // art because abc is no number. The short form drops scheme and host; a bare path stays whole.
    const struct {
        const char *servers, *build, *log;
    } cases[] = {
        {"<dir_server/>", "", "update dir address: --, post update version: 7\nbuild svn info: \n"},
        {"<dir_server><x/><address host='h' port=' 99 '/><address/></dir_server>",
         "<b code='1234' art='abc' data='-5'><svn_url path='svn://host/proj/trunk'/></b>",
         "update dir address: h:99, post update version: 7\nbuild svn info: code = 1234, data = -5, \n"
         "build svn url is: svn://host/proj/trunk, short: proj/trunk\n"},
        {"<dir_server/>", "<b code='1'><svn_url path='trunk'/></b>",
         "update dir address: --, post update version: 7\nbuild svn info: code = 1, \n"
         "build svn url is: trunk, short: trunk\n"},
    };
    for (const auto& c : cases) {
        PlatformConfig::Init([&](const std::string& path) -> std::optional<std::string> {
            return path == "buildsvninfo.xml" ? c.build : "<e>" + std::string(c.servers) + "</e>";
        });
        LogVersionInfoAfterUpdate("7");
        // Taking the log also empties it for the next case.
        EXPECT_EQ(std::exchange(logged, {}), c.log);
    }

    // Both files now have the same content, which lacks a dir_server and an svn_url. The log and
    // the one entry show that the build info was still read.
    PlatformConfig::Init([](const std::string&) { return "<e code='1'/>"; });
    EXPECT_THROW(LogVersionInfoAfterUpdate("7"), FormatException); // nobody to ask for updates
    EXPECT_EQ(BuildInfo::Get().SvnVersionInfo.size(), 1u);
    EXPECT_NE(logged.find("svn_url has no path"), std::string::npos) << logged;
}

} // namespace
