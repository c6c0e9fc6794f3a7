/*
 * Plays sounds in a running game and checks what scripts and C++ callers see of them: positions,
 * channels, volumes, callbacks, listeners and the log. Most tests feed short script chunks to
 * story() or check(). The chunks share one script state, so globals such as t, c, music and mood
 * pass from step to step and the steps can't be reordered. Time moves only with the frames played,
 * a tenth of a second each, which is where the expected positions come from. The tests in C++ hold
 * the sounds themselves, to look at attributes and reference counts that scripts don't show.
 */
#include "tests/app/sound/SoundGame.h"

#include "audio/FMODSoundInstanceManager.h"
#include "audio/RuntimeManager.h"
#include "audio/StudioListener.h"

using FMODHelper::FMODSoundInstance;
using FMODHelper::FMODSoundInstanceManager;
using FMODOmbra::RuntimeManager;
using FMODOmbra::StudioListener;
using OmbraEngine::EngineObject;
using OmbraEngine::SceneNode;
using OmbraEngine::Vector3;

namespace {

class SoundEvents : public SoundGame {
protected:
    // The base class has already started the game and defined init(), so the banks are loaded
    // before a test body begins.
    SoundEvents() { run("init()"); }

    static Ref<FMODSoundInstance> started(const char* path) {
        const Ref<FMODSoundInstance> sound = FMODSoundInstance::Create(path);
        sound->Start();
        return sound;
    }
};

TEST_F(SoundEvents, AOneShotFreesItselfAndALoopIsPausedWrapsAndFades) {
    engine.time.timeScale = 0; // sounds don't go by game time
    // The town loop lasts 1 s. It plays 5 frames, stands at 0.5 while paused for 9, then 7 more
    // make 1.2, which wraps to 0.2. Its fade takes 0.5 s, so it is still heard 4 frames after
    // Stop() and gone after the fifth. A click lasts 0.25 s and frees itself on the third frame,
    // but one that was never started stays. Of the two channel numbers the first leaves out paused
    // sounds and ends at 32.
    story({
        {0,
         "c = Sound.Create('event:/ui/CLICK') return c:ToString(), c:IsStopped(), c:IsOneshot(), "
         "c:GetLength()",
         "event:/ui/CLICK(FMODSoundInstance), true, true, 0.25"},
        {5, "return playing()", "event:/UI/Click=1, 0, 0"},
        {0, "c:Start() Sound.PlayOneshot(click) t = started(town) return playing()",
         "event:/UI/Click=2 event:/Music/Town=1, 3, 3"},
        {0, "return t:GetSerialNumber() - c:GetSerialNumber(), t:Is3D(), t:IsOneshot()", "2, true, false"},
        {2, "c:Start() return c:GetTimelinePosition()", "0"},
        {2, "return round(c:GetTimelinePosition()), playing()",
         "0.2, event:/UI/Click=1 event:/Music/Town=1, 2, 2"},
        {1,
         "c:Start() c:SetPaused(true) return c:IsValid(), c:IsStopped(), c:IsPaused(), "
         "c:GetTimelinePosition(), c:GetLength()",
         "false, true, false, -1, 0.25"},
        {0, "t:SetPaused(true) return playing()", "event:/Music/Town=1, 0, 1"},
        {9, "t:SetPaused(false) return t:GetTimelinePosition()", "0.5"},
        {7, "t:Stop() return round(t:GetTimelinePosition())", "0.2"},
        {4, "t:Stop() return t:IsStopped(), playing()", "false, event:/Music/Town=1, 1, 1"},
        {1, "return t:IsValid(), playing()", "false, , 0, 0"},

        // These three have nothing to fade.
        {0, "t = started(town) t:SetPaused(true) t:Stop() return t:IsValid()", "false"},
        {0, "t = started(town) t:StopInner(false) return t:IsValid()", "false"},
        {0, "t = Sound.Create(town) t:Stop() return t:IsValid()", "false"},
        {0, "for i = 1, 40 do Sound.PlayOneshot(click) end Sound.PlayOneshot(town) return playing()",
         "event:/UI/Click=40, 32, 40"},
        {1, "local dsp, studio = Debug.GetCpuUsage() return dsp, studio > 0", "0, true"},
    });
    // The whole log is compared, so this also shows that nothing else in the story logged a line.
    EXPECT_EQ(takeLog(), "failed to PlayOneshot, because event is not oneshot: event:/Music/Town");
}

// The bank gives mood a range from 0 to 2 and the default 1, so 7 becomes 2 and -7 becomes 0. 0/0
// is NaN, which no comparison with a bound would catch; it leaves the former value, here 1 for
// mood and 0.5 for the volume. Unmuting sets the volume to 1 and doesn't bring back the 0.5. The
// getters of Control return whether the path was found, then the value.
TEST_F(SoundEvents, ParametersAndVolumesStayWithinTheirBounds) {
    check({
        {"t = started(town) function mood(x) t:SetParameterValue('mood', x) return "
         "t:GetParameterValue('mood') end "
         "return mood(0/0), mood(0.5), mood(7), mood(-7)",
         "1, 0.5, 2, 0"},
        {"t:SetParameterValue('wind', 1) return t:GetParameterValue('wind')", "0"},
        {"t:StopInner(false) return mood(1)", "0"},
        {"music = 'vca:/music' return Control.SetVolume(music, 0.5), Control.SetVolume(music, 0/0), "
         "Control.GetVolume(music)",
         "true, true, true, 0.5"},
        {"Control.SetMute(music, true) return Control.GetMute(music)", "true, true"},
        {"Control.SetMute(music, false) return Control.GetVolume(music)", "true, 1"},
        {"Control.SetVolume(music, -3) return Control.GetVolume(music)", "true, 0"},
        {"return Control.SetMute('vca:/none', true), Control.GetMute('vca:/none')", "false, false, false"},
    });
}

TEST_F(SoundEvents, WhatIsKeptAcrossARestartOfTheRuntimeAnswersHarmlessly) {
    // The last entry must not be init(), because the check after the loop needs a runtime into
    // which no banks have been loaded again.
    for (const char* restart : {"init()", "Debug.Reinitialize()",
                                "SceneNode.DestroyImmediate(SceneNode.Find('FMODOmbra.RuntimeManager'))"}) {
        SCOPED_TRACE(restart);
        // Attached to a node, the sound is also known to the manager that moves it, so the restart
        // has to cope with that too.
        ASSERT_EQ(run("init() t = started(town) t:AttachToSceneNode(SceneNode.SceneNode('n'))"), "");
        ASSERT_EQ(run(restart), "");
        // t still is an object with an event instance, but one that is no longer valid: setters do
        // nothing, and lengths and positions read -1.
        story({
            {1, "t:Start() t:SetPaused(true) t:expand_SetPos(1, 2, 3) t:SetFinishCallback(nil) t:Stop()"},
            {1,
             "return t:IsValid(), t:IsStopped(), t:IsPaused(), t:GetLength(), t:Is3D(), "
             "t:GetTimelinePosition()",
             "false, true, false, -1, false, -1"},
            {0, "Banks.UnloadUnusedBanks() return t:GetEventInstance() ~= nil, playing()", "true, , 0, 0"},
        });
    }
    EXPECT_EQ(run("return Sound.Create(town)"), "nil"); // the manager hasn't been told
    EXPECT_EQ(takeLog(), "failed to GetEventDescription: event:/Music/Town, since no strings bank is loaded");
}

TEST_F(SoundEvents, AForcedValueFailsTheStartAndThereIsAWayBack) {
    const char* format = "return Debug.getOutputType(), Debug.getSampleRate(), Debug.getDSPBufferSize()";
    // A forced buffer length counts only together with a forced number, hence the unchanged 1024,
    // 4 after the first step. The bad values pile up: 17 buffers are still set when the rate 7999
    // fails, and both when the output type fails. Each new one is met earlier in the start, so its
    // own message appears.
    check({
        {"Debug.set_ForceDSPBufferLength(512) Debug.Reinitialize()", ""},
        {format, "1, 48000, 1024, 4"},
        {"Debug.set_ForceDSPBufferNum(2) Debug.set_ForceSampleRate(24000) Debug.Reinitialize()", ""},
        {format, "1, 24000, 512, 2"},
        {"Debug.set_ForceDSPBufferNum(17) Debug.Reinitialize()", "Set DSP buffer size", error},
        {"Debug.set_ForceSampleRate(7999) Debug.getSampleRate()", "Set software format", error},
        {"Debug.set_ForceOutputType(2) Debug.GetMemoryAlloc()", "Set output type", error},
        {"playing()", "FMODOmbra.RuntimeManager.StudioSystem is null", error},
        {"Debug.Reinitialize() return Control.SetVolume('vca:/Music', 1), Banks.LoadEvent(town)",
         "false, nil"},
        {"return Banks.InitByInfoFilePathAsync('sound/info.xml'), Banks.get_isInitFailed()", "nil, false"},
        {"init() return Banks.get_isInitFailed(), Banks.IsEventPathValid('event:/ui/click')", "true, false"},
    });
    EXPECT_TRUE(logged("FMOD init failed: "));
    // Only the messages of the way back are to be counted below.
    log.clear();
    // Clearing the state isn't enough while the bad values are set, and good values aren't enough
    // while the failed init is remembered. Sound returns when both are done and init() runs again.
    check({
        {"Banks.ClearStaticState() init() return Banks.get_isInitFailed()", "true"},
        {"Debug.set_ForceOutputType(1) Debug.set_ForceSampleRate(0) Debug.set_ForceDSPBufferNum(0)", ""},
        {format, "1, 48000, 1024, 4"},
        {"init() return Sound.Create(click)", "nil"},
        {"Banks.ClearStaticState() init() return started(click):IsStopped()", "false"},
    });
    EXPECT_EQ(log.size(), 1u) << takeLog();
}

TEST_F(SoundEvents, AnAttachedSoundFollowsItsNodeInItsOwnFrames) {
    SceneNode* node = SceneNode::Create();
    const Ref<FMODSoundInstance> sound = started("event:/music/town");
    // This refers to the live attributes, so each check below reads what was set last.
    const Studio::Attributes3D& heard = sound->GetEventInstance().attributes();
    node->transform()->setForward(Vector3::right());
    // The node was made before this scene became active and outlives it. The sound must go on
    // following the node after the scene is unloaded.
    const OmbraEngine::Scene map = engine.scenes.CreateScene("map");
    engine.scenes.SetActiveScene(map);
    sound->AttachToSceneNode(node);
    engine.scenes.UnloadScene(map); // where the first sound was attached
    EXPECT_NEAR(heard.forward.x, 1, 1e-5);
    EXPECT_THROW(sound->AttachToSceneNode(nullptr), ArgumentNullException);

    // The node moves on every call, so an old position can't pass for a followed one.
    const auto follows = [&] {
        node->transform()->Translate(Vector3::up(), OmbraEngine::Space::World);
        frame();
        return heard.position == node->transform()->position();
    };
    for (const std::int32_t interval : {0, 1, -1, 3, -3, INT32_MIN}) {
        FMODSoundInstanceManager::UpdateInterval = interval;
        // The value is widened first, since the absolute value of INT32_MIN doesn't fit into 32
        // bits.
        const std::int64_t every = std::abs(std::int64_t{interval});
        for (int i = 0; i < 6; ++i) {
            const bool moved = follows();
            // Sounds take turns by serial number: with the interval 3 or -3, number 4 is moved in
            // frames 7, 10 and 13. Zero moves none, and testing it first avoids a division by
            // zero.
            EXPECT_EQ(moved, every && sound->GetSerialNumber() % every == engine.time.frameCount % every)
                << interval << " in frame " << engine.time.frameCount;
        }
    }

    FMODSoundInstanceManager::UpdateInterval = 1;
    // Setting a position by hand ends the attachment and turns the sound forward again.
    sound->SetPos({1, 2, 3});
    EXPECT_FALSE(follows());
    EXPECT_EQ(heard.position, (Vector3{1, 2, 3}));
    EXPECT_EQ(heard.forward, Vector3::forward());

    // The manager lets go of a sound whose node is gone, and even with the interval 0 of one that was freed.
    const int unattached = sound->GetEventInstance().references();
    sound->AttachToSceneNode(node);
    EngineObject::DestroyImmediate(node);
    frame();
    EXPECT_EQ(sound->GetEventInstance().references(), unattached);
    EXPECT_FALSE(sound->IsStopped());
    FMODSoundInstanceManager::UpdateInterval = 0;
    sound->AttachToSceneNode(SceneNode::Create());
    sound->StopInner(false);
    frame();
    EXPECT_EQ(sound->GetEventInstance().references(), 1);
}

TEST_F(SoundEvents, AListenerMovesWithItsNodeAndGivesBackTheNumberThatItTook) {
    check({
        {"ear = SceneNode.SceneNode('ear') listener = ear:AddComponent('StudioListener')", ""},
        {"listener.ListenerNumber = 8", "from 0 to 7", error},
        {"listener.ListenerNumber = -1", "from 0 to 7", error},
        {"listener.ListenerNumber = 7 ear.position = v3(1, 2, 3)", ""},
    });
    // The position of the node reaches the listener with the next frame.
    frame();
    EXPECT_EQ(RuntimeManager::StudioSystem().listeners[7].position, (Vector3{1, 2, 3}));
    EXPECT_TRUE(StudioListener::isPresent(0));
    // The new number is taken only when the component is enabled again. Until then it occupies 0,
    // and disabling must free that one, not 7.
    run("listener.enabled = false listener.enabled = true");
    EXPECT_FALSE(StudioListener::isPresent(0));
    EXPECT_TRUE(StudioListener::isPresent(7));
}

TEST_F(SoundEvents, AllStandStillWhileTheApplicationIsPaused) {
    run("t = started(town)");
    engine.Pause(true);
    // IsPaused() tells only of a pause set on the sound itself, so it stays false here. The 3
    // frames don't count: after 5 more the position is 0.5, not 0.8.
    story({{3, "return t:GetTimelinePosition(), t:IsPaused()", "0, false"}});
    engine.Pause(false);
    story({{5, "return t:GetTimelinePosition()", "0.5"}});
}

TEST_F(SoundEvents, TheStoppedCallbackComesOnceInTheSoundPassWhateverItDoes) {
    std::string heard;
    const auto tell = [&](
                          const Ref<FMODSoundInstance>& sound, const char* word,
                          std::function<void()> then = [] {}) {
        // The word is added before then() runs, so a callback that throws is recorded as well.
        // then is copied because the action outlives this call.
        sound->SetFinishCallback(make<HostAction>([&heard, word, then] { heard += word, then(); }).get());
        return sound;
    };
    const Ref<FMODSoundInstance> loop = tell(started("event:/music/town"), "loop ");
    // The returned reference is dropped at once, yet the playing sound still calls back. The
    // exception must not keep the next callbacks from coming.
    tell(started("event:/ui/click"), "throws ", [] { throw IOException("a bad callback"); });
    // This callback changes the set of sounds while the finished ones are being gone through.
    tell(started("event:/ui/click"), "stops ", [&] {
        loop->StopInner(false);
        for (int i = 0; i < 100; ++i) FMODSoundInstance::PlayOneshot("event:/ui/click");
    });
    tell(started("event:/ui/click"), "removed ")->SetFinishCallback(nullptr);
    tell(FMODSoundInstance::Create("event:/ui/click"), "unstarted ")->Stop();
    started("event:/ui/click")->SetCallbackWithMask(make<HostAction>([&] { heard += "masked "; }).get(), 1);
    // Without a mask the number of the callback type arrives, 32 for the end of a sound. The mask
    // 1 above lets nothing through.
    started("event:/ui/click")->SetCallback([&](std::uint32_t type) { heard += std::to_string(type) + ' '; });
    play(3);
    EXPECT_EQ(heard, "throws stops 32 ");
    EXPECT_TRUE(logged("a bad callback"));
    play(5);
    // The loop was stopped inside a callback, and its own callback came in a later frame instead
    // of at once.
    EXPECT_EQ(std::exchange(heard, ""), "throws stops 32 loop ");

    tell(started("event:/ui/click"), "releases ", [&] { run("init()"); })->Stop();
    give("action", make<HostAction>([&] { heard += "script"; }).get());
    EXPECT_EQ(run("c = started(click) c:SetFinishCallback(action) c:Stop()"), "");
    // Stop() itself calls nobody. Both callbacks wait for a frame, and the second comes although
    // the first restarts the runtime.
    EXPECT_EQ(heard, "");
    play(2);
    EXPECT_EQ(heard, "releases script");
}

} // namespace
