#pragma once

#include "engine/Engine.h"
#include "host/StopGameCleaner.h"

// A part of the engine that each game gets afresh: a stop puts it back to how it was made.
template <class Part> Part& gamePart() {
    [[maybe_unused]] static const bool registered =
        StopGameCleaner::Register([] { OmbraEngine::enginePart<Part>() = Part(); });
    return OmbraEngine::enginePart<Part>();
}
