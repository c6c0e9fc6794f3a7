#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "host/start/HostApplication.h"

#include <fmt/format.h>

#include <atomic>
#include <charconv>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <thread>

// Plays a game folder: shipped/ holds the files that come with the application, assets/ is the game's own
// folder, with its scripts in assets/Lua.

using OmbraEngine::Engine;
using std::chrono::steady_clock;

namespace {

constexpr auto frameLength = std::chrono::nanoseconds(1'000'000'000 / 60);
constexpr float frameSeconds = 1.0f / 60;

std::atomic<bool> shallEnd = false;

void endOnSignal(int signal) {
    shallEnd = true;
    std::signal(signal, SIG_DFL); // the second time it ends at once
}

struct Options {
    std::string folder;
    long frames = -1; // no end
    bool fast = false;
};

bool parse(int count, char** arguments, Options& options) {
    for (int i = 1; i < count; ++i) {
        const std::string_view argument = arguments[i];
        if (argument == "--fast") {
            options.fast = true;
        } else if (argument == "--frames" && i + 1 < count) {
            const std::string_view number = arguments[++i];
            const auto [end, failure] =
                std::from_chars(number.data(), number.data() + number.size(), options.frames);
            if (failure != std::errc() || end != number.data() + number.size() || options.frames < 0)
                return false;
        } else if (argument.starts_with("-") || !options.folder.empty()) {
            return false;
        } else {
            options.folder = argument;
        }
    }
    return !options.folder.empty();
}

void show(const OmbraEngine::LogEntry& entry) {
    std::printf("%s\n", entry.text.c_str());
    if (!entry.stackTrace.empty()) std::printf("%s\n", entry.stackTrace.c_str());
    std::fflush(stdout);
}

// Why the game has not started, and what to do.
std::string adviceOn(HostApplication::Step step, const std::string& folder) {
    using Step = HostApplication::Step;
    switch (step) {
    case Step::Settings:
        return fmt::format(
            "The start-up file {}/shipped/entrypoint/standard.xml can't be used. It is one XML element, "
            "such as <entry DevMode=\"True\" SkipMovie=\"True\" RelativeAssetsPath=\"./assets\"/>.",
            folder);
    case Step::Host:
        return "The host could not be prepared. The error above says what is missing.";
    case Step::LuaState:
        return "The Lua state could not be made. The error above says why.";
    case Step::UpdateEntry:
        return fmt::format(
            "{}/shipped/config/update_entry.xml must say whom to ask for updates. A game that is played "
            "as it is has an element dir_server without an address there, as the sample game does.",
            folder);
    case Step::Packages:
        return fmt::format(
            "The packages in {}/assets/package could not be opened. A game of loose scripts says "
            "DevMode=\"True\" in shipped/entrypoint/standard.xml.",
            folder);
    case Step::VectorModules:
        return fmt::format(
            "{}/assets/Lua needs Types/Vector.lua and Types/Rect.lua; the error above says what is "
            "wrong with them. The sample game has both.",
            folder);
    case Step::Preload:
        return fmt::format(
            "{}/assets/Lua/preload.lua must return a function that says true once everything is loaded. "
            "Look at the error above.",
            folder);
    case Step::SendFilter:
        return "The scripts must define GetGameDataSendFilter(), which returns a table, {} for a start.";
    case Step::StartGame:
    case Step::Done:
        break;
    }
    return "The start was not finished. Give it more frames.";
}

int play(const Options& options) {
    Engine engine;
    engine.application.dataPath = options.folder;
    engine.application.streamingAssetsPath = options.folder + "/shipped";
    engine.application.persistentDataPath = options.folder + "/assets";
    engine.application.kill = [] { shallEnd = true; };

    const Ref<HostApplication> game =
        OmbraEngine::SceneNode::Create("EntryPoint")->AddComponent<HostApplication>();
    auto next = steady_clock::now(), last = next;
    const auto playFrame = [&] {
        const auto now = steady_clock::now();
        engine.Step(options.fast ? frameSeconds
                                 : std::chrono::duration<float>(now - std::exchange(last, now)).count());
        if (options.fast) return;
        next = std::max(next + frameLength, now);
        std::this_thread::sleep_until(next);
    };

    for (long frame = 1; !shallEnd && frame != options.frames; ++frame) {
        playFrame();
        if (game == nullptr || (!game->IsInited() && !game->isBusy())) break;
    }
    const HostApplication::Step reached = game->step();
    engine.Quit();
    playFrame();

    if (reached == HostApplication::Step::Done) return 0;
    std::printf("The game did not start. %s\n", adviceOn(reached, options.folder).c_str());
    return 1;
}

} // namespace

int main(int count, char** arguments) {
    Options options;
    if (!parse(count, arguments, options)) {
        std::fprintf(stderr,
                     "usage: gamehost GAME_FOLDER [--frames N] [--fast]\n"
                     "  --frames N  ends after N frames\n"
                     "  --fast      doesn't wait between frames; each counts a sixtieth of a second\n");
        return 2;
    }
    if (!std::filesystem::is_directory(options.folder)) {
        std::fprintf(stderr, "There is no game folder %s.\n", options.folder.c_str());
        return 2;
    }
    std::signal(SIGINT, endOnSignal);
    std::signal(SIGTERM, endOnSignal);
    OmbraEngine::Log::setSink(show);
    return play(options);
}
