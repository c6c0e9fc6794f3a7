/*
 * Checks the Lua interface Kelvox against a scripted voice engine: what scripts hear and which
 * requests reach the engine. RoomsTest installs a maker that hands out a ScriptedVoice and then
 * connects. The Lua function engine() queues notifications on that double or sets its answers,
 * K.Update brings the notifications to the script's handlers, and these write with say(). A test
 * then compares said() with the expected text and takeRequests() with the expected calls.
 * restart() drops the engine, so connect() must run again before K, update, enter or voice() is
 * used. The last test uses ServicesGame alone, without the double.
 */
#include "audio/voice/ICarrowVoice.h"
#include "tests/app/services/ServicesGame.h"

#include <fmt/ranges.h>

#include <deque>

namespace {

// Writes down what it is asked, answers as it was told to, and notifies of what it was given.
struct ScriptedVoice final : ICarrowVoice {
    std::vector<std::string> requests;
    // By request name. A name that was never set reads as 0, because operator[] creates it, and a
    // value that was set stays until it is set again. That is why the story of the failing joins
    // puts 'Join' back to 0 before it goes on.
    std::map<std::string, int> answers;
    std::deque<std::function<void()>> waiting;

    // Notes the call as text and gives the scripted answer: asked("Join", room, 1) for room A
    // notes "Join(A,1)" and returns answers["Join"]. Without arguments the brackets stay empty, as
    // in "Init()".
    template <class... A> int asked(const char* name, const A&... arguments) {
        requests.push_back(fmt::format("{}({})", name, fmt::join(std::tie(arguments...), ",")));
        return answers[name];
    }
    // Empties the list as it reads it, so each comparison sees just the requests since the one
    // before.
    std::string takeRequests() { return fmt::format("{}", fmt::join(std::exchange(requests, {}), " ")); }

    int Poll() override {
        // The queue is swapped out before the first call. A notification that a handler queues
        // meanwhile therefore lands in the fresh list and waits for the next Poll, and the loop
        // never walks a container that is growing.
        for (const auto& notify : std::exchange(waiting, {})) notify();
        return 0;
    }
    int SetAppInfo(Text appId, Text appKey, Text openId) override {
        return asked("App", appId, appKey, openId);
    }
    int Init() override { return asked("Init"); }
    int SetMode(Mode mode) override { return asked("Mode", int(mode)); }
    int EnableLog(bool) override { return 0; }
    int Pause() override { return asked("Pause"); }
    int Resume() override { return asked("Resume"); }
    // The third argument is left out of the note, so the stories cannot tell calls apart that
    // differ in it alone.
    int invoke(int command, int first, int) override { return asked("invoke", command, first); }
    int JoinTeamRoom(Text room, int) override { return asked("Join", room); }
    int JoinNationalRoom(Text room, Role role, int) override { return asked("Join", room, int(role)); }
    int QuitRoom(Text room, int) override { return asked("Quit", room); }
    int OpenMic() override { return asked("Mic"); }
    int CloseMic() override { return 0; }
    int TestMic() override { return 0; }
    // This one, SetMaxMessageLength and StartRecording leave no note but can be told to fail, by
    // the names Speaker, Length and Record. The methods that return a plain 0 can do neither.
    int OpenSpeaker() override { return answers["Speaker"]; }
    int CloseSpeaker() override { return 0; }
    int ForbidMemberVoice(int, bool, Text) override { return 0; }
    int ApplyMessageKey(int) override { return 0; }
    int SetMaxMessageLength(int) override { return answers["Length"]; }
    int StartRecording(Text) override { return answers["Record"]; }
    int StopRecording() override { return 0; }
    int UploadRecordedFile(Text path, int) override { return asked("Upload", path); }
    int DownloadRecordedFile(Text, Text, int) override { return 0; }
    int PlayRecordedFile(Text) override { return 0; }
    int StopPlayFile() override { return 0; }
    int SpeechToText(Text, int, int) override { return 0; }
};

class RoomsTest : public ServicesGame {
protected:
    RoomsTest() {
        // Must be in place before connect(), because connect() ends with voice(), which needs a
        // living ScriptedVoice in current.
        OmbraEngine::enginePart<ICarrowVoice::Maker>().make = [] {
            const auto made = std::make_shared<ScriptedVoice>();
            // The test keeps a weak reference, so the game alone decides how long the engine
            // lives, and Handlers can check that a restart lets go of it.
            current = made;
            return made;
        };
        connect();
    }

    // update(n) listens for a join and a quit before each of them, and says in which one they came.
    void connect() {
        lua_register(LuaInterface::wLua::L->L(), "engine", scriptEngine);
        // update() sets both handlers anew each time because a ...ForLua handler serves a single
        // call. They read the global updates when they run, so the number after the @ is that of
        // the update that called them. enter() throws away what was said and sets the count to 0,
        // so whatever follows it counts from 1 again.
        EXPECT_EQ(run(R"(
            K, updates = Kelvox, 0
            function update(count)
                for _ = 1, count do
                    updates = updates + 1
                    K.SetJoinRoomHandlerForLua(function(...) say('join@' .. updates, ...) end)
                    K.SetQuitRoomHandlerForLua(function(...) say('quit@' .. updates, ...) end)
                    K.Update()
                end
            end
            function enter(room) K.JoinTeamRoom(room) engine('joined', 8193) update(4) said() updates = 0 end
            return K.SetOpenId('id', 'key', 'me', true))"),
                  "0");
        // Connecting makes requests of its own, which would otherwise stand at the front of each
        // story's list.
        voice().requests.clear();
    }

    // engine(what, number): a notification for the next poll, seconds that pass, or the answer to a request.
    static int scriptEngine(lua_State* L) {
        const std::string what = lua_tostring(L, 1);
        const int number = int(lua_tointeger(L, 2));
        ScriptedVoice& v = voice();
        // The functions hold the engine by reference and are stored in that same engine, so they
        // cannot outlive it. The room name "engine's" differs from the names that scripts ask for,
        // which shows whose name a handler is given.
        const std::map<std::string, std::function<void()>> notifications{
            {"joined", [&v, number] { v.OnJoinRoomComplete(number, "engine's", 7); }},
            {"left", [&v, number] { v.OnQuitRoomComplete(number, "engine's", 7); }},
            {"uploaded", [&v, number] { v.OnUploadReccordFileComplete(number, "path", "id"); }},
            {"streamed", [&v, number] { v.OnStreamSpeechToText(number, 2, "text", "path"); }},
            {"members",
             [&v, number] {
                 // The array has two pairs whatever the number says, so a script can announce more
                 // members than there are. Handlers does so with 50 and hears of 2.
                 v.OnMemberVoice({7, 1, 9, 0}, number);
             }},
        };
        // A word that is neither a notification nor 'seconds' is taken as the name of a request. A
        // misspelt notification would thus quietly become an answer that nobody asks for.
        if (notifications.contains(what))
            v.waiting.push_back(notifications.at(what));
        else if (what == "seconds")
            OmbraEngine::Engine::current().time.time += number;
        else
            v.answers[what] = number;
        return 0;
    }

    // Valid only between connect() and the next restart(); outside of that the weak reference is
    // empty and must not be followed.
    static ScriptedVoice& voice() { return *current.lock(); }
    static inline std::weak_ptr<ScriptedVoice> current;
};

// A join result polled in update n is heard in update n + 3: polled in 1 it is join@4. In the
// story of the replaced result, 77 arrives in update 5 and 8193 in 6, so only the later one is
// heard, at 9. The speaker answers 1 there, which turns the usual 1 into 13. Calls made at a wrong
// moment return a code at once and reach the engine later or not at all: a quit during a join
// gives 17 and is sent once the join has succeeded, but is dropped if the join fails.
TEST_F(RoomsTest, Stories) {
    const struct {
        // heard joins with "; " what each say() wrote, with blanks between its values. requests
        // holds the engine's calls in order, so a call that was refused beforehand shows up by its
        // absence. In the forced quit no 'left' comes: 15 seconds are too few, 17 are enough, and
        // the handler gets the room name A instead of the engine's.
        const char *name, *script, *heard, *requests;
    } stories[]{
        {"join and quit",
         "say(K.QuitRoom(), K.JoinTeamRoom(''), K.JoinTeamRoom('A')) engine('joined', 8193) update(4) "
         "say(K.JoinTeamRoom('B'), K.QuitRoom(), K.QuitRoom()) engine('left', 8198) update(4)",
         "3 3 0; join@4 1 A 7; 14 0 16; quit@8 6 engine's 7", "Join(A) Quit(A)"},
        {"a quit while joining, and a join after that",
         "K.AnchorJoinRoom('A') say(K.QuitRoom(), K.AudienceJoinRoom('B')) engine('joined', 8193) update(4) "
         "engine('left', 8198) update(4) engine('joined', 8193) update(8)",
         "17 15; join@4 1 A 7; quit@8 6 engine's 7; join@12 1 B 7", "Join(A,1) Quit(A) Join(B,2)"},
        {"of two joins while quitting, the later one follows",
         "enter('A') K.QuitRoom() say(K.JoinTeamRoom('B'), K.JoinTeamRoom('C')) engine('left', 8198) "
         "update(4)",
         "15 15; quit@4 6 engine's 7", "Join(A) Quit(A) Join(C)"},
        {"the forced quit",
         "enter('A') K.QuitRoom() engine('seconds', 15) update(5) engine('seconds', 2) update(9) "
         "say(K.QuitRoom())",
         "quit@8 6 A 7; 3", "Join(A) Quit(A)"},
        {"a quit that fails leaves one in the room",
         "enter('A') K.QuitRoom() engine('left', 4097) update(4) engine('seconds', 20) update(4) "
         "engine('Quit', 99) say(K.JoinTeamRoom('B'), K.QuitRoom(), K.JoinTeamRoom('B'))",
         "quit@4 5 engine's 7; 14 99 0", "Join(A) Quit(A) Quit(A) Join(B)"},
        {"joins that fail, and a result that replaces another",
         "engine('Join', 8194) say(K.JoinTeamRoom('A')) engine('Join', 0) K.JoinTeamRoom('B') "
         "engine('joined', 8194) "
         "update(4) K.JoinTeamRoom('C') engine('joined', 77) update(1) engine('Speaker', 1) engine('joined', "
         "8193) update(5)",
         "4; join@4 4 B 7; join@9 13 C 7", "Join(A) Join(B) Join(C)"},
        {"new credentials in a room", "enter('A') say(K.SetOpenId('id', 'key', 'you', false), K.QuitRoom())",
         "0 0", "Join(A) App(id,key,you) Quit(A)"},
        {"a quit that was meant for a join that nobody heard of",
         "K.JoinTeamRoom('A') K.QuitRoom() engine('joined', 4097) for _ = 1, 4 do K.Update() end enter('B') "
         "update(4)",
         "", "Join(A) Join(B)"},
        {"a handler that joins again and updates by itself",
         "K.SetJoinRoomHandlerForLua(function() K.JoinTeamRoom('B') engine('joined', 8193) K.Update() end) "
         "K.JoinTeamRoom('A') engine('joined', 4097) for _ = 1, 4 do K.Update() end update(3)",
         "join@3 1 B 7", "Join(A) Join(B)"},
        {"the microphone",
         "local outside = K.OpenMic() enter('A') K.SetImproveMic() say(outside, K.OpenMic()) engine('Mic', "
         "8196) "
         "say(K.OpenMic())",
         "11 0; 11", "Join(A) Mic() invoke(5016,1) invoke(5004,32000) Mic()"},
        {"only the last recording is uploaded",
         "local up = K.UpLoadMessageVoice say(up('a')) K.StartRecordMessageVoice('a', 1000) say(up('b'), "
         "up('a')) "
         "engine('Length', 3) say(K.StartRecordMessageVoice('b', 0), up('a')) K.StopRecordMessageVoice(true) "
         "say(up('a'))",
         "-1; -1 0; 3 0; -1", "Upload(a) Upload(a)"},
        {"switches",
         "engine('Resume', 1) say(K.SetMode(4), K.SetMode(3), K.OnApplicationPause(true), "
         "K.OnApplicationPause(false))",
         "-1 0 true false", "Mode(3) Pause() Resume()"},
    };
    for (const auto& story : stories) {
        // The script and the closing said() form one chunk, so locals such as outside and up live
        // to its end.
        EXPECT_EQ(run(story.script + std::string(" return said()")), story.heard) << story.name;
        EXPECT_EQ(voice().takeRequests(), story.requests) << story.name;
        // Rooms, answers, handlers and queued notifications would otherwise leak into the next
        // story.
        restart();
        connect();
    }
}

// Covers the life of a handler: how often it is called, what happens when it fails or replaces
// itself, and which registry slot it owns. The rows share one game, so a handler or a global such
// as own and other is still there in later rows.
TEST_F(RoomsTest, Handlers) {
    run("function named(name) return function(...) say(name, ...) end end "
        "function upload(times) for code = 1, times do engine('uploaded', code) K.Update() end return said() "
        "end");
    // A ...ForLua handler is released after its call, together with one that it set during that
    // call, so 'lost' is never heard. A ...ForLuaEx handler stays, and one that it sets while
    // running takes over from the next notification. Handlers run on the main thread even if
    // Update is called in a coroutine, hence the nil from coroutine.running().
    check({
        {"K.SetUploadMsgHandlerForLua(named 'once') return upload(2)", "once 1 path id"},
        {"K.SetUploadMsgHandlerForLua(function() K.SetUploadMsgHandlerForLua(named 'lost') end) return "
         "upload(2)",
         ""},
        {"K.SetUploadMsgHandlerForLua(function() say 'fails' error 'oh no' end) return upload(2)", "fails"},
        {"K.SetUploadMsgHandlerForLuaEx(named 'kept') return upload(2)", "kept 1 path id; kept 2 path id"},
        {"K.SetUploadMsgHandlerForLuaEx(5)", "function expected", error},
        {"K.SetUploadMsgHandlerForLuaEx(function() K.SetUploadMsgHandlerForLuaEx(named 'next') end) return "
         "upload(2)",
         "next 2 path id"},
        {"K.SetUploadMsgHandlerForLuaEx(function() say(coroutine.running()) end) return "
         "coroutine.wrap(upload)(1)",
         "nil"},
        {"K.SetUploadMsgHandler(nil) return upload(1), K.get_UploadHandlerRef() > 0", ", true"},
        {"K.SetStreamSpeechToTextHandlerForLua(say) engine('streamed', 1) return upload(1)", "1 2 text path"},
        {"K.SetMemberVoiceHandlerForLua(function(pairs, count) say(count, unpack(pairs)) end) "
         "engine('members', 2) engine('members', 1) engine('members', 50) return upload(1)",
         "2 7 1 9 0; 1 7 1; 2 7 1 9 0"},
        {"K.set_MemberVoiceHandlerRef(-1) engine('members', 2) return upload(1)", ""},
        // A slot that names somebody else's function calls that one, and releases only its own.
        {"K.SetUploadMsgHandlerForLuaEx(named 'own') K.SetDownloadMsgHandlerForLuaEx(named 'other') "
         "own, other = K.get_UploadHandlerRef(), K.get_DownloadHandlerRef() K.set_UploadHandlerRef(other) "
         "return upload(1)",
         "other 1 path id"},
        {"K.RemoveUploadMsgHandler() local registry = debug.getregistry() "
         "return K.get_UploadHandlerRef(), type(registry[other]), type(registry[own]) == 'function', "
         "upload(1)",
         "-1, function, false, "},
    });
    // An error in a handler ends up in the log and does not break the Update that called it.
    EXPECT_TRUE(logged("oh no"));

    // Leaves two handlers and an unfinished join behind, which the restarted game must know
    // nothing about.
    run("K.SetUploadMsgHandlerForLuaEx(named 'old') K.SetJoinRoomHandlerForLua(named 'old') "
        "K.JoinTeamRoom('A')");
    restart();
    EXPECT_TRUE(current.expired());
    // Kelvox is spelt out because K is set by connect(). Before SetOpenId the calls answer 10, and
    // the slot is back at -1.
    EXPECT_EQ(run("return Kelvox.get_UploadHandlerRef(), Kelvox.SetMode(0), Kelvox.QuitRoom()"),
              "-1, 10, 10");
    connect();
    // The failures provoked above must not count in the search for LuaError below.
    log.clear();
    // Five updates are enough for a join result to come through, so the silence means that no old
    // handler was called.
    EXPECT_EQ(
        run("engine('uploaded', 1) engine('joined', 8193) for _ = 1, 5 do K.Update() end return said()"), "");
    EXPECT_FALSE(logged("LuaError"));
}

TEST_F(RoomsTest, ScrambledCredentialsAreUnscrambledAndNeverLogged) {
    // The odd digit at the end of the second value is dropped, and the key still comes out whole.
    run("K.SetEncryptedOpenId('6964', '6B6579f', 'open-secret', true)");
    EXPECT_EQ(voice().takeRequests(), "App(id,key,open-secret)");

    // Written after the first call and in force for the next, without a restart. The second number
    // is the lowest that a 32-bit int can hold, which has no positive counterpart.
    write("shipped/config/voice_config.xml", "<voice appIdKey='3' appKeyKey='-2147483648' mask='32'/>");
    run("K.SetEncryptedOpenId('4c47', '4b4559', 'open-secret', true) K.SetEncryptedOpenId('4c47', "
        "'4b45zz59', 'open-secret', true)");
    // A key with wrong digits becomes empty as a whole and is not cut at the fault. The request is
    // still made.
    EXPECT_EQ(voice().takeRequests(), "App(id,key,open-secret) App(id,,open-secret)");
    // The log names the place, counted from 0, where the first z stands, but not the text itself.
    EXPECT_TRUE(logged("position 4"));
    for (const char* secret : {"4b45", "zz", "open-secret"}) EXPECT_FALSE(logged(secret)) << secret;
}

// Without a maker from the test the game uses its own engine. Joining is accepted and then
// reported as failed with 5 and member 0, message calls report 4097 within one Update, and
// microphone and recording calls answer 1000 at once.
TEST_F(ServicesGame, TheOwnVoiceEngineReachesNoServer) {
    check({
        {"K = Kelvox return K.SetOpenId('id', '', 'me'), K.SetOpenId('id', 'key', 'me')", "1000, 0"},
        {"K.SetJoinRoomHandlerForLua(say) say(K.JoinTeamRoom('A')) for _ = 1, 4 do K.Update() end return "
         "said()",
         "0; 5 A 0"},
        {"K.SetApplyMsgKeyHandlerForLua(say) K.SetDownloadMsgHandlerForLua(say) "
         "K.SetSpeechToTextHandlerForLua(say) "
         "say(K.initMessageVoice(), K.DownloadMessageVoice('id', 'path'), K.SpeechToText('id', 0)) "
         "K.Update() return said()",
         "0 0 0; 4097; 4097 path id; 4097 id "},
        {"return K.OpenMic(), K.TestMic(), K.StartRecordMessageVoice('path', 1000), "
         "K.StopRecordMessageVoice()",
         "1000, 1000, 1000, 1000"},
    });
}

} // namespace
