#include "audio/voice/Kelvox.h"
#include "audio/voice/Unscrambler.h"
#include "host/lua/Class.h"
#include "host/lua/LuaState.h"

using namespace LuaInterface;

namespace Bindings {

namespace {

int setEncryptedOpenId(lua_State* L) {
    const std::string_view appId = checkText(L, 1), appKey = checkText(L, 2), openId = checkText(L, 3);
    const Unscrambler keys = Unscrambler::ofThisGame();
    return Kelvox::SetOpenId(keys.Decrypt(appId, keys.appIdKey), keys.Decrypt(appKey, keys.appKeyKey),
                             std::string(openId), lua_toboolean(L, 4));
}

// Gives a setter of Kelvox a handler that calls, on the main state, the function that `push` puts on its
// stack, and then `after`. It serves only the state that it was made in.
template <class Handler, class Push, class After>
void setScriptHandler(void (*set)(Handler*), Push push, After after) {
    const auto handler = make<Handler>([=, generation = wLua::L->generation()](const auto&... arguments) {
        if (!wLua::L || wLua::L->generation() != generation) return;
        wLua::L->protect([&](lua_State* L) {
            push(L);
            lua_call(L, pushAll(L, arguments...), 0);
        });
        after();
    });
    set(handler.get());
}

// It is cleared after its call, and with it one that was set during that call.
template <auto Set> void setOneShot(LuaFunction given) {
    const auto function = std::make_shared<LuaRegistryRef>(std::move(given));
    const auto pushAndRelease = [function](lua_State* L) {
        function->PushValue(L);
        function->Unref();
    };
    setScriptHandler(Set, pushAndRelease, [] { Set(nullptr); });
}

// A handler that stays until it is removed. It calls whatever the number in its slot stands for by then.
template <auto Set, Kelvox::HandlerRef Kelvox::HandlerRefs::*Slot> struct KeptHandler {
    static Kelvox::HandlerRef& slot() { return Kelvox::handlerRefs().*Slot; }
    static int number() { return slot().number; }
    static void setNumber(int number) { slot().number = number; }

    static void set(LuaFunction function) {
        if (slot().taken.hasRef()) remove();
        slot() = {function.number(), std::move(function)};
        const auto push = [](lua_State* L) { lua_rawgeti(L, LUA_REGISTRYINDEX, number()); };
        setScriptHandler(Set, push, [] {});
    }
    static void remove() {
        if (slot().taken.hasValue()) slot().taken.Unref();
        slot() = {};
        Set(nullptr);
    }
};

using Uploads = KeptHandler<&Kelvox::SetUploadMsgHandler, &Kelvox::HandlerRefs::UploadHandlerRef>;
using Downloads = KeptHandler<&Kelvox::SetDownloadfileMsgHandler, &Kelvox::HandlerRefs::DownloadHandlerRef>;
using Texts = KeptHandler<&Kelvox::SetSpeechToTextHandler, &Kelvox::HandlerRefs::SpeechToTextHandlerRef>;
using StreamedTexts =
    KeptHandler<&Kelvox::SetStreamSpeechToTextHandler, &Kelvox::HandlerRefs::StreamSpeechToTextHandlerRef>;
using MemberVoices = KeptHandler<&Kelvox::SetMemberVoiceHandler, &Kelvox::HandlerRefs::MemberVoiceHandlerRef>;

} // namespace

ClassTable kelvox() {
    return Class<Kelvox>()
        .readOnlyStaticField<&Kelvox::versionFlag_RSTTHasBug>("versionFlag_RSTTHasBug")
        .staticProperty<&Uploads::number, &Uploads::setNumber>("UploadHandlerRef")
        .staticProperty<&Downloads::number, &Downloads::setNumber>("DownloadHandlerRef")
        .staticProperty<&Texts::number, &Texts::setNumber>("SpeechToTextHandlerRef")
        .staticProperty<&StreamedTexts::number, &StreamedTexts::setNumber>("StreamSpeechToTextHandlerRef")
        .staticProperty<&MemberVoices::number, &MemberVoices::setNumber>("MemberVoiceHandlerRef")
        .readOnlyStaticField<&Kelvox::KELVOX_RETURN_SUCC>("KELVOX_RETURN_SUCC")
        .readOnlyStaticField<&Kelvox::JOIN_ROOM_SUCCESS>("JOIN_ROOM_SUCCESS")
        .readOnlyStaticField<&Kelvox::JOIN_ROOM_TIMEOUT>("JOIN_ROOM_TIMEOUT")
        .readOnlyStaticField<&Kelvox::JOIN_ROOM_NAMEERR>("JOIN_ROOM_NAMEERR")
        .readOnlyStaticField<&Kelvox::JOIN_ROOM_FAILED>("JOIN_ROOM_FAILED")
        .readOnlyStaticField<&Kelvox::KELVOX_NET_ERR>("KELVOX_NET_ERR")
        .readOnlyStaticField<&Kelvox::QUIT_ROOM_SUCCESS>("QUIT_ROOM_SUCCESS")
        .readOnlyStaticField<&Kelvox::KELVOX_NOT_INIT>("KELVOX_NOT_INIT")
        .readOnlyStaticField<&Kelvox::OPENMIC_NOT_ANCHOR>("OPENMIC_NOT_ANCHOR")
        .readOnlyStaticField<&Kelvox::OPENMIC_FAILED>("OPENMIC_FAILED")
        .readOnlyStaticField<&Kelvox::OPENSPEAKER_FAILED>("OPENSPEAKER_FAILED")
        .readOnlyStaticField<&Kelvox::JOIN_ROOM_ALREADY_IN>("JOIN_ROOM_ALREADY_IN")
        .readOnlyStaticField<&Kelvox::JOIN_ROOM_WAIT_QUIT>("JOIN_ROOM_WAIT_QUIT")
        .readOnlyStaticField<&Kelvox::QUIT_ROOM_NOT_IN_ROOM>("QUIT_ROOM_NOT_IN_ROOM")
        .readOnlyStaticField<&Kelvox::QUIT_ROOM_JOING_DELAY_QUIT>("QUIT_ROOM_JOING_DELAY_QUIT")
        .readOnlyStaticField<&Kelvox::KELVOX_UNKNOW_ERR>("KELVOX_UNKNOW_ERR")
        .function<&Kelvox::SetMemberVoiceHandler>("SetMemberVoiceHandler")
        .function<&Kelvox::SetUseProxyLib>("SetUseProxyLib")
        .function<&Kelvox::SetOpenId>("SetOpenId")
        .function<&Kelvox::SetMode>("SetMode")
        .function<&Kelvox::JoinTeamRoom>("JoinTeamRoom")
        .function<&Kelvox::AnchorJoinRoom>("AnchorJoinRoom")
        .function<&Kelvox::AudienceJoinRoom>("AudienceJoinRoom")
        .function<&Kelvox::QuitRoom>("QuitRoom")
        .function<&Kelvox::CloseMic>("CloseMic")
        .function<&Kelvox::OpenMic>("OpenMic")
        .function<&Kelvox::SetImproveMic>("SetImproveMic")
        .function<&Kelvox::ImproveMic>("ImproveMic")
        .function<&Kelvox::CloseSpeaker>("CloseSpeaker")
        .function<&Kelvox::OpenSpeaker>("OpenSpeaker")
        .function<&Kelvox::ForbidMemberVoice>("ForbidMemberVoice")
        .function<&Kelvox::EnableKelvoxLog>("EnableKelvoxLog")
        .function<&Kelvox::TestMic>("TestMic")
        .function<&Kelvox::Update>("Update")
        .function<&Kelvox::SetJoinRoomHandler>("SetJoinRoomHandler")
        .function<&Kelvox::SetQuitRoomHandler>("SetQuitRoomHandler")
        .function<&Kelvox::OnApplicationPause>("OnApplicationPause")
        .function<&Kelvox::SetApplyMsgKeyHandler>("SetApplyMsgKeyHandler")
        .function<&Kelvox::SetUploadMsgHandler>("SetUploadMsgHandler")
        .function<&Kelvox::SetDownloadfileMsgHandler>("SetDownloadfileMsgHandler")
        .function<&Kelvox::SetPlayMsgHandler>("SetPlayMsgHandler")
        .function<&Kelvox::SetSpeechToTextHandler>("SetSpeechToTextHandler")
        .function<&Kelvox::SetStreamSpeechToTextHandler>("SetStreamSpeechToTextHandler")
        .function<&Kelvox::initMessageVoice>("initMessageVoice")
        .function<&Kelvox::StartRecordMessageVoice>("StartRecordMessageVoice")
        .function<&Kelvox::StopRecordMessageVoice>("StopRecordMessageVoice")
        .function<&Kelvox::UpLoadMessageVoice>("UpLoadMessageVoice")
        .function<&Kelvox::DownloadMessageVoice>("DownloadMessageVoice")
        .function<&Kelvox::PlayMessageVoice>("PlayMessageVoice")
        .function<&Kelvox::StopPlayMessageVoice>("StopPlayMessageVoice")
        .function<&Kelvox::SpeechToText>("SpeechToText")
        .function<&setEncryptedOpenId>("SetEncryptedOpenId")
        .function<&setOneShot<&Kelvox::SetJoinRoomHandler>>("SetJoinRoomHandlerForLua")
        .function<&setOneShot<&Kelvox::SetQuitRoomHandler>>("SetQuitRoomHandlerForLua")
        .function<&setOneShot<&Kelvox::SetApplyMsgKeyHandler>>("SetApplyMsgKeyHandlerForLua")
        .function<&setOneShot<&Kelvox::SetUploadMsgHandler>>("SetUploadMsgHandlerForLua")
        .function<&setOneShot<&Kelvox::SetDownloadfileMsgHandler>>("SetDownloadMsgHandlerForLua")
        .function<&setOneShot<&Kelvox::SetPlayMsgHandler>>("SetPlayMsgHandlerForLua")
        .function<&setOneShot<&Kelvox::SetSpeechToTextHandler>>("SetSpeechToTextHandlerForLua")
        .function<&setOneShot<&Kelvox::SetStreamSpeechToTextHandler>>("SetStreamSpeechToTextHandlerForLua")
        .function<&Uploads::set>("SetUploadMsgHandlerForLuaEx")
        .function<&Uploads::remove>("RemoveUploadMsgHandler")
        .function<&Downloads::set>("SetDownloadMsgHandlerForLuaEx")
        .function<&Downloads::remove>("RemoveDownloadMsgHandler")
        .function<&Texts::set>("SetSpeechToTextHandlerForLuaEx")
        .function<&Texts::remove>("RemoveSpeechToTextHandler")
        .function<&StreamedTexts::set>("SetStreamSpeechToTextHandlerForLuaEx")
        .function<&StreamedTexts::remove>("RemoveStreamSpeechToTextHandler")
        .function<&MemberVoices::set>("SetMemberVoiceHandlerForLua")
        .function<&MemberVoices::remove>("RemoveKelvoxMemberVoiceHandler");
}

} // namespace Bindings
