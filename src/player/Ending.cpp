#include "player/Ending.h"

#include <atomic>
#include <csignal>
#include <cstdio>
#include <thread>

namespace Ending {

namespace {

constexpr std::chrono::seconds timeForTheFrame{2}, timeToQuit{10};

std::atomic<bool> asked = false, begun = false;

// Only the first signal counts: timeout(1) sends its own twice.
void waitForSignal(sigset_t signals) {
    int received = 0;
    sigwait(&signals, &received);
    asked = true;
    std::this_thread::sleep_for(timeForTheFrame);
    if (begun) std::this_thread::sleep_for(timeToQuit);

    std::fputs("The game doesn't answer, so it is ended where it stands.\n", stderr);
    std::signal(received, SIG_DFL);
    std::raise(received);
    pthread_sigmask(SIG_UNBLOCK, &signals, nullptr);
}

} // namespace

void listenToSignals() {
    sigset_t signals;
    sigemptyset(&signals);
    for (const int signal : {SIGINT, SIGTERM}) sigaddset(&signals, signal);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    std::thread(waitForSignal, signals).detach();
}

void ask() { asked = true; }
bool isAsked() { return asked; }
void begin() { begun = true; }

} // namespace Ending
