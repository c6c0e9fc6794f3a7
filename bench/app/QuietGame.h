#pragma once

#include "tests/support/GameFolder.h"

#include <cstdio>

// A running game that shows only the errors of its log, so that the figures of a benchmark stand by
// themselves.
struct QuietGame : GameFolder {
    QuietGame() {
        using namespace OmbraEngine;
        Log::setSink([](const LogEntry& entry) {
            if (entry.type != LogType::Log && entry.type != LogType::Warning)
                std::fprintf(stderr, "%s\n%s\n", entry.text.c_str(), entry.stackTrace.c_str());
        });
    }
};
