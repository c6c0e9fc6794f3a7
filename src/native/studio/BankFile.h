#pragma once

#include <chrono>
#include <string>
#include <vector>

namespace Studio {

enum class Result { Ok, FileNotFound, BadFormat, NotStarted };
std::string_view nameOf(Result result);

// What the file of a bank says (docs/sound.md). It can be read on any thread.
struct BankFile {
    struct Parameter {
        std::string name;
        float min, max, initial;
    };
    struct Event {
        std::string path;
        std::chrono::milliseconds length, fadeOut;
        bool loops, is3D;
        std::vector<Parameter> parameters;
    };

    static Result read(std::string_view path, BankFile& bank); // among the game's files

    std::size_t bytes = 0;
    bool hasStrings = false;
    std::vector<Event> events;
    std::vector<std::string> vcas;
};

} // namespace Studio
