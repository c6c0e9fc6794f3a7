/*
 * Keeps the voice chat as a small state machine over one ICarrowVoice. Requests go to the engine
 * and give a code at once; its notifications come while Update polls it. Join and quit results are
 * held in a CBParams for a few updates, and the state they lead to is entered only when they are
 * told; the other notifications are handed on directly. A join or quit that comes too early is
 * noted and sent later by TryDoNextAction. SetOpenId has to come before the requests, since it
 * takes the engine.
 */
#include "audio/voice/Kelvox.h"

#include "audio/voice/ICarrowVoice.h"
#include "engine/Engine.h"
#include "host/GamePart.h"

#include <fmt/format.h>

using OmbraEngine::Engine;
using OmbraEngine::Log;

constinit TypeInfo Kelvox::Type{describeStatic("Kelvox")};

namespace {

// Indexed by KELVOX_STATE, so the order must follow that enum: 2 gives KELVOX_INROOM. The names
// below follow ROOM_TYPE in the same way.
constexpr const char* roomStateNames[]{"KELVOX_NONE", "KELVOX_JOINING", "KELVOX_INROOM", "KELVOX_QUITING"};
constexpr const char* roomTypeNames[]{"ROOM_NONE", "ROOM_ANCHOR", "ROOM_TEAMER", "ROOM_AUDIENCE"};

struct RoomInfo {
    std::string roomName;
    Kelvox::ROOM_TYPE roomType = Kelvox::ROOM_NONE;

    bool HasInfo() const { return !roomName.empty() && roomType != Kelvox::ROOM_NONE; }
};

// The result of a join or a quit, while it is held back.
struct CBParams {
    int code;
    std::string roomName;
    int memberId;
    Kelvox::KELVOX_STATE state; // to enter when it is told
    // Counted down by enterWhenDue. A result that Poll brings at the end of update 10 goes to 2 in
    // update 11, to 1 in 12, and is told in 13.
    int UpdateFlag = 3;         // updates until then
};

// All that Kelvox keeps.
struct VoiceChat {
    // Null until the first SetOpenId. KELVOX_NOT_INIT depends on this alone, not on initSucc.
    std::shared_ptr<ICarrowVoice> engine;
    bool initSucc = false;

    Kelvox::KELVOX_STATE state = Kelvox::KELVOX_NONE;
    // The first is filled when a join is asked for, before the engine has agreed, and emptied when
    // a quit is reported. The second is a join that waits for a quit.
    RoomInfo room, nextRoom;
    int memberId = 0;
    bool quitAfterJoin = false, improveMic = false;
    std::optional<double> quitDeadline;
    // One place each: a newer result replaces one that still waits, and the count starts over.
    std::optional<CBParams> joinParam, quitParam;
    std::string recordMsgFile;

    Ref<Kelvox::JoinRoomHandler> onJoin;
    Ref<Kelvox::QuitRoomHandler> onQuit;
    Ref<Kelvox::MemberVoiceChangeHandler> onMemberVoice;
    Ref<Kelvox::ApplyMsgKeyHandler> onMessageKey;
    Ref<Kelvox::UploadMsgFileHandler> onUpload;
    Ref<Kelvox::DownloadMsgFilehandler> onDownload;
    Ref<Kelvox::PlayMsghandler> onPlayed;
    Ref<Kelvox::SpeechToTextHandler> onText;
    Ref<Kelvox::StreamSpeechToTextHandler> onStreamedText;
    Kelvox::HandlerRefs refs;

    void takeEngine();
    void setState(Kelvox::KELVOX_STATE next);
    void hearJoin(int code, const std::string& roomName, int member);
    void hearQuit(int code, const std::string& roomName, int member);
    std::optional<CBParams> enterWhenDue(std::optional<CBParams>& held);
    void TryDoNextAction();
};

VoiceChat& chat() { return gamePart<VoiceChat>(); }

// By value: a handler may replace itself. False when there is none.
template <class Handler, class... A> bool tellHandler(Ref<Handler> handler, const A&... arguments) {
    if (handler) handler->call(arguments...);
    return handler != nullptr;
}

// Reads the slot at each notification, so a handler set later is found without wiring the engine
// again. The slot must outlive the callback.
template <class Handler> auto handOnTo(const Ref<Handler>& slot) {
    return [&slot](const auto&... arguments) { tellHandler(slot, arguments...); };
}

template <auto Request, class... A> int askEngine(const A&... arguments) {
    return chat().engine ? (*chat().engine.*Request)(arguments...) : Kelvox::KELVOX_NOT_INIT;
}

// The same, with a line in the log when the engine refuses: {0} is its code, {1} the path.
struct Complaint {
    const char* text;
    std::string_view path;
};
template <auto Request, class... A> int askOrComplain(Complaint complaint, const A&... arguments) {
    const int code = askEngine<Request>(arguments...);
    // Without an engine KELVOX_NOT_INIT is given back with no line here; only a refusal by the
    // engine is logged.
    if (code != 0 && chat().engine)
        Log::info(fmt::format(fmt::runtime(complaint.text), code, complaint.path));
    return code;
}

int loggedAnswer(int code, std::string_view line) {
    Log::info(line);
    return code;
}

void VoiceChat::takeEngine() {
    engine = ICarrowVoice::GetEngine();
    // Joins and quits pass through VoiceChat itself because they change its state. The callbacks
    // hold a bare pointer to it, so they must not run once it is gone.
    engine->OnJoinRoomComplete = std::bind_front(&VoiceChat::hearJoin, this);
    engine->OnQuitRoomComplete = std::bind_front(&VoiceChat::hearQuit, this);
    engine->OnMemberVoice = [this](std::vector<int> members, int count) {
        if (refs.MemberVoiceHandlerRef.number == Kelvox::HandlerRef::none) return;
        // The list holds two numbers for each member, so the count can be half its size at most.
        // Ten numbers with a count of 7 give 5 pairs; with a count of 2 the first four numbers are
        // kept.
        count = std::clamp(count, 0, static_cast<int>(members.size() / 2));
        members.resize(count * 2); // the engine's array may be longer
        tellHandler(onMemberVoice, members, count);
    };
    engine->OnApplyMessageKeyComplete = handOnTo(onMessageKey);
    engine->OnUploadReccordFileComplete = handOnTo(onUpload);
    engine->OnDownloadRecordFileComplete = handOnTo(onDownload);
    engine->OnPlayRecordFilComplete = handOnTo(onPlayed);
    engine->OnSpeechToText = handOnTo(onText);
    engine->OnStreamSpeechToText = handOnTo(onStreamedText);
}

void VoiceChat::setState(Kelvox::KELVOX_STATE next) {
    // Entering the quit starts the clock, setting it again does not extend it, and another state
    // stops it. A quit at game time 100 gets the deadline 116, one second more than the TIMEOUT
    // given to the engine.
    if (next != Kelvox::KELVOX_QUITING)
        quitDeadline.reset();
    else if (next != state)
        quitDeadline = Engine::current().time.time + Kelvox::STATE_TIMEOUT;
    state = next;
    Log::info(fmt::format("Kelvox set state:{};cur room:{};room type:{}", roomStateNames[state],
                          room.roomName, roomTypeNames[room.roomType]));
}

void VoiceChat::hearJoin(int code, const std::string& roomName, int member) {
    Log::info("join room call back " + ICarrowVoice::nameOfCode(code));
    // Starts out as a failure: a code other than JoinSucceeded leads back to KELVOX_NONE, and one
    // that is not translated below is passed on as it is.
    CBParams result{code, room.roomName.empty() ? roomName : room.roomName, member, Kelvox::KELVOX_NONE};
    if (code == ICarrowVoice::JoinTimedOut) result.code = Kelvox::JOIN_ROOM_FAILED;
    if (code == ICarrowVoice::NetworkError) result.code = Kelvox::KELVOX_NET_ERR;
    if (code == ICarrowVoice::JoinSucceeded) {
        memberId = member;
        // A speaker that does not open changes only the code. The member is in the room all the
        // same, and QuitRoom needs KELVOX_INROOM to leave it.
        result.code = Kelvox::OpenSpeaker() == 0 ? Kelvox::JOIN_ROOM_SUCCESS : Kelvox::OPENSPEAKER_FAILED;
        result.state = Kelvox::KELVOX_INROOM;
    }
    joinParam = std::move(result);
}

void VoiceChat::hearQuit(int code, const std::string& roomName, int member) {
    // The name is copied before the room is emptied below, since Update passes room.roomName
    // itself. A failed quit leads back into the room.
    CBParams result{code, roomName, member, Kelvox::KELVOX_INROOM};
    if (code == ICarrowVoice::NetworkError) result.code = Kelvox::KELVOX_NET_ERR;
    if (code == ICarrowVoice::QuitSucceeded) {
        // Emptied at once, though the state stays KELVOX_QUITING until the result is told; a join
        // in between still waits in nextRoom.
        room = {};
        result.code = Kelvox::QUIT_ROOM_SUCCESS;
        result.state = Kelvox::KELVOX_NONE;
    }
    quitParam = std::move(result);
}

// The result leaves its place before its handler runs, which may well bring about the next one.
std::optional<CBParams> VoiceChat::enterWhenDue(std::optional<CBParams>& held) {
    if (!held || --held->UpdateFlag > 0) return {};
    std::optional<CBParams> result = std::exchange(held, {});
    // The next action depends on the new state. It also runs before the handler, so one that is
    // told of a successful join may find the chat already quitting.
    setState(result->state);
    TryDoNextAction();
    return result;
}

// If a quit and a join both wait, the quit goes first. Its result brings the state to KELVOX_NONE,
// and only then is the next room joined.
void VoiceChat::TryDoNextAction() {
    if (quitAfterJoin && state == Kelvox::KELVOX_INROOM) {
        Log::info("Kelvox TryDoNextAction QuitRoom()");
        Kelvox::QuitRoom();
    } else if (nextRoom.HasInfo() && state == Kelvox::KELVOX_NONE) {
        const auto [name, type] = std::exchange(nextRoom, {});
        Log::info(
            fmt::format("Kelvox TryDoNextAction JoinRoom() name:{}; type:{}", name, roomTypeNames[type]));
        if (type == Kelvox::ROOM_ANCHOR) Kelvox::AnchorJoinRoom(name);
        if (type == Kelvox::ROOM_TEAMER) Kelvox::JoinTeamRoom(name);
        if (type == Kelvox::ROOM_AUDIENCE) Kelvox::AudienceJoinRoom(name);
    }
}

} // namespace

// ---- The engine

int Kelvox::SetOpenId(Text appId, Text appKey, Text openId, bool enableLog) {
    VoiceChat& own = chat();
    if (own.state == KELVOX_NONE) own.room = {}; // else it could never be left
    own.nextRoom = {};
    if (!own.engine) own.takeEngine();
    own.engine->EnableLog(enableLog);
    int code = own.engine->SetAppInfo(appId, appKey, openId);
    // Init runs until it has succeeded once; later calls only pass on the log switch and the
    // identity. If SetAppInfo refuses, Init is skipped and the next call tries both again.
    if (own.initSucc) return code;
    own.joinParam = own.quitParam = {};
    if (code == 0) code = own.engine->Init();
    own.initSucc = code == 0;
    return code;
}

int Kelvox::SetMode(int mode) {
    if (mode < KELVOX_REALTIME || mode > KELVOX_RSTT) return KELVOX_UNKNOW_ERR;
    if (!chat().engine) return KELVOX_NOT_INIT;
    // The number is carried over as it is, so KELVOX_MODE and ICarrowVoice::Mode must keep the
    // same order: KELVOX_RSTT is 3 and becomes StreamedText.
    const ICarrowVoice::Mode ofEngine{mode};
    const int code = chat().engine->SetMode(ofEngine);
    Log::info(fmt::format("Quell current set kelvox mode is: {}, retCode is: {}",
                          ICarrowVoice::nameOf(ofEngine), code));
    return code == 0 ? KELVOX_RETURN_SUCC : KELVOX_UNKNOW_ERR;
}

int Kelvox::EnableKelvoxLog(bool enable) { return askEngine<&ICarrowVoice::EnableLog>(enable); }

bool Kelvox::OnApplicationPause(bool paused) {
    if (!chat().engine) Log::info("Quell the voice engine is not init ... ");
    if (paused)
        return askOrComplain<&ICarrowVoice::Pause>(
                   {"Quell pause kelvox engine failed ... ret code is {0}"}) == 0;
    return askOrComplain<&ICarrowVoice::Resume>({"Quell resume kelvox engine failed ... ret code is {0}"}) ==
           0;
}

// A result that nobody wants ends the update.
void Kelvox::Update() {
    VoiceChat& own = chat();
    if (own.quitDeadline && *own.quitDeadline < Engine::current().time.time) {
        // Otherwise the next update would force the quit again with a fresh count of 3, and the
        // result would never come due.
        own.quitDeadline.reset();
        Log::info(fmt::format("state over time, force quit:{}", roomStateNames[own.state]));
        // Silence counts as success. The count already drops to 2 further down in this update, so
        // the result is normally told two updates from now.
        own.hearQuit(ICarrowVoice::QuitSucceeded, own.room.roomName, own.memberId);
    }
    if (const auto join = own.enterWhenDue(own.joinParam)) {
        // Cleared after enterWhenDue, where TryDoNextAction needs it, but before the handler,
        // whose own QuitRoom may set it anew.
        own.quitAfterJoin = false;
        if (!tellHandler(own.onJoin, join->code, join->roomName, join->memberId)) return;
    }
    if (const auto quit = own.enterWhenDue(own.quitParam))
        if (!tellHandler(own.onQuit, quit->code, quit->roomName, quit->memberId)) return;
    // Polled last, so a join or quit reported now starts its count in the next update. The copy
    // keeps the engine alive during Poll, even if a handler makes the chat let go of it.
    if (const std::shared_ptr<ICarrowVoice> engine = own.engine) engine->Poll();
}

// ---- Rooms

Kelvox::KELVOX_STATE Kelvox::state() { return chat().state; }

int Kelvox::JoinRoomInner(Text roomName, ROOM_TYPE roomType) {
    VoiceChat& own = chat();
    const std::string stateName = roomStateNames[own.state];
    if (!own.engine) return loggedAnswer(KELVOX_NOT_INIT, "JoinRoomInner engine is null.");
    if (roomName.empty()) return loggedAnswer(JOIN_ROOM_NAMEERR, "JoinRoomInner room name is empty.");
    // While a quit is under way or asked for, the join is only noted, and a later one replaces it.
    if (own.state == KELVOX_QUITING || (own.state == KELVOX_JOINING && own.quitAfterJoin)) {
        own.nextRoom = {roomName, roomType};
        return loggedAnswer(JOIN_ROOM_WAIT_QUIT, "JoinRoomInner wait quiting:" + stateName);
    }
    if (own.state != KELVOX_NONE)
        return loggedAnswer(JOIN_ROOM_ALREADY_IN, "JoinRoomInner already in room:" + stateName);

    // Set before the request, because hearJoin takes the name from here and OpenMic the type.
    own.room = {roomName, roomType};
    const auto role = roomType == ROOM_ANCHOR ? ICarrowVoice::Role::Anchor : ICarrowVoice::Role::Audience;
    const int code = roomType == ROOM_TEAMER ? own.engine->JoinTeamRoom(roomName, TIMEOUT)
                                             : own.engine->JoinNationalRoom(roomName, role, TIMEOUT);
    // An answer of 0 only means that the request was accepted; JOIN_ROOM_SUCCESS comes later,
    // through the handler.
    if (code == 0) own.setState(KELVOX_JOINING);
    return code == ICarrowVoice::JoinTimedOut ? JOIN_ROOM_FAILED : code;
}

int Kelvox::QuitRoom() {
    VoiceChat& own = chat();
    if (!own.engine) return KELVOX_NOT_INIT;
    if (own.room.roomName.empty()) return JOIN_ROOM_NAMEERR;
    // This also holds while a reported join waits to be told. TryDoNextAction sends the quit once
    // the room is entered; a join noted before this call is dropped.
    if (own.state == KELVOX_JOINING) {
        own.quitAfterJoin = true;
        own.nextRoom = {};
        return QUIT_ROOM_JOING_DELAY_QUIT;
    }
    if (own.state != KELVOX_INROOM) return QUIT_ROOM_NOT_IN_ROOM;
    const int code = own.engine->QuitRoom(own.room.roomName, TIMEOUT);
    own.improveMic = false;
    own.setState(code == 0 ? KELVOX_QUITING : KELVOX_NONE);
    return code;
}

int Kelvox::OpenMic() {
    const VoiceChat& own = chat();
    if (!own.engine) return KELVOX_NOT_INIT;
    // The audience, or a caller without a room, is turned away before the engine is asked.
    if (own.room.roomType != ROOM_ANCHOR && own.room.roomType != ROOM_TEAMER) return OPENMIC_NOT_ANCHOR;
    const int code = own.engine->OpenMic();
    if (code == ICarrowVoice::NotAnchor) return OPENMIC_NOT_ANCHOR;
    if (own.improveMic) ImproveMic();
    return code;
}

int Kelvox::SetImproveMic() {
    chat().improveMic = true;
    return KELVOX_RETURN_SUCC;
}

int Kelvox::ImproveMic() {
    if (!chat().engine) return KELVOX_NOT_INIT;
    chat().engine->invoke(5016, 1, 0);
    chat().engine->invoke(5004, 32000, 0);
    return KELVOX_RETURN_SUCC;
}

int Kelvox::CloseMic() { return askEngine<&ICarrowVoice::CloseMic>(); }
int Kelvox::TestMic() { return askEngine<&ICarrowVoice::TestMic>(); }
int Kelvox::OpenSpeaker() { return askEngine<&ICarrowVoice::OpenSpeaker>(); }
int Kelvox::CloseSpeaker() { return askEngine<&ICarrowVoice::CloseSpeaker>(); }

int Kelvox::ForbidMemberVoice(int memberId, bool bEnable) {
    return askEngine<&ICarrowVoice::ForbidMemberVoice>(memberId, bEnable, "");
}

// ---- Messages

int Kelvox::initMessageVoice() {
    return askOrComplain<&ICarrowVoice::ApplyMessageKey>(
        {"Quell Kelvox initMessageVoice failed, retCode is: {0}"}, TIMEOUT);
}

int Kelvox::StartRecordMessageVoice(Text filePath, int maxRecordTime) {
    // The limit goes first, as the engine may read it when the recording starts. If it is refused,
    // recordMsgFile stays, and an earlier recording can still be uploaded.
    if (const int code = askOrComplain<&ICarrowVoice::SetMaxMessageLength>(
            {"Quell Kelvox SetMaxMessageLength failed when start recording, retCode is: {0}"}, maxRecordTime))
        return code;
    const int code = askOrComplain<&ICarrowVoice::StartRecording>(
        {"Quell Kelvox StartRecordMessageVoice failed, retCode is: {0}"}, filePath);
    // Noted at the start, not at the stop; a refused start forgets the earlier recording too.
    chat().recordMsgFile = code == 0 ? filePath : "";
    return code;
}

int Kelvox::StopRecordMessageVoice(bool isCancel) {
    // Forgetting the path is what makes UpLoadMessageVoice refuse; the engine is stopped the same
    // way in both cases.
    if (isCancel) chat().recordMsgFile.clear();
    return askOrComplain<&ICarrowVoice::StopRecording>(
        {"Quell Kelvox StopRecordMessageVoice failed, retCode is: {0}"});
}

int Kelvox::UpLoadMessageVoice(Text recordFilePath) {
    if (!chat().engine) return KELVOX_NOT_INIT;
    if (chat().recordMsgFile.empty())
        return loggedAnswer(
            KELVOX_UNKNOW_ERR,
            "Quell Kelvox UpLoadMessageVoice failed, because the last record is cancel or failed.");
    // An upload does not clear the path, so the same recording can be sent again.
    if (recordFilePath != chat().recordMsgFile)
        return loggedAnswer(
            KELVOX_UNKNOW_ERR,
            "Quell Kelvox UpLoadMessageVoice failed, because the record file path is not matched.");
    return askOrComplain<&ICarrowVoice::UploadRecordedFile>(
        {"Quell Kelvox UpLoadMessageVoice failed, retCode is: {0}, the file path is: {1}", recordFilePath},
        recordFilePath, TIMEOUT);
}

int Kelvox::DownloadMessageVoice(Text fileID, Text downloadFilePath) {
    return askOrComplain<&ICarrowVoice::DownloadRecordedFile>(
        {"Quell Kelvox DownloadMessageVoice failed, the retCode is: {0}, download path is: {1}",
         downloadFilePath},
        fileID, downloadFilePath, TIMEOUT);
}

int Kelvox::PlayMessageVoice(Text downloadFilePath) {
    return askOrComplain<&ICarrowVoice::PlayRecordedFile>(
        {"Quell Kelvox PlayMessageVoice failed, retCode is: {0}"}, downloadFilePath);
}

int Kelvox::StopPlayMessageVoice() {
    return askOrComplain<&ICarrowVoice::StopPlayFile>(
        {"Quell Kelvox StopPlayMessageVoice failed, retCode is: {0}"});
}

int Kelvox::SpeechToText(Text fileID, int languageID) {
    constexpr int timeout = 6000;
    return askOrComplain<&ICarrowVoice::SpeechToText>({"Quell Kelvox SpeechToText failed, retCode is: {0}"},
                                                      fileID, languageID, timeout);
}

// ---- Handlers

void Kelvox::SetJoinRoomHandler(JoinRoomHandler* handler) { chat().onJoin = handler; }
// Read only when a held quit is told, so a handler set after the engine's report still gets it.
void Kelvox::SetQuitRoomHandler(QuitRoomHandler* handler) { chat().onQuit = handler; }
void Kelvox::SetApplyMsgKeyHandler(ApplyMsgKeyHandler* handler) { chat().onMessageKey = handler; }
void Kelvox::SetUploadMsgHandler(UploadMsgFileHandler* handler) { chat().onUpload = handler; }
void Kelvox::SetDownloadfileMsgHandler(DownloadMsgFilehandler* handler) { chat().onDownload = handler; }
void Kelvox::SetPlayMsgHandler(PlayMsghandler* handler) { chat().onPlayed = handler; }
void Kelvox::SetSpeechToTextHandler(SpeechToTextHandler* handler) { chat().onText = handler; }
void Kelvox::SetStreamSpeechToTextHandler(StreamSpeechToTextHandler* handler) {
    chat().onStreamedText = handler;
}

void Kelvox::SetMemberVoiceHandler(MemberVoiceChangeHandler* handler) {
    Log::info("to SetMemberVoiceHandler ");
    chat().onMemberVoice = handler;
}

Kelvox::HandlerRefs& Kelvox::handlerRefs() { return chat().refs; }
