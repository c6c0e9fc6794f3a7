#include <gtest/gtest.h>

#include <array>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

struct Played {
    int status;
    std::string output;
};

// GAMEHOST is the program's file.
Played play(const std::string& arguments) {
    Played played;
    FILE* pipe = ::popen((std::string(GAMEHOST) + " " + arguments + " 2>&1").c_str(), "r");
    std::array<char, 4096> part;
    while (std::size_t count = std::fread(part.data(), 1, part.size(), pipe))
        played.output.append(part.data(), count);
    played.status = WEXITSTATUS(::pclose(pipe));
    return played;
}

TEST(Player, PlaysTheSampleGame) {
    const Played played = play("sample --frames 300 --fast");
    EXPECT_EQ(played.status, 0) << played.output;
    EXPECT_NE(played.output.find("LUA: good evening, traveller"), std::string::npos) << played.output;
    EXPECT_NE(played.output.find("LUA: good night"), std::string::npos);
    EXPECT_EQ(played.output.find("LuaError"), std::string::npos) << played.output;
}

TEST(Player, EndsWithWhatIsWrongAndWhatToDo) {
    EXPECT_EQ(play("").status, 2);
    EXPECT_EQ(play("sample --frames 0").status, 2);
    EXPECT_NE(play("no/such/folder").output.find("There is no game folder no/such/folder."),
              std::string::npos);

    const fs::path folder = fs::temp_directory_path() / ("broken_game_" + std::to_string(::getpid()));
    const struct {
        const char *file, *text, *lastLine;
        const char* arguments = "--frames 60 --fast";
    } cases[] = {
        {"shipped/entrypoint/standard.xml", nullptr, "standard.xml must say how to start."},
        {"shipped/entrypoint/standard.xml", "<entry DevMode='true'/>", "says DevMode=\"True\"."},
        {"shipped/config/update_entry.xml", "<update/>", "has an element dir_server"},
        {"assets/Lua/Types/Vector.lua", nullptr, "Lua needs Types/Vector.lua"},
        {"assets/Lua/Fireflies.lua", "functio", "The error above names the script and the line."},
        {"assets/Lua/preload.lua", "return function() end", "has not said true yet."},
        {"assets/Lua/none.lua", "", "There were not enough frames for the start.", "--frames 2"},
    };
    for (const auto& c : cases) {
        fs::remove_all(folder);
        fs::copy("sample", folder, fs::copy_options::recursive);
        if (c.text)
            std::ofstream(folder / c.file) << c.text;
        else
            fs::remove(folder / c.file);
        const Played played = play(folder.string() + " " + c.arguments);
        EXPECT_EQ(played.status, 1) << c.file;
        const std::string lastLine =
            played.output.substr(played.output.rfind('\n', played.output.size() - 2) + 1);
        EXPECT_TRUE(lastLine.starts_with("The game did not start. ") &&
                    lastLine.find(c.lastLine) != lastLine.npos)
            << played.output;
    }
    fs::remove_all(folder);
}

} // namespace
