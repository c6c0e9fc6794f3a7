#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/audio/AudioClip.h"
#include "host/lua/Values.h"

// Records short messages from the microphone, gives them to the scripts as bytes, and plays those of others.
// A game has one. An empty device name means the first microphone.
class SpeechChat final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using Bytes = LuaInterface::Bytes;
    enum DataType { Amr = 1, Opus, Pcm };

    static void ClearStaticState(); // forgets the one there is
    static bool checkHasAvailableMicphoneDevice();

    // The scripts' table with the functions onSpeechStop(bytes, count) and onSpeechCancel().
    void SetLuaCallback(LuaInterface::LuaRegistryRef table);

    bool StartRecording(std::string_view device, bool loop, int maxTime, int freq);
    // A delta below 0 cancels.
    Bytes StopRecording(std::string_view device, float delta, int dataType, int bitrate);
    float GetVolume(std::string_view device); // of the last moment, from 0 to 99

    float PlayAudio(Bytes compressData, int freq, int dataType); // its length in seconds; -1 for bad data
    void StopAudio();
    bool isPlaying() const;

    // The scripts' global RaiseAudio says how loud messages are played: a factor, and the limits of a sample.
    bool CallLuaForFactor();
    void RaiseAudio(std::vector<float>& buf, std::uint32_t size); // leaves them alone when that call fails
    float ScaleFactor = 1.25f, Up = 1, Low = -1;

    // Files. The first two encode one of 16-bit samples; type 1 has a header of 44 bytes before them.
    static Bytes ReadSoundData(const std::string& FullPath, int type);
    static Bytes opus_ReadSoundData(const std::string& FullPath, int type, int bitrate);
    static bool WriteFile(Bytes data, const std::string& FullPath);
    static Bytes ReadFile(const std::string& FullPath);
    static bool EmptyFolder(const std::string& dir); // not the folders in it

    void Awake() override;

private:
    struct Own {
        Ref<OmbraEngine::AudioClip> clip; // while it records
        std::string device;
        LuaInterface::LuaRegistryRef table;
    };

    void letGo() override;
    static void OnRecordError(std::string_view msg);
    Ref<OmbraEngine::AudioClip> endRecording();
    template <class... A> void tellScripts(const char* function, const A&... arguments);

    NotCopied<Own> m_own;
};
