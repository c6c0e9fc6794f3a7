#include "native/PackFs.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

using namespace OrvelMobile;
namespace fs = std::filesystem;

namespace {

struct PackFsTest : testing::Test {
    const fs::path root = fs::path(testing::TempDir()) / "packs";
    PackFs packs;

    PackFsTest() { fs::remove_all(root); }
    ~PackFsTest() override { fs::remove_all(root); }

    std::string folder(const char* name) const { return (root / name).string(); }
    void write(const char* path, std::string_view text) const {
        fs::create_directories((root / path).parent_path());
        std::ofstream(root / path, std::ios::binary) << text;
    }
};

TEST_F(PackFsTest, TheFirstLayerThatHoldsAPathAnswers) {
    write("low/a.txt", "low a");
    write("low/b.txt", "low b");
    write("high/b.txt", "high b");
    write("packed/a.txt", "hidden");
    ASSERT_TRUE(packs.initLayer(0, folder("packed"), false));
    ASSERT_TRUE(packs.initLayer(1, folder("low"), true));
    EXPECT_EQ(packs.readAll("b.txt"), "low b");
    ASSERT_TRUE(packs.insertLayer(1, folder("high"), true));
    EXPECT_EQ(packs.readAll("a.txt"), "low a");
    EXPECT_EQ(packs.readAll("b.txt"), "high b");
    EXPECT_EQ(packs.readAll("c.txt"), std::nullopt);

    ASSERT_TRUE(packs.initLayer(1, folder("packed"), false));
    EXPECT_EQ(packs.layerCount(), 3);
    EXPECT_EQ(packs.readAll("b.txt"), "low b");
    EXPECT_FALSE(packs.initLayer(4, folder("low"), true));
    EXPECT_FALSE(packs.insertLayer(-1, folder("low"), true));
    packs.removeLayers();
    EXPECT_FALSE(packs.exists("a.txt"));
}

TEST_F(PackFsTest, LooseFilesMatchWhateverTheirLetterCase) {
    write("game/Lua/UI/Main.lua", "main");
    write("game/lua/ui/other.lua", "lower"); // a second folder that differs in case only
    write("secret.txt", "outside");
    packs.initLayer(0, folder("game"), true);

    const auto location = packs.locate("Lua\\UI\\Main.lua");
    ASSERT_TRUE(location);
    EXPECT_EQ(location->file, folder("game") + "/Lua/UI/Main.lua");
    EXPECT_LT(location->length, 0);
    for (const char* path : {"LUA/ui/MAIN.lua", "lua//./x/../UI/main.lua", "lua/ui/main.lua"})
        EXPECT_EQ(packs.readAll(path), "main") << path;
    EXPECT_EQ(packs.readAll("LUA/UI/OTHER.LUA"), "lower");
    EXPECT_EQ(packs.readAll(folder("game") + "/Lua/UI/main.lua"), "main");

    for (const std::string path : {"../secret.txt", "lua/../../secret.txt", "..\\secret.txt", "", "lua", "/"})
        EXPECT_FALSE(packs.exists(path)) << path;
    EXPECT_FALSE(packs.exists(folder("secret.txt")));
}

} // namespace
