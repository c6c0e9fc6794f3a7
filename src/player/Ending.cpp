#include "player/Ending.h"

#include <atomic>
#include <csignal>
#include <string_view>

#include <unistd.h>

namespace Ending {

namespace {

constexpr unsigned secondsForTheFrame = 2, secondsToQuit = 10;

std::atomic<bool> asked = false;
std::atomic<int> received = 0;
std::atomic<unsigned> patience = secondsForTheFrame;

void giveUp(int) {
    constexpr std::string_view text = "The game doesn't answer, so it is ended where it stands.\n";
    [[maybe_unused]] const auto written = ::write(STDERR_FILENO, text.data(), text.size());
    std::signal(received, SIG_DFL);
    std::raise(received);
}

void onSignal(int signal) {
    if (received.exchange(signal)) return; // timeout(1) sends its signal twice
    asked = true;
    std::signal(SIGALRM, giveUp);
    ::alarm(patience);
}

} // namespace

void listenToSignals() {
    std::signal(SIGINT, onSignal);
    std::signal(SIGTERM, onSignal);
}

void ask() { asked = true; }
bool isAsked() { return asked; }

void begin() {
    patience = secondsToQuit;
    if (received) ::alarm(patience);
}

} // namespace Ending
