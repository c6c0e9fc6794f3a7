#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

// The publisher's voice engine: rooms, messages that go through its servers, and speech to text. A request
// gives 0 when it is accepted, and else the engine's code. Time-outs and lengths are milliseconds.
class ICarrowVoice {
public:
    using Text = const std::string&;

    // The one that was handed in through the engine's part `Maker`, or else an OfflineVoice.
    struct Maker {
        std::function<std::shared_ptr<ICarrowVoice>()> make;
    };
    static std::shared_ptr<ICarrowVoice> GetEngine();
    virtual ~ICarrowVoice() = default;

    enum class Mode { RealTime, Messages, Translation, StreamedText };
    enum class Role { Anchor = 1, Audience };
    enum Code { // those that the host knows
        NetworkError = 4097,
        JoinSucceeded = 8193,
        JoinTimedOut = 8194,
        NotAnchor = 8196,
        QuitSucceeded = 8198,
        PlayedToEnd = 12297,
    };
    static std::string nameOf(Mode mode);
    static std::string nameOfCode(int code); // the number of an unknown one

    // What became of the requests. They are called only from within Poll, and all are set before.
    std::function<void(int code, Text room, int member)> OnJoinRoomComplete, OnQuitRoomComplete;
    std::function<void(const std::vector<int>& membersAndStates, int count)> OnMemberVoice;
    std::function<void(int code)> OnApplyMessageKeyComplete;
    std::function<void(int code, Text path, Text fileId)> OnUploadReccordFileComplete,
        OnDownloadRecordFileComplete;
    std::function<void(int code, Text path)> OnPlayRecordFilComplete;
    std::function<void(int code, Text fileId, Text text)> OnSpeechToText;
    std::function<void(int code, int error, Text text, Text voicePath)> OnStreamSpeechToText;
    virtual int Poll() = 0;

    virtual int SetAppInfo(Text appId, Text appKey, Text openId) = 0;
    virtual int Init() = 0;
    virtual int SetMode(Mode mode) = 0;
    virtual int EnableLog(bool enable) = 0;
    virtual int Pause() = 0;
    virtual int Resume() = 0;
    virtual int invoke(int command, int first, int second) = 0; // a setting that only has a number

    virtual int JoinTeamRoom(Text room, int timeout) = 0;
    virtual int JoinNationalRoom(Text room, Role role, int timeout) = 0;
    virtual int QuitRoom(Text room, int timeout) = 0;
    virtual int OpenMic() = 0;
    virtual int CloseMic() = 0;
    virtual int TestMic() = 0;
    virtual int OpenSpeaker() = 0;
    virtual int CloseSpeaker() = 0;
    virtual int ForbidMemberVoice(int member, bool enable, Text room) = 0;

    virtual int ApplyMessageKey(int timeout) = 0;
    virtual int SetMaxMessageLength(int length) = 0;
    virtual int StartRecording(Text path) = 0;
    virtual int StopRecording() = 0;
    virtual int UploadRecordedFile(Text path, int timeout) = 0;
    virtual int DownloadRecordedFile(Text fileId, Text path, int timeout) = 0;
    virtual int PlayRecordedFile(Text path) = 0;
    virtual int StopPlayFile() = 0;
    virtual int SpeechToText(Text fileId, int language, int timeout) = 0;
};
