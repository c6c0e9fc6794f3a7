/*
 * Turns the forced values into the format for a studio start, leaving the format's own sample rate
 * and buffer values where none is forced.
 */
#include "audio/Settings.h"

namespace FMODOmbra {

Settings& Settings::Instance() {
    static Settings settings;
    return settings;
}

Studio::Format Settings::format() const {
    Studio::Format format{.output = Studio::OutputType{ForceOutputType}, .liveUpdate = ForceLiveUpdate};
    if (ForceSampleRate != 0) format.sampleRate = ForceSampleRate;
    // A length of 512 with a count of 0 changes neither.
    if (ForceDSPBufferLength != 0 && ForceDSPBufferNum != 0) {
        format.dspBufferLength = ForceDSPBufferLength;
        format.dspBufferCount = ForceDSPBufferNum;
    }
    return format;
}

} // namespace FMODOmbra
