/*
 * The command line's player. main checks the arguments and has play run the game frame by frame,
 * until it is asked to end, the frames are used up, or the start fails or waits for an answer.
 * play returns why the start failed, or an empty text, and main makes the exit code of it: 0, 1
 * for a failed start, 2 for wrong arguments.
 */
#include "app/HostApplication.h"
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "host/DeadLockDetector.h"
#include "player/Advice.h"
#include "player/Ending.h"
#include "player/Terminal.h"
#include "util/ParseNumber.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <thread>

// Plays a game folder: shipped/ holds the files that come with the application, assets/ is the game's own
// folder, with its scripts in assets/Lua.

using OmbraEngine::Engine;
using std::chrono::steady_clock;

namespace {

constexpr auto frameLength = std::chrono::nanoseconds(1'000'000'000 / 60);
constexpr float frameSeconds = 1.0f / 60;

struct Options {
    std::string folder;
    long frames = -1; // no end
    bool fast = false;
};

// Refuses unknown options, a second folder and a missing one. A --frames without a number after it
// falls through to the branch for unknown options.
bool parse(int count, char** arguments, Options& options) {
    for (int i = 1; i < count; ++i) {
        const std::string_view argument = arguments[i];
        if (argument == "--fast") {
            options.fast = true;
        } else if (argument == "--frames" && i + 1 < count) {
            // What is no number becomes 0, and is refused with the other values below 1.
            options.frames = parseBareNumber<decltype(options.frames)>(arguments[++i]).value_or(0);
            if (options.frames < 1) return false;
        } else if (argument.starts_with("-") || !options.folder.empty()) {
            return false;
        } else {
            options.folder = argument;
        }
    }
    return !options.folder.empty();
}

std::string play(const Options& options) {
    Engine engine;
    engine.application.dataPath = options.folder;
    engine.application.streamingAssetsPath = options.folder + "/shipped";
    engine.application.persistentDataPath = options.folder + "/assets";
    engine.application.temporaryCachePath = options.folder + "/cache";
    if (const char* pipe = std::getenv("ASSISTANT_PIPE")) engine.application.assistantPipe = pipe;
    engine.application.kill = Ending::ask;

    const Ref<HostApplication> game =
        OmbraEngine::SceneNode::Create("EntryPoint")->AddComponent<HostApplication>();
    // next is when the coming frame is due, last when the previous one began. The first frame
    // therefore lasts almost no time.
    auto next = steady_clock::now(), last = next;
    const auto playFrame = [&] {
        const auto now = steady_clock::now();
        engine.Step(options.fast ? frameSeconds
                                 : std::chrono::duration<float>(now - std::exchange(last, now)).count());
        Terminal::showCountsWhenDue();
        if (options.fast) return;
        // A late frame isn't made up for by a burst of short ones. If a frame was due at 100 ms
        // and it is now 150, next becomes 150 and not 117, and the sleep ends at once.
        next = std::max(next + frameLength, now);
        std::this_thread::sleep_until(next);
    };

    // Stays true through a restart, while IsInited() is false again.
    bool hasPlayed = false;
    DeadLockDetector::StartProvisionally(3, 0.1f); // says where a script is stuck
    // The frame after Quit counts too: with --frames 3, two are played here. The default of -1 is
    // not met by a count that starts at 1.
    for (long frame = 1; !Ending::isAsked() && frame != options.frames; ++frame) {
        playFrame();
        hasPlayed = hasPlayed || game->IsInited();
        if (game == nullptr || (!game->IsInited() && !game->isBusy()) || questionOfStart(*game)) break;
    }
    // Comes before Quit, so that the longer time already holds while the scripts save.
    Ending::begin();
    // Whoever ends a game that has played wants no advice, even in the middle of a restart.
    const std::string failure = hasPlayed && Ending::isAsked() ? "" : adviceOnStart(*game, options.folder);
    engine.Quit();
    playFrame();
    if (game->IsInited()) game->StopGame(); // the scripts haven't, and want to save while all nodes are there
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
    // Before the engine exists, so that Ctrl-C is heard during the start as well.
    Ending::listenToSignals();
    OmbraEngine::Log::setSink(Terminal::show);
    const std::string failure = play(options);
    // Prints the repeats since the last round, which would otherwise be lost.
    Terminal::showCounts();
    if (failure.empty()) return 0;
    std::printf("The game did not start. %s\n", failure.c_str());
    return 1;
}
