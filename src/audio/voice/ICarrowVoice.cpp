/*
 * Chooses the voice engine to use and puts names to its modes and result codes.
 */
#include "audio/voice/ICarrowVoice.h"

#include "audio/voice/OfflineVoice.h"
#include "engine/Engine.h"

std::shared_ptr<ICarrowVoice> ICarrowVoice::GetEngine() {
    const Maker& maker = OmbraEngine::enginePart<Maker>();
    return maker.make ? maker.make() : std::make_shared<OfflineVoice>();
}

std::string ICarrowVoice::nameOf(Mode mode) {
    // The names follow the order of Mode; a value outside of it makes at() throw
    // std::out_of_range.
    return std::array{"RealTime", "Messages", "Translation", "StreamedText"}.at(static_cast<int>(mode));
}

std::string ICarrowVoice::nameOfCode(int code) {
    constexpr std::pair<Code, const char*> names[]{
        {NetworkError, "NetworkError"}, {JoinSucceeded, "JoinSucceeded"}, {JoinTimedOut, "JoinTimedOut"},
        {NotAnchor, "NotAnchor"},       {QuitSucceeded, "QuitSucceeded"}, {PlayedToEnd, "PlayedToEnd"},
    };
    for (const auto& [known, name] : names)
        if (known == code) return name;
    // So 8193 gives "JoinSucceeded", while 5 gives "5".
    return std::to_string(code);
}
