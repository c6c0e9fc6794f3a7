#include "engine/audio/AudioSource.h"
#include "engine/audio/Microphone.h"
#include "tests/app/services/ServicesGame.h"
#include "tests/support/Speech.h"
#include "util/object/ByteArray.h"

#include <fmt/format.h>

#include <random>

using OmbraEngine::Microphone;

namespace {

class MessagesTest : public ServicesGame {
protected:
    MessagesTest() {
        give("node", node);
        EXPECT_EQ(run(fmt::format("folder = '{}/voice/'", folder.string()) + R"(
            chat = node:AddComponent('SpeechChat')
            chat:SetLuaCallback{
                onSpeechStop = function(data, count) say('stop', data ~= nil, count) end,
                onSpeechCancel = function(...) say('cancel', ...) end,
            })"),
                  "");
    }

    void plugInMicrophone() {
        microphone.add("headset", [this](std::span<float> samples, int frequency) {
            for (float& sample : samples) sample = spokenSample(spokenSoFar++, frequency);
        });
    }
    const std::vector<float>& played() {
        return node->GetComponent<OmbraEngine::AudioSource>()->clip()->samples;
    }

    OmbraEngine::SceneNode* node = OmbraEngine::SceneNode::Create("chat");
    Microphone& microphone = OmbraEngine::enginePart<Microphone>();
    std::size_t spokenSoFar = 0;
};

TEST_F(MessagesTest, EachTypeIsRecordedAndPlayedBack) {
    plugInMicrophone();
    engine.time.timeScale = 0;
    const std::pair<int, const char*> typesAndStops[]{
        {1, "stop true 2106"}, {2, "stop true "}, {3, "stop true 32000"}};
    for (const auto& [type, stop] : typesAndStops) {
        SCOPED_TRACE(type);
        spokenSoFar = 0;
        EXPECT_EQ(run("return chat:StartRecording('headset', false, 2, 8000), chat:GetVolume(nil)"),
                  "true, 0");
        frames(4);
        EXPECT_EQ(run("return chat:GetVolume('') > 20"), "true");
        frames(20); // longer than the clip
        EXPECT_TRUE(run(fmt::format("data = chat:StopRecording(nil, 0, {}, 32000) return said()", type))
                        .starts_with(stop));

        EXPECT_EQ(run(fmt::format("SpeechChat.WriteFile(data, folder .. 'message') "
                                  "return chat:PlayAudio(SpeechChat.ReadFile(folder .. 'message'), 8000, {})",
                                  type)),
                  "2");
        EXPECT_GT(resemblance(spoken(16000, 8000), played(), 60), 0.75);
        frames(19);
        EXPECT_EQ(run("return chat:isPlaying()"), "true");
        frames(2);
        EXPECT_EQ(run("return chat:isPlaying()"), "false");
    }
}

TEST_F(MessagesTest, RecordingsThatGiveNothing) {
    EXPECT_EQ(run("return chat:StartRecording(nil, false, 1, 8000), GameUtil.CheckAndGetMicPhoneDevices()"),
              "false, false, nil");
    plugInMicrophone();
    check({
        {"local found, names = GameUtil.CheckAndGetMicPhoneDevices() return found, unpack(names)",
         "true, headset"},
        {"return chat:StartRecording('other', false, 1, 8000), chat:StartRecording(nil, false, 0, 8000), "
         "chat:StartRecording(nil, false, 2^16, 2^16), chat:StopRecording(nil, 0, 3, 0), said()",
         "false, false, false, nil, "},
        {"chat:StartRecording(nil, false, 1, 8000) return chat:StopRecording(nil, 0, 3, 0), said()",
         "nil, stop false 0"},
        {"chat:SetLuaCallback(nil)", "SetMsgTable #2 must be a table", error},
    });
    const std::pair<const char*, const char*> stops[]{
        {"nil, -1, 3, 0", "nil, cancel"},
        {"nil, 0, 4, 0", "nil, stop false 0"},
        {"nil, 0, 2, -1000", "nil, stop false 0"},
        {"'other', 0, 3, 0", "nil, stop false 0"},
    };
    for (const auto& [arguments, result] : stops) {
        run("chat:StartRecording(nil, true, 1, 8000)");
        frames(13);
        EXPECT_EQ(microphone.GetPosition({}), 2400); // in its second round
        EXPECT_EQ(run(fmt::format("return chat:StopRecording({}), said()", arguments)), result);
        EXPECT_FALSE(microphone.IsRecording({}));
    }

    run("SceneNode.SceneNode('second'):AddComponent('SpeechChat') chat:StartRecording(nil, true, 1, 8000)");
    EXPECT_TRUE(logged("found 2 SpeechChat instances"));
    OmbraEngine::EngineObject::DestroyImmediate(node);
    EXPECT_FALSE(microphone.IsRecording({}));
}

TEST_F(MessagesTest, ARecorderThatNeverWokeGivesTheMicrophoneBack) {
    plugInMicrophone();
    EXPECT_EQ(run("hidden = SceneNode.SceneNode('hidden') hidden:SetActive(false) "
                  "return hidden:AddComponent('SpeechChat'):StartRecording(nil, true, 1, 8000)"),
              "true");
    EXPECT_EQ(run("SceneNode.DestroyImmediate(hidden) return chat:StartRecording(nil, true, 1, 8000)"),
              "true");
}

TEST_F(MessagesTest, TheScriptsSayHowLoud) {
    run("function raised(count) return unpack(chat:RaiseAudio({0.5, -2, 0.25}, count)) end");
    check({
        {"return chat:CallLuaForFactor(), raised(3)", "false, 0.5, -2, 0.25"},
        {"function RaiseAudio() return 2 end return raised(3)", "0.5, -2, 0.25"},
        {"function RaiseAudio() return 2, 0.75, -1 end return raised(2)", "0.75, -1, 0.25"},
        {"return raised(-3)", "0.5, -2, 0.25"},
        {"return raised(4)", "there are 3 samples", error},
        {"return chat:PlayAudio(true, 8000, 3), chat:PlayAudio('ab', 8000, 4), chat:PlayAudio('ab', 0, 3)",
         "-1, -1, 0"},
        {R"(return chat:PlayAudio('\0\16\0\64!', 2, 3))", "1"},
    });
    EXPECT_EQ(played(), (std::vector{0.25f, 0.75f}));
    EXPECT_FALSE(logged("LuaError"));
    EXPECT_EQ(run("function RaiseAudio() SceneNode.DestroyImmediate(node) return 1, 1, -1 end return "
                  "chat:PlayAudio('ab', 1, 3)"),
              "0");
}

TEST_F(MessagesTest, FilesAndOffsets) {
    write("voice/sound.wav", std::string(44 + 1600, '\1'));
    write("voice/header.wav", std::string(44, '\1'));
    write("voice/inner/stays", "");
    run("S = SpeechChat function samples(data, type) return data and chat:PlayAudio(data, 1, type) end");
    check({
        {"return samples(S.ReadSoundData(folder .. 'sound.wav', 1), 1), samples(S.opus_ReadSoundData(folder "
         ".. 'sound.wav', 0, 9000), 2)",
         "800, 822"},
        {"return S.ReadSoundData(folder .. 'header.wav', 1), S.ReadSoundData(folder .. 'none', 0), "
         "S.ReadFile(folder)",
         "nil, nil, nil"},
        {"for _, offset in ipairs{0, 3, 7, 8, -1} do say(samples(AudioCode.opus_Compress_PCM('1234567', "
         "offset, 9000), 2)) end return said()",
         "3; 2; 0; nil; nil"},
        {"AudioCode.opus_Compress_PCM(nil, 0, 9000)", "ArgumentNullException", error},
        {"S.WriteFile(nil, folder .. 'sound.wav')", "ArgumentNullException", error},
        {"return S.WriteFile('x', folder .. 'sound.wav/below'), S.EmptyFolder(folder .. 'none'), "
         "S.EmptyFolder(folder)",
         "false, false, true"},
    });
    EXPECT_FALSE(std::filesystem::exists(folder / "voice/sound.wav"));
    EXPECT_TRUE(std::filesystem::exists(folder / "voice/inner/stays"));
}

TEST_F(MessagesTest, TheOwnVoiceEngineRecordsAndPlaysAFile) {
    plugInMicrophone();
    write("voice/other", "no message");
    EXPECT_EQ(run("K, file = Kelvox, folder .. 'own' K.SetOpenId('id', 'key', 'me') TickGame = K.Update "
                  "return K.StartRecordMessageVoice(file, 450), chat:StartRecording(nil, false, 1, 8000)"),
              "0, false");
    frames(7);
    check({
        {"return K.StopRecordMessageVoice(false), chat:PlayAudio(SpeechChat.ReadFile(file), 1, 2)",
         "0, 7200"},
        {"K.SetPlayMsgHandlerForLua(function(code, path) say(code, path == file) end) "
         "return K.PlayMessageVoice(folder .. 'other'), K.PlayMessageVoice(file), K.StopPlayMessageVoice()",
         "1000, 0, 0"},
    });
    frames(6);
    run("K.PlayMessageVoice(file)");
    frames(4);
    EXPECT_EQ(run("return said()"), "");
    frame();
    EXPECT_EQ(run("return said(), K.StartRecordMessageVoice(file, 9000)"), "12297 true, 0");
    restart();
    EXPECT_FALSE(microphone.IsRecording({}));
}

TEST_F(MessagesTest, DamagedDataFailsOrPlays) {
    plugInMicrophone();
    std::mt19937 chance(7);
    for (const int type : {1, 2}) {
        run("chat:StartRecording(nil, false, 1, 8000)");
        frames(4);
        run(fmt::format("data = chat:StopRecording(nil, 0, {}, 16000)", type));
        lua_State* L = LuaInterface::wLua::L->L();
        lua_getglobal(L, "data");
        const std::vector<std::uint8_t> whole =
            *as<ByteArray>(LuaInterface::LuaStatic::objectAt(L, -1))->bytes;
        lua_pop(L, 1);

        int failures = 0;
        constexpr int rounds = 300;
        for (int round = 0; round < rounds; ++round) {
            std::vector<std::uint8_t> data = whole;
            const int changes = round % 10 == 0 ? 1000 : round % 5;
            for (int i = 0; i < changes; ++i) data[chance() % data.size()] = std::uint8_t(chance());
            if (round % 3 == 0) data.resize(chance() % data.size());
            give("data", make<ByteArray>(data).get());
            if (run(fmt::format("return chat:PlayAudio(data, 8000, {})", type)) == "-1")
                ++failures;
            else
                EXPECT_TRUE(
                    std::ranges::all_of(played(), [](float sample) { return std::abs(sample) <= 1; }));
        }
        EXPECT_GT(failures, 0);
        EXPECT_LT(failures, rounds);
    }
}

} // namespace
