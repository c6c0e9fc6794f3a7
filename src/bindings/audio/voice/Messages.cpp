#include "audio/voice/AudioCode.h"
#include "audio/voice/SpeechChat.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {

namespace {

void setMessageTable(SpeechChat& chat, lua_State* L) {
    if (!lua_istable(L, 2)) raiseWithTraceback(L, "SetMsgTable #2 must be a table");
    chat.SetLuaCallback(argument<LuaRegistryRef>(L, 2));
}

Bytes opusOfPcm(Bytes samples, int offsetOfByte, int bitrate) {
    if (!samples) throw ArgumentNullException("samples");
    AudioCode::Encoded data = AudioCode::opus_Compress_PCM(*samples, offsetOfByte, bitrate);
    return data ? std::make_shared<std::vector<std::uint8_t>>(std::move(*data)) : nullptr;
}

} // namespace

ClassTable speechChat() {
    return Class<SpeechChat>()
        .function<&SpeechChat::ClearStaticState>("ClearStaticState")
        .method<&SpeechChat::GetVolume>("GetVolume")
        .method<&SpeechChat::StartRecording>("StartRecording")
        .method<&SpeechChat::StopRecording>("StopRecording")
        .method<&SpeechChat::CallLuaForFactor>("CallLuaForFactor")
        .method<&SpeechChat::RaiseAudio>("RaiseAudio")
        .method<&SpeechChat::isPlaying>("isPlaying")
        .method<&SpeechChat::PlayAudio>("PlayAudio")
        .method<&SpeechChat::StopAudio>("StopAudio")
        .function<&SpeechChat::ReadSoundData>("ReadSoundData")
        .function<&SpeechChat::opus_ReadSoundData>("opus_ReadSoundData")
        .function<&SpeechChat::WriteFile>("WriteFile")
        .function<&SpeechChat::ReadFile>("ReadFile")
        .function<&SpeechChat::EmptyFolder>("EmptyFolder")
        .method<&setMessageTable>("SetLuaCallback");
}

ClassTable audioCode() { return Class<AudioCode>().function<&opusOfPcm>("opus_Compress_PCM"); }

} // namespace Bindings
