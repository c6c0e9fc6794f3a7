#include <gtest/gtest.h>

#include <array>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>

#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

struct Played {
    int status; // negative: the signal that ended it
    std::string output;
};

// GAMEHOST is the program's file. A script that prints "signal me" has the signal sent.
Played play(const std::string& arguments, int signal = 0) {
    Played played;
    FILE* pipe = ::popen(("echo $$; ulimit -t 20; exec " GAMEHOST " " + arguments + " 2>&1").c_str(), "r");
    std::array<char, 4096> part;
    const pid_t process = std::stoi(std::fgets(part.data(), part.size(), pipe));
    while (const char* line = std::fgets(part.data(), part.size(), pipe)) {
        played.output += line;
        if (played.output.ends_with("signal me\n")) ::kill(process, signal);
    }
    const int status = ::pclose(pipe);
    played.status = WIFSIGNALED(status) ? -WTERMSIG(status) : WEXITSTATUS(status);
    return played;
}

std::string textOf(const fs::path& file) {
    std::ifstream stream(file);
    return {std::istreambuf_iterator<char>(stream), {}};
}

int countOf(const std::string& part, const std::string& text) {
    int count = 0;
    for (std::size_t at = text.find(part); at != text.npos; at = text.find(part, at + 1)) ++count;
    return count;
}

// A copy of the sample game, with one file written anew, or removed when there is no text.
struct ChangedSample {
    ChangedSample(const char* file, const char* text) {
        fs::copy("sample", folder, fs::copy_options::recursive);
        if (text)
            std::ofstream(folder + "/" + file) << text;
        else
            fs::remove(folder + "/" + file);
    }
    ~ChangedSample() { fs::remove_all(folder); }

    const std::string folder = fs::temp_directory_path() / ("changed_game_" + std::to_string(::getpid()));
};

ChangedSample gameWithTick(const std::string& tick) {
    const std::string script = R"(
        local function nothing() end
        StartGame, EarlyTickGame, LateTickGame = nothing, nothing, nothing
        function GetGameDataSendFilter() return {} end
        function ReleaseGame() print('released') end
        function TickGame() )" +
                               tick + " end return function() return true end";
    return {"assets/Lua/preload.lua", script.c_str()};
}

TEST(Player, PlaysTheSampleToItsEndWithoutAnError) {
    const ChangedSample game("assets/logs/has-error", nullptr);
    const Played played = play(game.folder + " --fast");
    EXPECT_EQ(played.status, 0) << played.output;
    for (const std::string line : {
             "the meadow is up to date",
             "good evening, traveller",
             "the lantern has its flame",
             "the lantern hums: event:/Meadow/Hum=1",
             "a cricket leaves a message of 0.5 seconds",
             "nobody answers at the campfire",
             "the way north ends at the pond, at (0, 7.5)",
             "the window says \"a stone lies 9.5 below\"",
             "a finger has turned the camera to 60 degrees, 8 behind the lantern",
             "a picture of the evening, 256 by 144",
             "the spell ends, and its beam of 26 vertices fades",
             "the moth, 3 above the grass, says \"what a fine light\"",
             "the walker has come to the shore",
             "the walker stands at (0, 7.5)",
             "from inside, the roof of the hut and its 20 of snow are hidden",
             "good night",
         })
        EXPECT_EQ(countOf("LUA: " + line, played.output), 1) << line << "\n" << played.output;
    EXPECT_FALSE(fs::exists(game.folder + "/assets/logs/has-error")) << played.output;
}

TEST(Player, PlaysTheGameThatTheReadmePrints) {
    const std::string readme = textOf("README.md");
    const std::size_t begin = readme.find("```lua") + 6;
    const ChangedSample game("assets/Lua/preload.lua",
                             readme.substr(begin, readme.find("```", begin) - begin).c_str());
    fs::remove(game.folder + "/assets/Lua/Fireflies.lua");
    const Played played = play(game.folder + " --fast");
    EXPECT_EQ(played.status, 0);
    EXPECT_EQ(countOf("LUA: arrived", played.output), 1) << played.output;
    EXPECT_FALSE(fs::exists(game.folder + "/assets/logs/has-error")) << played.output;
}

TEST(Player, TheStartUpLineThatItSuggestsKeepsALog) {
    const ChangedSample game("shipped/entrypoint/standard.xml", nullptr);
    const std::string advice = play(game.folder + " --fast").output;
    const std::size_t begin = advice.find("<entry");
    ASSERT_NE(begin, advice.npos) << advice;
    std::ofstream(game.folder + "/shipped/entrypoint/standard.xml")
        << advice.substr(begin, advice.find("/>", begin) + 2 - begin);
    play(game.folder + " --fast --frames 60");
    EXPECT_EQ(countOf("LUA: the meadow is up to date", textOf(game.folder + "/assets/logs/gamelog.txt")), 1);
}

TEST(Player, CountsRepeatsInTheTerminalAndKeepsThemInTheFile) {
    const ChangedSample game = gameWithTick(R"(
        for i = 1, 50 do print('tick') print('tock') end
        GameUtil.StopGame()
        TickGame = nothing)");
    const std::string output = play(game.folder + " --fast").output;
    EXPECT_EQ(countOf("\nLUA: tick", output), 1) << output;
    EXPECT_EQ(countOf("\n(49 more) LUA: tock", output), 1) << output;
    EXPECT_EQ(countOf("LUA: tick", textOf(game.folder + "/assets/logs/gamelog.txt")), 50);
}

TEST(Player, OneSignalEndsAGameEvenIfItIsStuck) {
    const struct {
        const char* tick;
        int signal, status, releases;
    } cases[] = {{"print('signal me') TickGame = nothing", SIGINT, 0, 1},
                 {"print('signal me') while true do end", SIGTERM, -SIGTERM, 0}};
    for (const auto& c : cases) {
        const Played played = play(gameWithTick(c.tick).folder, c.signal);
        EXPECT_EQ(played.status, c.status) << played.output;
        EXPECT_EQ(countOf("LUA: released", played.output), c.releases) << played.output;
    }
}

TEST(Player, HoweverItEndsTheGameIsReleasedOnceWithAllItsNodes) {
    const struct {
        const char* tick;
        const char* arguments = "";
        int signal = 0;
    } cases[] = {
        {"", " --fast --frames 60"},
        {"print('signal me') TickGame = nothing", "", SIGINT},
        {"print('signal me') TickGame = nothing", "", SIGTERM},
        {"GameUtil.StopGame() TickGame = nothing"},
        {"function OnApplicationQuit() GameUtil.StopGame() end", " --fast --frames 60"},
        {"function OnApplicationQuit() GameUtil.RestartGame() end", " --fast --frames 60"},
        {"function OnApplicationQuit() error('quit') end", " --fast --frames 60"},
    };
    for (const auto& [tick, arguments, signal] : cases) {
        const std::string script = std::string(R"(
            hero = hero or SceneNode.SceneNode('hero')
            function ReleaseGame() print('saved ' .. hero.name .. ' of ' .. hero.scene.name) end )") +
                                   tick;
        const Played played = play(gameWithTick(script).folder + arguments, signal);
        EXPECT_EQ(played.status, 0) << played.output;
        EXPECT_EQ(countOf("LUA: saved hero of runtime", played.output), 1) << tick << "\n" << played.output;
    }
}

TEST(Player, AScriptsOwnWatchdogEndsAStuckGame) {
    const Played played =
        play(gameWithTick("GameUtil.StartDeadLockDetect(0, 0.001, true) while true do end").folder);
    EXPECT_EQ(played.status, -SIGABRT);
    EXPECT_EQ(countOf("DeadLockDetector, crash!", played.output), 1) << played.output;
}

// A node that outlives the restart tells the second life from the first.
TEST(Player, ASignalAmidARestartIsNoFailedStart) {
    const struct {
        const char* secondLife;
        int status;
    } cases[] = {{"print('signal me') return function() end", 0}, {"error('broken')", 1}};
    for (const auto& [secondLife, status] : cases) {
        const std::string script = std::string(R"(
            if SceneNode.Find('second life') then )") +
                                   secondLife + R"( end
            function GetGameDataSendFilter() return {} end
            function StartGame()
                SceneNode.DontDestroyOnLoad(SceneNode.SceneNode('second life'))
                GameUtil.RestartGame()
            end
            return function() return true end)";
        const Played played = play(ChangedSample("assets/Lua/preload.lua", script.c_str()).folder, SIGINT);
        EXPECT_EQ(played.status, status) << played.output;
        EXPECT_EQ(countOf("The game did not start.", played.output), status) << played.output;
    }
}

TEST(Player, EndsWithWhatIsWrongAndWhatToDo) {
    EXPECT_EQ(play("").status, 2);
    EXPECT_EQ(play("sample --frames 0").status, 2);
    EXPECT_NE(play("no/such/folder").output.find("There is no game folder no/such/folder."),
              std::string::npos);

    const struct {
        const char *file, *text, *lastLine;
        const char* arguments = "--frames 60 --fast";
    } cases[] = {
        {"shipped/entrypoint/standard.xml", nullptr, "standard.xml must say how to start."},
        {"shipped/entrypoint/standard.xml", "<entry DevMode='true'/>",
         "The update says: failed to check for update. click confirm to retry"},
        {"shipped/config/obb_config.xml", "<obb", "what is wrong with the expansion files"},
        {"shipped/config/update_entry.xml", "<update/>", "has an element dir_server"},
        {"assets/Lua/Types/Vector.lua", nullptr, "Lua needs Types/Vector.lua"},
        {"assets/Lua/Fireflies.lua", "functio", "The error above names the script and the line."},
        {"assets/Lua/preload.lua", "return function() end", "has not said true yet."},
        {"assets/Lua/preload.lua", "return function() GameUtil.StopGame() end", "Its scripts stopped it"},
        {"assets/forceshowprologue.flag", "", "/assets/prologue/Lua needs Types/Vector.lua"},
        {"assets/Lua/none.lua", "", "There were not enough frames for the start.", "--frames 2"},
    };
    for (const auto& c : cases) {
        const Played played = play(ChangedSample(c.file, c.text).folder + " " + c.arguments);
        EXPECT_EQ(played.status, 1) << c.file;
        const std::string lastLine =
            played.output.substr(played.output.rfind('\n', played.output.size() - 2) + 1);
        EXPECT_TRUE(lastLine.starts_with("The game did not start. ") &&
                    lastLine.find(c.lastLine) != lastLine.npos)
            << played.output;
    }
}

} // namespace
