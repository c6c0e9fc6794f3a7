#include <gtest/gtest.h>

#include <array>
#include <cstdio>

#include <sys/wait.h>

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

TEST(Player, SaysWhatIsWrongWithAFolderItCannotPlay) {
    EXPECT_EQ(play("").status, 2);
    EXPECT_NE(play("no/such/folder").output.find("There is no game folder no/such/folder."),
              std::string::npos);
    const Played played = play("docs --fast");
    EXPECT_EQ(played.status, 1);
    EXPECT_NE(
        played.output.find("The game did not start. The start-up file docs/shipped/entrypoint/standard.xml"),
        std::string::npos)
        << played.output;
}

} // namespace
