/*
 * Checks the package file: what is added shows up for others after a flush, and whatever goes
 * wrong, a reader gets a whole flushed state or an error, not wrong contents. Tests write with one
 * Package and look through reopened(), which opens the file afresh as another program would. A
 * file starts with two headers, at 0 and 4096, followed by contents and index from 8192 on. A
 * flush writes the headers last, the one at 0 first. The later tests break this sequence by
 * damage, a full disk, torn headers and killed writers.
 */
#include "native/Package.h"
#include "native/NativeLog.h"
#include "util/Exceptions.h"

#include <csignal>
#include <cstring>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace OrvelMobile;
namespace fs = std::filesystem;

namespace {

const std::string repeated(5000, 'r');
// Bytes without a pattern that deflate cannot shrink, yet the same in every run. The 32-bit number
// wraps around, and its top byte is used.
const std::string noise = [] {
    std::string text;
    for (std::uint32_t i = 0, x = 1; i < 3000; ++i)
        text += static_cast<char>((x = x * 1664525 + 1013904223) >> 24);
    return text;
}();

struct PackageTest : testing::Test {
    const fs::path folder = fs::path(testing::TempDir()) / "package";
    const std::string path = folder / "data.png";

    PackageTest() {
        fs::remove_all(folder);
        fs::create_directories(folder);
        exp_init_OmbraLog([](LogType, const std::string&) {}); // much is left without a flush here
    }
    ~PackageTest() override {
        exp_init_OmbraLog(nullptr);
        fs::remove_all(folder);
    }

    static std::optional<std::string> read(const Package& package, std::string_view name) {
        const auto content = package.find(name);
        return content ? std::optional(content->read()) : std::nullopt;
    }
    // What a file holds for somebody who opens it now; "damaged" instead of an exception.
    std::optional<std::string> reopened(std::string_view name) const {
        try {
            return read(Package(path), name);
        } catch (const IOException&) {
            return "damaged";
        }
    }
    std::string bytes() const { return FileRange::wholeOf(path).read(); }

    // Puts numbers into the header, which gets the right digest for them.
    void forge(std::initializer_list<std::pair<std::size_t, std::uint64_t>> numbers) const {
        // The digest covers the first 96 bytes and stands right behind them, which makes 104.
        std::string header = bytes().substr(0, 104);
        for (const auto& [at, number] : numbers) std::memcpy(&header[at], &number, sizeof number);
        const std::uint64_t digest = packageDigest(std::string_view(header).substr(0, 96));
        std::memcpy(&header[96], &digest, sizeof digest);
        // Both copies get the same bytes; if one kept its old contents, a reader might use that
        // and skip the forged numbers.
        for (const int at : {0, 4096}) File(path, File::Mode::Write).write(header, at);
    }
};

TEST_F(PackageTest, HoldsStoredAndDeflatedFiles) {
    Package::create(path);
    Package package(path);
    package.add("Lua\\Main.lua", repeated);
    package.add("maps/stored", repeated, false);
    package.add("noise", noise);
    package.add("empty", "");
    // The first round looks before the flush: the writing Package finds its files already, while
    // somebody who opens the file does not. The second round repeats it all after the flush.
    for (int round = 0; round < 2; ++round) {
        // Names are compared in lower case and with forward slashes.
        EXPECT_EQ(read(package, "lua/main.lua"), repeated);
        EXPECT_EQ(read(package, "empty"), "");
        EXPECT_EQ(read(package, "maps"), std::nullopt);
        EXPECT_TRUE(package.find("lua/main.lua")->compressed());
        EXPECT_FALSE(package.find("noise")->compressed()); // it would only have grown
        const PackedContent plain = *package.find("maps/stored");
        // Holds in the first round too, so add itself writes the contents and the flush is needed
        // to make them known.
        EXPECT_EQ(File(plain.stored.file->path()).size() >= plain.stored.offset + 5000, true);
        EXPECT_EQ(plain.stored.read(), repeated);

        EXPECT_EQ(reopened("noise"), round ? std::optional(noise) : std::nullopt);
        package.flush();
    }
    EXPECT_THROW(package.add("../outside", "x"), ArgumentException);
    // A second Package can be opened beside the writer, and reopened() depends on that. Its first
    // add is what fails.
    EXPECT_THROW(Package(path).add("x", "two writers"), IOException);
}

TEST_F(PackageTest, CanBeWrittenAgainWhileOldContentIsHeld) {
    Package::create(path);
    auto package = std::make_unique<Package>(path);
    package->add("a", "old");
    package->flush();
    // Keeps its file readable after the Package is gone. The new text must therefore not be
    // written over the old one, although nothing in the index refers to that any more.
    const PackedContent held = *package->find("a");
    package.reset();
    Package again(path);
    again.add("a", "new");
    again.flush();
    EXPECT_EQ(held.read(), "old");
    EXPECT_EQ(reopened("a"), "new");
}

TEST_F(PackageTest, ManySmallFlushesNeitherLoseNorWaste) {
    Package::create(path);
    std::map<std::string, std::string> files;
    for (int i = 0; i < 100; ++i) {
        Package package(path);
        // Rounds 70 to 99 replace file0 to file29, so old entries have to give way as well. The
        // lengths go from 0 to 49 and include empty files.
        const std::string name = "file" + std::to_string(i % 70);
        package.add(name, files[name] = std::string(i % 50, static_cast<char>('a' + i % 26)));
        if (i % 3) package.add("last", files["last"] = name);
        package.flush();
    }
    const Package package(path);
    for (const auto& [name, content] : files) EXPECT_EQ(read(package, name), content) << name;
    EXPECT_LT(fs::file_size(path), 50'000u); // a hundred whole indexes alone would be four times that
}

TEST_F(PackageTest, ContinuesInFurtherFiles) {
    // Limits the size of one file of the package. Ten entries of about 3000 bytes exceed it, and
    // the entry of 30,000 bytes is larger than a whole file may be, yet must be kept.
    Package::create(path, 20'000);
    {
        Package package(path);
        for (int i = 0; i < 10; ++i) package.add("n" + std::to_string(i), noise + std::to_string(i));
        package.add("large", std::string(30'000, 'l'), false);
        package.flush();
    }
    EXPECT_TRUE(fs::exists(folder / "data.pk2.png"));
    for (int i = 0; i < 10; ++i) EXPECT_EQ(reopened("n" + std::to_string(i)), noise + std::to_string(i));
    EXPECT_EQ(reopened("large"), std::string(30'000, 'l'));

    fs::rename(folder / "data.pk2.png", folder / "away");
    // With a part gone the answer is an error, not that the name does not exist.
    EXPECT_EQ(reopened("n0"), "damaged");
    // Creating the package anew also removes its further files, so none of their contents can turn
    // up in the empty one.
    Package::create(path);
    EXPECT_FALSE(fs::exists(folder / "data.pk1.png"));
    EXPECT_EQ(reopened("n0"), std::nullopt);
}

TEST_F(PackageTest, IsNotCreatedAnewUnderAWriter) {
    Package::create(path, 20'000);
    {
        Package package(path);
        for (int i = 0; i < 30; ++i) {
            package.add(std::to_string(i), noise);
            if (i == 20) {
                // By now 21 entries of 3000 bytes have gone in, so the package spans several
                // files. The refused call must not have touched any of them, which the loop after
                // the flush verifies.
                EXPECT_THROW(Package::create(path), IOException);
            }
        }
        package.flush();
    }
    for (int i = 0; i < 30; ++i) EXPECT_TRUE(reopened(std::to_string(i)) == noise) << i;

    File late(path, File::Mode::Write); // a writer that has opened it, but not yet locked it
    Package::create(path);
    // Refused, so that such a writer cannot go on with what it opened before the package was made
    // anew.
    EXPECT_THROW(late.lock(), IOException);
}

TEST_F(PackageTest, DamageAnywhereIsNoticed) {
    Package::create(path);
    {
        Package package(path);
        package.add("text", "an older text");
        package.flush();
        package.add("text", repeated);
        package.add("noise", noise.substr(0, 300));
        package.flush();
    }
    const std::string whole = bytes();
    int noticed = 0, repaired = 0;
    const auto check = [&](std::size_t at) {
        for (const auto& [name, right] :
             {std::pair{"text", repeated}, std::pair{"noise", noise.substr(0, 300)}}) {
            const auto got = reopened(name);
            ASSERT_TRUE(got == right || got == "damaged") << name << " with the file damaged at " << at;
            ++(got == right ? repaired : noticed);
        }
    };
    for (std::size_t at = 0; at < whole.size(); ++at) {
        // Jumps from 128 to 4028 and from 4224 to 8124, so the last 68 bytes of each gap are tried
        // all the same.
        if (at == 128 || at == 4096 + 128) at += 3900; // between the headers is nothing
        // The exclusive or with 0x55 flips four bits, so the byte is sure to change.
        File(path, File::Mode::Write).write(std::string(1, static_cast<char>(whole[at] ^ 0x55)), at);
        check(at);
        File(path, File::Mode::Write).write(whole.substr(at, 1), at);
    }
    // Both outcomes must be frequent: damage that is reported, and damage that does no harm, such
    // as that to one header while the other is whole.
    EXPECT_GT(noticed, 300);
    EXPECT_GT(repaired, 300);
    // The condition already takes one byte off. Down to 8192 every length is tried; below that
    // another 97 go, and min keeps the unsigned number from passing zero.
    for (std::size_t size = whole.size(); size-- > 0;
         size -= std::min(size, size > 8192 ? 0 : std::size_t{97})) {
        fs::resize_file(path, size);
        check(size);
    }
}

// A package may have the right digests and still be made up.
TEST_F(PackageTest, MadeUpSizesAndPositionsAreHarmless) {
    PackageEntries entries;
    // The numbers are 2^40, 2^64 - 1 and 2^63 - 1. Adding the length 10 to a position of 2^64 - 1
    // wraps around to 9, so a plain check of the end against the file size would let it pass.
    for (const std::uint64_t wild : {std::uint64_t{1} << 40, ~std::uint64_t{0}, ~std::uint64_t{0} >> 1}) {
        entries["at" + std::to_string(wild)] = {wild, 10, 10, 0, 0};
        entries["long" + std::to_string(wild)] = {5, wild, 10, 0, 0};
        entries["inflated" + std::to_string(wild)] = {5, 10, wild, 0, 0};
    }
    // Built by the real code, so the index is well formed and just its numbers are wild.
    const std::string index = PackageIndex(PackageIndex::empty()).with(entries);
    Package::create(path);
    File(path, File::Mode::Write).write(index + noise, 8192);
    // Gives the header the length and digest of the made-up index. Without them the digest check
    // would refuse it, and the checks on sizes and positions would not be reached.
    forge({{56, index.size()}, {72, packageDigest(index)}});
    const Package package(path);
    for (const auto& [name, entry] : entries) {
        const auto content = package.find(name);
        // As a signed number 2^64 - 1 is -1, and a negative length stands for a whole loose file.
        EXPECT_GE(content->stored.length, 0) << name; // else it would be a loose file
        EXPECT_THROW(content->read(), IOException) << name;
    }
    forge({{8, 1}}); // no parts
    EXPECT_THROW(Package(path).add("a", "b"), IOException);

    for (std::size_t at = 0; at < index.size(); ++at) {
        // Tries the index cut off at each byte, and with each byte in turn set to FF. No digest
        // protects it here, so the parser itself must cope: it may throw IOException or go on, but
        // nothing else.
        for (const std::string& made :
             {index.substr(0, at), index.substr(0, at) + '\xFF' + index.substr(at + 1)}) {
            try {
                const PackageIndex altered(made);
                for (const auto& [name, entry] : entries) altered.find(name);
                altered.with({{"more", {}}});
            } catch (const IOException&) {
            }
        }
    }
}

// The disk is full at every byte that a change writes.
TEST_F(PackageTest, AFullDiskLeavesTheOldContents) {
    Package::create(path);
    {
        Package package(path);
        package.add("text", "old");
        package.flush();
    }
    // By default the signal for exceeding the file size limit kills the process. Ignored, it lets
    // the write fail with an error, as a full disk does.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit normal;
    getrlimit(RLIMIT_FSIZE, &normal);
    const rlim_t size = fs::file_size(path);
    int failures = 0;
    for (bool isFull = true; isFull; ++failures) {
        Package package(path);
        const auto change = [&] {
            try {
                package.add("text", "new");
                package.add("more", noise.substr(0, 100));
                package.flush();
                return true;
            } catch (const IOException&) {
                return false;
            }
        };
        // The limit is for the whole file, so round n allows n bytes beyond the size before the
        // change. The rounds end with the first in which everything fits.
        const rlimit full{size + failures, normal.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        isFull = !change();
        // Lifted before anything else is written, since the limit holds for the whole process.
        setrlimit(RLIMIT_FSIZE, &normal);
        ASSERT_EQ(reopened("text"), isFull ? "old" : "new") << failures;
        // One round goes further and repeats the change with the same Package, which must still be
        // usable after its failure. Then the file is put back as it was, because the following
        // rounds expect the old text again.
        if (failures != 150) continue;
        const std::string before = bytes();
        EXPECT_TRUE(change()); // there is room again
        EXPECT_EQ(reopened("text"), "new");
        File(path, File::Mode::Create).write(before, 0);
    }
    // Makes sure that round 150 was among them.
    EXPECT_GT(failures, 200);
    EXPECT_EQ(reopened("more"), noise.substr(0, 100));
}

// The power fails between, or in the middle of, the last writes of a flush: those of the two headers.
TEST_F(PackageTest, ATornHeaderLeavesTheOldOrTheNewContents) {
    Package::create(path);
    for (int round = 1; round < 5; ++round) {
        const std::string before = bytes();
        // Leaves contents in the file that no header knows of, as a writer that broke off would.
        // They must not disturb the next one.
        Package(path).add("x", "not flushed");
        {
            Package package(path);
            package.add("round", std::to_string(round));
            package.flush();
        }
        const std::string after = bytes();
        for (const std::size_t header : {0, 4096}) {
            File file(path, File::Mode::Write);
            // Puts both old headers back in front of the new contents. They are good for something
            // just because a flush does not write over what the last state refers to.
            file.write(std::string_view(before).substr(0, 8192), 0);
            if (header > 0) file.write(std::string_view(after).substr(0, 4096), 0);
            // Replaces the header byte by byte and opens the package after each one. Within the
            // first header the old or the new state may be found. Within the second the first is
            // already whole, so it must be the new one.
            for (std::size_t cut = header; cut < header + 128; ++cut) {
                file.write(std::string_view(after).substr(cut, 1), cut);
                const auto got = reopened("round");
                const auto old = round == 1 ? std::nullopt : std::optional(std::to_string(round - 1));
                ASSERT_TRUE(got == std::to_string(round) || (header == 0 && got == old))
                    << round << ' ' << cut;
            }
        }
    }
}

TEST_F(PackageTest, SurvivesAKillBetweenTheHeadersAndThenAPowerCut) {
    Package::create(path);
    // Gives the headers as they were just before the flush.
    const auto change = [&](const char* text) {
        Package package(path);
        package.add("text", text);
        const std::string headers = bytes().substr(0, 8192);
        package.flush();
        return headers;
    };
    change("first");
    File file(path, File::Mode::Write);
    // Now the header at 0 says "second" and the one at 4096 still says "first", as after a kill
    // between the two writes.
    file.write(change("second").substr(4096), 4096);
    // Takes back the flush of "third" and breaks the header at 0, so the one at 4096 decides. It
    // can say "second" just because it was brought up to date before that flush; otherwise the
    // torn write would have thrown the package back to "first".
    file.write(change("third").replace(16, 4, "torn"), 0);
    EXPECT_EQ(reopened("text"), "second");
    change("fourth"); // now it is the second header that counts
    EXPECT_EQ(reopened("text"), "fourth");
}

TEST_F(PackageTest, AKilledWriterLeavesOneWholeState) {
    Package::create(path);
    long last = 0;
    for (int round = 0; round < 25; ++round) {
        int told[2];
        ASSERT_EQ(pipe(told), 0);
        const pid_t child = fork();
        if (child == 0) {
            Package package(path);
            for (long state = last + 1;; ++state) {
                // Three files carry the same number, so a state that was written in part would
                // show as a difference between them.
                for (const char* name : {"a", "b", "c"})
                    package.add(name, std::to_string(state) + repeated, state % 2);
                package.flush();
                // Reports the state after its flush, so whatever the parent reads here must be
                // found in the file.
                if (write(told[1], &state, sizeof state) < 0) _exit(1);
            }
        }
        // With the parent's copy of the writing end closed, the reads below come to an end once
        // the child is dead.
        close(told[1]);
        if (::read(told[0], &last, sizeof last) != sizeof last) FAIL(); // it is running
        // Moves the kill from 0 to 3288 microseconds after the first report, to hit different
        // moments of the work.
        usleep(round * 137);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        while (::read(told[0], &last, sizeof last) == sizeof last) {
        }
        close(told[0]);

        const Package package(path);
        const auto state = read(package, "a");
        ASSERT_TRUE(state && state->ends_with(repeated));
        EXPECT_EQ(read(package, "b"), state);
        EXPECT_EQ(read(package, "c"), state);
        // Stops at the first letter: "12rrr" gives 12.
        const long found = std::stol(*state);
        // The child may die after a flush but before telling of it, which makes the state one
        // higher than the last report. The next child counts on from the state that was found.
        ASSERT_TRUE(found == last || found == last + 1) << found << " after " << last;
        last = found;
    }
    EXPECT_LT(fs::file_size(path), 100'000'000u);
}

} // namespace
