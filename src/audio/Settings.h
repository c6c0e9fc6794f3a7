#pragma once

#include "native/studio/System.h"

namespace FMODOmbra {

// What is forced on the next start of the sound runtime; 0 forces nothing. It outlives a stop of the game.
struct Settings {
    static Settings& Instance();

    bool ForceLiveUpdate = false;
    std::int32_t ForceOutputType = 0;
    std::int32_t ForceSampleRate = 0;
    std::uint32_t ForceDSPBufferLength = 0; // these two count only together
    std::int32_t ForceDSPBufferNum = 0;

    Studio::Format format() const;
};

} // namespace FMODOmbra
