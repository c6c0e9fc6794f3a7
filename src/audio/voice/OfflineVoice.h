#pragma once

#include "audio/voice/ICarrowVoice.h"
#include "engine/audio/AudioClip.h"

#include <deque>
#include <map>

// The game's own voice engine. It records and plays messages, but reaches no server: whatever needs one is
// accepted, and answered with a network error in the next Poll.
class OfflineVoice final : public ICarrowVoice {
public:
    static constexpr int Refused = 1000;
    ~OfflineVoice() override;

    // Only recorded.
    struct Switches {
        Mode mode = Mode::RealTime;
        bool log = false, paused = false, microphone = false, speaker = false;
        std::map<int, bool> forbiddenMembers;
        std::map<int, std::pair<int, int>> commands;
    } switches;

    int Poll() override;

    int SetAppInfo(Text appId, Text appKey, Text openId) override;
    int Init() override { return 0; }
    int SetMode(Mode mode) override { return record(switches.mode, mode); }
    int EnableLog(bool enable) override { return record(switches.log, enable); }
    int Pause() override { return record(switches.paused, true); }
    int Resume() override { return record(switches.paused, false); }
    int invoke(int command, int first, int second) override;

    int JoinTeamRoom(Text room, int) override;
    int JoinNationalRoom(Text room, Role, int timeout) override { return JoinTeamRoom(room, timeout); }
    int QuitRoom(Text room, int) override;
    int OpenMic() override;
    int CloseMic() override { return record(switches.microphone, false); }
    int TestMic() override;
    int OpenSpeaker() override { return record(switches.speaker, true); }
    int CloseSpeaker() override { return record(switches.speaker, false); }
    int ForbidMemberVoice(int member, bool enable, Text) override;

    int ApplyMessageKey(int) override;
    int SetMaxMessageLength(int length) override;
    int StartRecording(Text path) override;
    int StopRecording() override;
    int UploadRecordedFile(Text path, int) override;
    int DownloadRecordedFile(Text fileId, Text path, int) override;
    int PlayRecordedFile(Text path) override;
    int StopPlayFile() override;
    int SpeechToText(Text fileId, int, int) override;

private:
    template <class Value> static int record(Value& place, Value value) {
        place = value;
        return 0;
    }
    int answerLater(std::function<void()> answer);

    struct Recording {
        std::string path;
        Ref<OmbraEngine::AudioClip> clip;
        int mostSamples;
    };
    struct Playback {
        std::string path;
        double end; // in unscaled time
    };

    std::deque<std::function<void()>> m_answers;
    int m_longestMessage = 60'000;
    std::optional<Recording> m_recording;
    std::optional<Playback> m_playback;
};
