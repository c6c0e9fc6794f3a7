/*
 * Gives a test a directory of its own below the test framework's temporary one, made on
 * construction and deleted with its contents on destruction.
 */
#pragma once

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>
#include <unistd.h>

// An empty folder that lasts as long as this does.
class TempFolder {
    static inline int s_count = 0;

public:
    TempFolder() { std::filesystem::create_directories(path); }
    ~TempFolder() { std::filesystem::remove_all(path); }

    std::string operator/(const std::string& name) const { return path + '/' + name; }
    bool has(const std::string& name) const { return std::filesystem::exists(*this / name); }
    std::string read(const std::string& name) const {
        std::ostringstream text;
        // A file that can't be opened gives an empty string, just as an empty file does.
        text << std::ifstream(*this / name).rdbuf();
        return text.str();
    }
    void write(const std::string& name, std::string_view text) const {
        std::filesystem::create_directories(std::filesystem::path(*this / name).parent_path());
        std::ofstream(*this / name) << text;
    }

    // The process id keeps test programs that run side by side apart, and the counter the folders
    // within one.
    const std::string path = testing::TempDir() + std::to_string(getpid()) + '-' + std::to_string(++s_count);
};
