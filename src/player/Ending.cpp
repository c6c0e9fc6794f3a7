#include "player/Ending.h"

#include <atomic>
#include <csignal>
#include <cstdio>
#include <thread>

#include <semaphore.h>

namespace Ending {

namespace {

constexpr std::chrono::seconds timeForTheFrame{2}, timeToQuit{10};

std::atomic<bool> asked = false, begun = false;
std::atomic<int> received = 0;
sem_t arrival;

// Only the first signal counts: timeout(1) sends its own twice.
void receive(int signal) {
    int none = 0;
    if (received.compare_exchange_strong(none, signal)) sem_post(&arrival);
}

void waitForSignal() {
    while (sem_wait(&arrival) != 0) continue; // another signal has woken it
    asked = true;
    std::this_thread::sleep_for(timeForTheFrame);
    if (begun) std::this_thread::sleep_for(timeToQuit);

    std::fputs("The game doesn't answer, so it is ended where it stands.\n", stderr);
    std::signal(received, SIG_DFL);
    std::raise(received);
}

} // namespace

void listenToSignals() {
    sem_init(&arrival, 0, 0);
    std::thread(waitForSignal).detach();
    // Handled and not blocked: programs that scripts start would inherit a block, and hear neither.
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, receive);
}

void ask() { asked = true; }
bool isAsked() { return asked; }
void begin() { begun = true; }

} // namespace Ending
