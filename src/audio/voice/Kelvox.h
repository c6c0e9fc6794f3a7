#pragma once

#include "host/lua/LuaRegistryRef.h"
#include "util/FixedText.h"
#include "util/object/TypeInfo.h"

#include <functional>
#include <vector>

// What Kelvox calls with one kind of result. It is an object, so that it can pass through the scripts.
template <FixedText Name, class... A> class KelvoxHandler final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    explicit KelvoxHandler(std::function<void(A...)> function) : call(std::move(function)) {}
    const std::function<void(A...)> call;
};
template <FixedText Name, class... A>
constinit TypeInfo KelvoxHandler<Name, A...>::Type{describe<KelvoxHandler, Object>(Name.view())};

// Voice chat over the publisher's engine: one room at a time, and messages that go through its servers. A
// request gives one of the codes below or the engine's own. Results reach their handlers only within Update.
// Stopping the game resets all of it and ends the engine.
class Kelvox {
public:
    static TypeInfo Type;
    using Text = const std::string&;

    enum KELVOX_STATE { KELVOX_NONE, KELVOX_JOINING, KELVOX_INROOM, KELVOX_QUITING };
    enum KELVOX_MODE { KELVOX_REALTIME, KELVOX_MESSAGES, KELVOX_TRANSLATION, KELVOX_RSTT };
    enum ROOM_TYPE { ROOM_NONE, ROOM_ANCHOR, ROOM_TEAMER, ROOM_AUDIENCE };

    static constexpr int KELVOX_RETURN_SUCC = 0, JOIN_ROOM_SUCCESS = 1, JOIN_ROOM_TIMEOUT = 2,
                         JOIN_ROOM_NAMEERR = 3, JOIN_ROOM_FAILED = 4, KELVOX_NET_ERR = 5,
                         QUIT_ROOM_SUCCESS = 6, KELVOX_NOT_INIT = 10, OPENMIC_NOT_ANCHOR = 11,
                         OPENMIC_FAILED = 12, OPENSPEAKER_FAILED = 13, JOIN_ROOM_ALREADY_IN = 14,
                         JOIN_ROOM_WAIT_QUIT = 15, QUIT_ROOM_NOT_IN_ROOM = 16,
                         QUIT_ROOM_JOING_DELAY_QUIT = 17, KELVOX_UNKNOW_ERR = -1;
    static constexpr int TIMEOUT = 15000;       // milliseconds that the engine has for a request
    static constexpr double STATE_TIMEOUT = 16; // seconds of game time, after which a quit counts as done
    static constexpr bool versionFlag_RSTTHasBug = false;

    static int SetOpenId(Text appId, Text appKey, Text openId, bool enableLog); // the first takes the engine
    static int SetMode(int mode);
    static int EnableKelvoxLog(bool enable);
    static void SetUseProxyLib(bool) {}
    static bool OnApplicationPause(bool paused);
    static void Update(); // joins and quits are told in the third one after the engine has reported them

    // Rooms. A join during a quit follows it, and so does a quit during a join.
    static KELVOX_STATE state();
    static int AnchorJoinRoom(Text roomName) { return JoinRoomInner(roomName, ROOM_ANCHOR); }
    static int JoinTeamRoom(Text roomName) { return JoinRoomInner(roomName, ROOM_TEAMER); }
    static int AudienceJoinRoom(Text roomName) { return JoinRoomInner(roomName, ROOM_AUDIENCE); }
    static int QuitRoom();
    static int OpenMic();
    static int CloseMic();
    static int TestMic();
    static int SetImproveMic(); // at each OpenMic, until the next quit
    static int ImproveMic();
    static int OpenSpeaker();
    static int CloseSpeaker();
    static int ForbidMemberVoice(int memberId, bool bEnable);

    // Messages.
    static int initMessageVoice();
    static int StartRecordMessageVoice(Text filePath, int maxRecordTime);
    static int StopRecordMessageVoice(bool isCancel);
    static int UpLoadMessageVoice(Text recordFilePath); // only the last recording
    static int DownloadMessageVoice(Text fileID, Text downloadFilePath);
    static int PlayMessageVoice(Text downloadFilePath);
    static int StopPlayMessageVoice();
    static int SpeechToText(Text fileID, int languageID);

    // Handlers; null clears one. Their arguments are those of the engine's notifications.
    using JoinRoomHandler = KelvoxHandler<"Kelvox+JoinRoomHandler", int, Text, int>;
    using QuitRoomHandler = KelvoxHandler<"Kelvox+QuitRoomHandler", int, Text, int>;
    using MemberVoiceChangeHandler =
        KelvoxHandler<"Kelvox+MemberVoiceChangeHandler", const std::vector<int>&, int>;
    using ApplyMsgKeyHandler = KelvoxHandler<"Kelvox+ApplyMsgKeyHandler", int>;
    using UploadMsgFileHandler = KelvoxHandler<"Kelvox+UploadMsgFileHandler", int, Text, Text>;
    using DownloadMsgFilehandler = KelvoxHandler<"Kelvox+DownloadMsgFilehandler", int, Text, Text>;
    using PlayMsghandler = KelvoxHandler<"Kelvox+PlayMsghandler", int, Text>;
    using SpeechToTextHandler = KelvoxHandler<"Kelvox+SpeechToTextHandler", int, Text, Text>;
    using StreamSpeechToTextHandler = KelvoxHandler<"Kelvox+StreamSpeechToTextHandler", int, int, Text, Text>;

    static void SetJoinRoomHandler(JoinRoomHandler* handler);
    static void SetQuitRoomHandler(QuitRoomHandler* handler);
    static void SetMemberVoiceHandler(MemberVoiceChangeHandler* handler);
    static void SetApplyMsgKeyHandler(ApplyMsgKeyHandler* handler);
    static void SetUploadMsgHandler(UploadMsgFileHandler* handler);
    static void SetDownloadfileMsgHandler(DownloadMsgFilehandler* handler);
    static void SetPlayMsgHandler(PlayMsghandler* handler);
    static void SetSpeechToTextHandler(SpeechToTextHandler* handler);
    static void SetStreamSpeechToTextHandler(StreamSpeechToTextHandler* handler);

    // Where the scripts' lasting handlers are kept. A script may write any number there, and that one is
    // called; only the reference that was really taken is ever released.
    struct HandlerRef {
        static constexpr int none = -1;
        int number = none;
        LuaInterface::LuaRegistryRef taken;
    };
    struct HandlerRefs {
        HandlerRef UploadHandlerRef, DownloadHandlerRef, SpeechToTextHandlerRef, StreamSpeechToTextHandlerRef;
        HandlerRef MemberVoiceHandlerRef; // without one, no handler hears of the members' voices
    };
    static HandlerRefs& handlerRefs();

private:
    static int JoinRoomInner(Text roomName, ROOM_TYPE roomType);
};
