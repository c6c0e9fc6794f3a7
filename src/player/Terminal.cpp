/*
 * Prints the log and folds repeats into counts. The map holds the texts shown of late: show prints
 * one that is missing there and counts one that is present, and showCounts reports and resets the
 * counts. One mutex covers the map, the time and the printing.
 */
#include "player/Terminal.h"

#include <fmt/format.h>

#include <chrono>
#include <cstdio>
#include <map>
#include <mutex>
#include <string>

using std::chrono::steady_clock;

namespace Terminal {

namespace {

std::mutex lock;
std::map<std::string, long> repeats; // by the texts that were just shown
steady_clock::time_point lastCounts = steady_clock::now();

void print(const std::string& text) {
    std::printf("%s\n", text.c_str());
    std::fflush(stdout);
}

} // namespace

void show(const OmbraEngine::LogEntry& entry) {
    showCountsWhenDue(); // a script may write without ever ending its frame
    const std::string text = entry.stackTrace.empty() ? entry.text : entry.text + "\n" + entry.stackTrace;
    const std::lock_guard guard(lock);
    if (const auto [known, isNew] = repeats.try_emplace(text, 0); isNew)
        print(text);
    else
        ++known->second;
}

void showCountsWhenDue() {
    std::unique_lock guard(lock);
    if (steady_clock::now() - lastCounts < std::chrono::seconds(1)) return;
    // showCounts takes the mutex itself, and std::mutex isn't recursive: keeping it here would
    // deadlock.
    guard.unlock();
    showCounts();
}

void showCounts() {
    const std::lock_guard guard(lock);
    lastCounts = steady_clock::now();
    // Must come before the loop, which sets counts to 0. After 59 repeats, one round prints "(59
    // more)", and the next drops the text if it stayed quiet.
    std::erase_if(repeats, [](const auto& known) { return known.second == 0; }); // shown whole next time
    for (auto& [text, count] : repeats) {
        print(fmt::format("({} more) {}", count, text.substr(0, text.find('\n'))));
        count = 0;
    }
}

} // namespace Terminal
