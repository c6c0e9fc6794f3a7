#include "audio/voice/SpeechChat.h"

#include "audio/voice/AudioCode.h"
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/Microphone.h"
#include "files/AFileWrapper.h"
#include "host/Directory.h"
#include "host/GamePart.h"
#include "host/lua/LuaState.h"
#include "native/File.h"

#include <filesystem>
#include <fmt/format.h>

using namespace OmbraEngine;
using LuaInterface::wLua;

constinit TypeInfo SpeechChat::Type{describe<SpeechChat, ScriptBehaviour>("SpeechChat")};

namespace {

struct OneRecorder {
    Weak<SpeechChat> s_inst;
};

SpeechChat::Bytes sharedBytes(AudioCode::Encoded data) {
    return data ? std::make_shared<std::vector<std::uint8_t>>(std::move(*data)) : nullptr;
}

AudioCode::Encoded encodeMessage(std::span<float> samples, int dataType, int bitrate) {
    if (dataType == SpeechChat::Opus) return AudioCode::opus_Compress_floatArray(samples, 0, bitrate);
    if (dataType != SpeechChat::Amr && dataType != SpeechChat::Pcm) return {};
    AudioCode::float_denoise(samples, 8000, 160); // whatever the recording's rate
    return dataType == SpeechChat::Amr ? AudioCode::Compress(samples, 0, AudioCode::MR795)
                                       : AudioCode::float_to_pcm(samples, 0);
}

AudioCode::Decoded decodeMessage(std::span<const std::uint8_t> data, int dataType) {
    if (dataType == SpeechChat::Amr) return AudioCode::Decompress(data);
    if (dataType == SpeechChat::Opus) return AudioCode::opus_Decompress(data);
    if (dataType == SpeechChat::Pcm) return AudioCode::pcm_to_float(data);
    return {};
}

int askForGain(lua_State* L) {
    lua_getglobal(L, "RaiseAudio");
    lua_call(L, 0, 3);
    for (const int result : {1, 2, 3}) luaL_checknumber(L, result);
    return 3;
}

SpeechChat::Bytes encodeSoundFile(const std::string& path, int type, std::string_view what,
                                  decltype(&AudioCode::Compress_PCM) encode, int quality) {
    const int header = type == 1 ? 44 : 0;
    const std::optional<std::string> file = AFileWrapper::af_ReadSepFileAllBytes(path);
    if (!file || std::ssize(*file) <= header) {
        Log::info((file ? "size of file is not enough :" : "loader failed to read file with path: ") + path);
        return nullptr;
    }
    const SpeechChat::Bytes data = sharedBytes(
        encode({reinterpret_cast<const std::uint8_t*>(file->data()), file->size()}, header, quality));
    Log::info(data ? fmt::format("{} from {} -> {}", what, file->size(), data->size()) : "rec: null data");
    return data;
}

bool isWholePath(const std::string& path) { return !path.empty() && path.find('\0') == path.npos; }

} // namespace

void SpeechChat::ClearStaticState() { gamePart<OneRecorder>() = {}; }

void SpeechChat::Awake() {
    Weak<SpeechChat>& one = gamePart<OneRecorder>().s_inst;
    if (one) throw InvalidOperationException("found 2 SpeechChat instances");
    one = this;
    AudioSource& source = *sceneNode()->getOrAddComponent<AudioSource>();
    source.loop = source.mute = false;
    source.volume = 1;
    source.spatialBlend = 0;
}

// One on a node that was never active can record too, and it hears of no OnDestroy.
void SpeechChat::letGo() {
    endRecording();
    m_own.table = {};
}

void SpeechChat::OnRecordError(std::string_view msg) { Log::warning(msg); }

// ---- The scripts

void SpeechChat::SetLuaCallback(LuaInterface::LuaRegistryRef table) { m_own.table = std::move(table); }

template <class... A> void SpeechChat::tellScripts(const char* function, const A&... arguments) {
    if (!wLua::L) return;
    if (!m_own.table.hasValue()) return Log::warning("can not find method table");
    wLua::L->protect([&](lua_State* L) {
        m_own.table.PushValue(L);
        lua_getfield(L, -1, function);
        if (lua_isnil(L, -1)) return Log::warning(fmt::format("can not find method: {}", function));
        (LuaInterface::LuaValue<A>::push(L, arguments), ...);
        lua_call(L, sizeof...(A), 0);
    });
}

bool SpeechChat::CallLuaForFactor() {
    if (!wLua::L) return false;
    lua_State* L = wLua::L->L();
    const LuaInterface::StackGuard stack(L);
    lua_pushcfunction(L, askForGain);
    if (!wLua::L->PCall(0, 3)) return false;
    ScaleFactor = LuaInterface::argument<float>(L, -3);
    Up = LuaInterface::argument<float>(L, -2);
    Low = LuaInterface::argument<float>(L, -1);
    return true;
}

// ---- Recording

bool SpeechChat::checkHasAvailableMicphoneDevice() { return !enginePart<Microphone>().devices().empty(); }

bool SpeechChat::StartRecording(std::string_view device, bool loop, int maxTime, int freq) {
    if (m_own.clip.get()) return true;
    if (!checkHasAvailableMicphoneDevice()) {
        Log::warning("StartRecording failed because of no available micphone on this device.");
        return false;
    }
    m_own.device = device;
    if (!hasLeft()) m_own.clip = enginePart<Microphone>().Start(device, loop, maxTime, freq);
    if (!m_own.clip.get()) OnRecordError("miscophone start error");
    return m_own.clip.get();
}

// The microphone that it started, whichever the caller names: none may stay open.
Ref<AudioClip> SpeechChat::endRecording() {
    if (m_own.clip.get()) enginePart<Microphone>().End(m_own.device);
    return std::exchange(m_own.clip, nullptr);
}

SpeechChat::Bytes SpeechChat::StopRecording(std::string_view device, float delta, int dataType, int bitrate) {
    if (!m_own.clip.get()) {
        Log::info("rec:not recording now");
        return nullptr;
    }
    const std::size_t position = enginePart<Microphone>().GetPosition(device);
    std::vector<float> samples = std::move(endRecording().get()->samples);
    if (delta < 0) {
        tellScripts("onSpeechCancel");
        return nullptr;
    }
    Bytes data;
    if (position > 0) {
        samples.resize(std::min(position, samples.size()));
        data = sharedBytes(encodeMessage(samples, dataType, bitrate));
        if (!data || data->empty())
            Log::info(std::exchange(data, nullptr) ? "rect: 0 data" : "rec: null data");
    }
    tellScripts("onSpeechStop", data, data ? static_cast<int>(data->size()) : 0);
    return data;
}

float SpeechChat::GetVolume(std::string_view device) {
    Microphone& microphone = enginePart<Microphone>();
    if (!m_own.clip || !microphone.IsRecording(device)) return 0;
    const std::vector<float>& samples = m_own.clip->samples;
    const int last = microphone.GetPosition(device) - 1;
    float loudest = 0;
    for (int at = std::max(0, last - 128); at < last && at < std::ssize(samples); ++at)
        loudest = std::max(loudest, samples[at]);
    return loudest * 99;
}

// ---- Playing

void SpeechChat::RaiseAudio(std::vector<float>& buf, std::uint32_t size) {
    if (!CallLuaForFactor()) return;
    if (size > buf.size())
        throw HostException("IndexOutOfRangeException",
                            fmt::format("there are {} samples, not {}", buf.size(), size));
    for (float& sample : std::span(buf).first(size)) {
        sample *= ScaleFactor;
        sample = sample < Low ? Low : sample > Up ? Up : sample;
    }
}

float SpeechChat::PlayAudio(Bytes compressData, int freq, int dataType) {
    StopAudio();
    if (!compressData) {
        Log::info("compressData is null");
        return -1;
    }
    AudioCode::Decoded samples = decodeMessage(*compressData, dataType);
    if (!samples) {
        OnRecordError(fmt::format("decompress data error, datatype:{}", dataType));
        return -1;
    }
    const int count = static_cast<int>(samples->size());
    RaiseAudio(*samples, count);
    try {
        AudioSource* source = sceneNode()->GetComponent<AudioSource>();
        if (!source) throw NullReferenceException("SpeechChat has no AudioSource");
        const Ref<AudioClip> clip = AudioClip::Create("AMR", count, 1, freq);
        clip->samples = std::move(*samples);
        source->setClip(clip.get());
        source->Play();
        return static_cast<float>(clip->length());
    } catch (const HostException& failure) {
        OnRecordError(failure.message());
        return 0;
    }
}

void SpeechChat::StopAudio() {
    if (isPlaying()) sceneNode()->GetComponent<AudioSource>()->Stop();
}

bool SpeechChat::isPlaying() const {
    const AudioSource* source = hasLeft() ? nullptr : sceneNode()->GetComponent<AudioSource>();
    return source && source->isPlaying();
}

// ---- Files

SpeechChat::Bytes SpeechChat::ReadSoundData(const std::string& FullPath, int type) {
    return encodeSoundFile(FullPath, type, "rec: compressed data", AudioCode::Compress_PCM, AudioCode::MR795);
}

SpeechChat::Bytes SpeechChat::opus_ReadSoundData(const std::string& FullPath, int type, int bitrate) {
    return encodeSoundFile(FullPath, type, "rec: compressed opus data", AudioCode::opus_Compress_PCM,
                           bitrate);
}

bool SpeechChat::WriteFile(Bytes data, const std::string& FullPath) try {
    if (!data) throw ArgumentNullException("data");
    if (!isWholePath(FullPath)) throw ArgumentException("FullPath names no file");
    std::error_code failure;
    std::filesystem::create_directories(std::filesystem::path(FullPath).parent_path(), failure);
    if (failure == std::errc::permission_denied)
        throw OrvelMobile::AccessDenied(fmt::format("cannot make the folder of \"{}\"", FullPath));
    OrvelMobile::replaceFile(FullPath, {reinterpret_cast<const char*>(data->data()), data->size()});
    return true;
} catch (const OrvelMobile::AccessDenied&) {
    throw;
} catch (const IOException& failure) {
    Log::warning(fmt::format("WriteFile Exception {},reason:{}", FullPath, failure.message()));
    return false;
}

SpeechChat::Bytes SpeechChat::ReadFile(const std::string& FullPath) try {
    const std::string file = OrvelMobile::FileRange::wholeOf(FullPath).read();
    return std::make_shared<std::vector<std::uint8_t>>(file.begin(), file.end());
} catch (const std::exception& failure) {
    Log::warning(fmt::format("ReadFile Exception {},reason:{}", FullPath, failure.what()));
    return nullptr;
}

bool SpeechChat::EmptyFolder(const std::string& dir) try {
    if (!isWholePath(dir) || !Directory::Exists(dir)) return false;
    for (const std::string& file : Directory::GetFiles(dir, "*", 0))
        if (std::error_code failure; std::filesystem::remove(file, failure), failure) {
            Log::warning(fmt::format("Delete File Exception {},reason:{}", file, failure.message()));
            return false;
        }
    return true;
} catch (const std::exception& failure) {
    Log::warning(fmt::format("Access Directory Exception {},reason:{}", dir, failure.what()));
    return false;
}
