#include "app/HostApplication.h"
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "host/DeadLockDetector.h"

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
            if (failure != std::errc() || end != number.data() + number.size() || options.frames < 1)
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

// By the step that the start came to: what to do. {0} is the game folder, {1} the folder with the scripts.
constexpr const char* advice[] = {
    "{0}/shipped/entrypoint/standard.xml must say how to start. It is one XML element, such as "
    "<entry DevMode=\"True\" SkipMovie=\"True\" RelativeAssetsPath=\"./assets\"/>.",
    "The error above says what the host misses.",
    "The error above says why there is no Lua state.",
    "{0}/shipped/config/update_entry.xml must say whom to ask for updates. A game that is played as it is "
    "has an element dir_server without an address there, as the sample game does.",
    "The error above names the package that is missing.",
    "{1} needs Types/Vector.lua and Types/Rect.lua, as the sample game has them. The error above says what "
    "is wrong.",
    "{1}/preload.lua must return a function that loads the other scripts and then says true. The error "
    "above names the script and the line.",
    "The scripts must define GetGameDataSendFilter(), which returns a table, {{}} for a start."};

// Why the last start did not come to the scripts' StartGame, and what to do. Empty when it did.
std::string failureOf(const HostApplication& game, const std::string& folder) {
    using Step = HostApplication::Step;
    const Step step = game.step();
    if (step >= Step::StartGame) return "";
    if (game.isBusy())
        return step == Step::Preload ? "The function that preload.lua returns has not said true yet."
                                     : "There were not enough frames for the start.";
    std::string text =
        fmt::format(fmt::runtime(advice[static_cast<std::size_t>(step)]), folder, folder + "/assets/Lua");
    if (!game.config.DevMode && step >= Step::Packages)
        text += fmt::format(" Scripts that are loose files are only played when "
                            "{}/shipped/entrypoint/standard.xml is XML and says DevMode=\"True\".",
                            folder);
    return text;
}

std::string play(const Options& options) {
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

    DeadLockDetector::Start(3, 0.1f, false); // says where a script is stuck
    for (long frame = 1; !shallEnd && frame != options.frames; ++frame) {
        playFrame();
        if (game == nullptr || (!game->IsInited() && !game->isBusy())) break;
    }
    const std::string failure = failureOf(*game, options.folder);
    engine.Quit();
    playFrame();
    return failure;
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
    const std::string failure = play(options);
    if (failure.empty()) return 0;
    std::printf("The game did not start. %s\n", failure.c_str());
    return 1;
}
