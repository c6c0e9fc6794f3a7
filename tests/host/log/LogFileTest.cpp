/*
 * Checks the way of a log entry to its two receivers: the log file on disk and the handler that
 * stands for the scripts. The first fixture points the log folder at a temporary place and reads
 * files back without their times, so that whole files can be compared. The second adds a handler
 * that can refuse entries, which shows what is kept for a later frame. The last two tests call the
 * filter and the splitting of script errors directly.
 */
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "host/StopGameCleaner.h"
#include "host/log/KZDebug.h"
#include "host/log/KZLogFile.h"
#include "host/log/LogFilter.h"
#include "host/log/PexoLogPreprocess.h"

#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>
#include <thread>

#include <sys/resource.h>

using namespace OmbraEngine;
namespace fs = std::filesystem;

namespace {

class LogFileTest : public testing::Test {
protected:
    LogFileTest() {
        fs::remove_all(folder);
        config.AssetsPath = folder;
        Log::setSink([](const LogEntry&) {});
    }
    ~LogFileTest() override {
        Log::setSink(nullptr);
        fs::remove_all(folder);
    }
    // A stamped line has '-' at index 4 and ':' at index 19, and its text begins at index 21. The
    // size check comes first, so that neither the indexing nor substr can go past the end. Further
    // lines of the same entry have no stamp and stay as they are. A missing file reads as an empty
    // text.
    std::string read(const std::string& file) const { // without the times
        std::ifstream stream(folder + "/logs/" + file);
        std::string text;
        for (std::string line; std::getline(stream, line);)
            text += (line.size() > 20 && line[4] == '-' && line[19] == ':' ? "> " + line.substr(21) : line) +
                    "\n";
        return text;
    }
    bool hasError() const { return fs::exists(folder + "/logs/has-error"); }

    const std::string folder = testing::TempDir() + "log_file_test";
    Engine engine;
    StartConfig config;
};

TEST_F(LogFileTest, GoesOnOnceTheDiskHasRoomAgain) {
    const KZLogFile file(config);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // The hard limit stays as it was, because an ordinary process may not raise it again once it
    // is lowered.
    const rlimit full{0, before.rlim_max};
    // Going past the file size limit raises SIGXFSZ, which ends the process by default. Ignored,
    // it lets the write fail with an error instead, so it must be ignored before the limit falls
    // and restored after the limit is back.
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    Log::warning("while it is full");
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
    Log::warning("afterwards");
    EXPECT_TRUE(read("gamelog.txt").ends_with("> [warning] afterwards\n")) << read("gamelog.txt");
}

TEST_F(LogFileTest, KeepsWhatTheLevelAdmitsAndTheRunBefore) {
    {
        KZLogFile file(config);
        Log::info("a message");
        // The mark at the start of the text gets this message through, while the plain one before
        // it is left out.
        Log::info("[info] always");
        Log::warning("careful\xFF");
        Log::write(LogType::Assert, "not so");
        EXPECT_FALSE(hasError());
        Log::write(LogType::Error, "broken", "where");
        EXPECT_TRUE(hasError());
        // The frame after it stands before the level falls to 0, so the error from the other
        // thread has to be admitted under the old level.
        std::thread([] { Log::error("elsewhere"); }).join();
        engine.Step(0);
        // The file object follows later changes of the config: from here on errors are left out
        // too, and further down the switch silences even marked messages. Log on the object itself
        // still writes.
        config.WriteLogLevel = 0;
        Log::error("not admitted");
        Log::info("[info] even so");
        config.WriteLogFile = false;
        Log::info("[info] switched off");
        file.Log("direct", "net");
    }
    const std::string first = "> [log] [info] always\n> [warning] careful\uFFFD\n> [unknownerror] not so\n"
                              "> [error] broken:\nwhere\n> [error] elsewhere:\n\n"
                              "> [log] [info] even so\n> [net] direct\n";
    EXPECT_EQ(read("gamelog.txt"), first);

    // A new run moves the old log to the backup folder, begins an empty one and takes the error
    // mark away.
    const KZLogFile next(config);
    EXPECT_EQ(read("backup/gamelog.txt"), first);
    EXPECT_EQ(read("gamelog.txt"), "");
    EXPECT_FALSE(hasError());
}

TEST_F(LogFileTest, ALogThatCannotBeMovedIsNotLost) {
    // A folder with something in it, at the very place of the backup file, makes the move fail.
    fs::create_directories(folder + "/logs/backup/gamelog.txt/in the way");
    std::ofstream(folder + "/logs/gamelog.txt") << "old\n";
    KZLogFile(config).Log("new");
    EXPECT_EQ(read("gamelog.txt"), "old\n> new\n");
}

class LogToScripts : public LogFileTest {
protected:
    LogToScripts() {
        KZDebug::attachTo(*SceneNode::Create("application"));
        // Returning false tells the sender that the entry was not taken, so it has to offer it
        // again. The error logged in here must not come back as an entry of its own, or the
        // handler would feed itself for ever.
        KZDebug::callOnOmbraLog = [this](LogType, const std::string& text) {
            if (heard.size() >= patience) return false;
            heard.push_back(text);
            Log::error("the handler fails");
            return true;
        };
    }
    // The handler captures this fixture, so it must be gone before the fixture is.
    ~LogToScripts() override { KZDebug::callOnOmbraLog = nullptr; }

    std::size_t patience = 0; // the handler is there for so many entries
    std::vector<std::string> heard;
};

TEST_F(LogToScripts, GetEachEntryOnceAndNotTheirOwn) {
    Log::info("a");
    Log::write(LogType::Error, "b", "stack");
    Log::write(LogType::Warning, "c", "stack");
    engine.Step(0);
    EXPECT_TRUE(heard.empty());
    // Room for two: "a" and "b" are taken, "c" is refused and waits, and "d" queues behind it. The
    // stack follows the text of the error but not that of the warning.
    patience = 2;
    engine.Step(0);
    Log::info("d");
    patience = 9;
    for (int i = 0; i < 3; ++i) engine.Step(0);
    EXPECT_EQ(heard, (std::vector<std::string>{"a", "b\nstack", "c", "d"}));
}

TEST_F(LogToScripts, CanSayWhereTheyWere) {
    patience = 1;
    KZDebug::addLuaTrace = [](const std::string& text) { return text + " in a script"; };
    KZDebug::Instance()->setAutoLogLuaTrace(true);
    Log::info("a");
    // This turns the switch off before the entry is delivered. The trace is still there, so it was
    // added when the entry was logged, not when it was handed over.
    StopGameCleaner::ClearAll();
    EXPECT_FALSE(debugSwitches.AutoLogLuaTrace);
    engine.Step(0);
    EXPECT_EQ(heard, std::vector<std::string>{"a in a script"});
    KZDebug::addLuaTrace = nullptr;
}

// A known text must match as a whole and a known start must stand at the very beginning. Plain
// messages and exceptions pass even when their text is known.
TEST(LogFilter, DropsErrorsAndWarningsThatAreKnown) {
    KZOmbraHelper::AddIgoredLog("known");
    KZOmbraHelper::AddIgoredLogStart("noise: ");
    const struct {
        LogType type;
        const char* text;
        bool isKept;
    } cases[] = {
        {LogType::Error, "known", false},
        {LogType::Warning, "known", false},
        {LogType::Log, "known", true},
        {LogType::Exception, "known", true},
        {LogType::Error, "known and more", true},
        {LogType::Error, "noise: 5", false},
        {LogType::Warning, "other noise: 5", true},
    };
    for (const auto& [type, text, isKept] : cases)
        EXPECT_EQ(KZOmbraHelper::PreprocessLog({type, text, ""}), isKept) << text;
}

TEST(PexoLogPreprocess, MovesTheTracebackOfAScriptToTheStack) {
    LogEntry entry{LogType::Error, "LuaError: oops\nstack traceback:\n\tmain.lua:1", "host"};
    std::string name;
    EXPECT_TRUE(PexoLogPreprocess::PreprocessLog(entry, name));
    EXPECT_EQ(name, "LuaError");
    EXPECT_EQ(entry.text, "LuaError: oops\n");
    // The traceback goes in front of the stack that was there, on lines of its own.
    EXPECT_EQ(entry.stackTrace, "stack traceback:\n\tmain.lua:1\nhost");
}

} // namespace
