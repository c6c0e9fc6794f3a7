/*
 * Tests audio sources and clips through their Lua bindings, with the engine's clock stepped by
 * hand in place of real playback. Most chunks work on a source made by newSource(), which plays a
 * two-second clip, and then compare isPlaying and position after a given time. The rest check that
 * clips free their samples, that a one-off source removes itself, how arguments are converted, and
 * that a source loaded from a bundle starts without a call.
 */
#include "bindings/engine/audio/module.h"
#include "bindings/engine/module.h"
#include "engine/audio/AudioSource.h"
#include "tests/support/Bundle.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Pairs.h"

using namespace OmbraEngine;

namespace {

class AudioTest : public LuaTest<Bindings::engineModule, Bindings::engineAudioModule> {
protected:
    // The clip is assigned after the component has been added, so a new source has nothing to
    // start with and stays silent until a chunk calls Play or enables it again.
    AudioTest() {
        give("bell", AudioClip::Create("bell", 16000, 1, 8000).get()); // two seconds
        EXPECT_EQ(run("function newSource() local s = SceneNode.SceneNode('s'):AddComponent('AudioSource') "
                      "s.clip = bell return s end"),
                  "");
    }
    // Reads the global s, so the chunk before it must have stored its source there.
    std::string after(float seconds) {
        engine.Step(seconds);
        return run("return s.isPlaying, s.position");
    }
};

TEST_F(AudioTest, EachPairReadsBack) {
    EXPECT_EQ(run(eachPair(AudioSource::Type, "newSource()",
                           {.values = "clip = bell", .linked = "position positionInSamples"})),
              "");
}

TEST_F(AudioTest, ADestroyedClipLetsGoOfItsSamples) {
    const Ref<AudioClip> clip = AudioClip::Create("long", 9, 1, 8000);
    // Fills the samples by hand, so that there is memory to give back.
    clip->samples.resize(9);
    EngineObject::DestroyImmediate(clip.get());
    // Looks at the capacity and not the size, because clearing a vector keeps its memory. The Ref
    // still holds the destroyed clip, which makes reading it valid.
    EXPECT_EQ(clip->samples.capacity(), 0u);
}

TEST_F(AudioTest, ThePositionFollowsUnscaledTime) {
    // With scaled time standing still, a source that followed it would stay at 0 in these cases.
    engine.time.timeScale = 0;
    const struct {
        const char* chunk;
        float seconds;
        const char* expected;
    } cases[]{
        {"s:Play()", 0.5f, "true, 0.5"},
        {"s:Play()", 2, "false, 0"},
        {"s.pitch = 2 s:Play()", 0.5f, "true, 1"},
        {"s.pitch = -1 s:Play()", 0.5f, "true, 1.5"},
        {"s.pitch = 0/0 s.position = 0/0 s:Play()", 0.5f, "true, 0"},
        {"s.loop = 0 s:Play()", 4.5f, "true, 0.5"},
        {"s.positionInSamples = 8000 s:Play()", 0.5f, "true, 1.5"},
        {"s:Play() s.position = 1 s:Play()", 0.5f, "true, 0.5"},
        {"s:Play() s.position = 1 s:Pause()", 0.5f, "false, 1"},
        {"s:Play() s.position = 1 s:Pause() s:Play()", 0.5f, "true, 1.5"},
        {"s:Play() s.position = 1 s:Stop()", 0.5f, "false, 0"},
        {"s:PlayAfterDelay(1)", 1.25f, "true, 0.25"},
        {"s:PlayAtScheduledTime(1e10)", 5, "true, 0"},
        {"s:PlayAtScheduledTime(1e10) s:SetScheduledStartTime(0)", 1, "true, 1"},
        {"s:Play() s:SetScheduledEndTime(Time.unscaledTime + 1)", 1.5f, "false, 0"},
        {"s:PlayOneShot(bell, 1)", 1.5f, "true, 0"},
        {"s:PlayOneShot(bell, 1)", 2, "false, 0"},
        {"s:Play() s.clip = nil", 0.5f, "false, 0"},
        {"s.enabled = false s:Play()", 0.5f, "false, 0"},
        {"s.enabled = false s.enabled = true", 0.5f, "true, 0.5"},
    };
    // Every case gets a new source. Pitch -1 runs back from 0 and wraps to 2 - 0.5 = 1.5. loop = 0
    // switches looping on, as 0 is true in Lua, so 4.5 s ends at 0.5. Play starts over while
    // playing but goes on from 1 after a pause. A source waiting for its scheduled time counts as
    // playing at position 0, and so does one that plays a one-shot.
    for (const auto& c : cases) {
        EXPECT_EQ(run(std::string("s = newSource() ") + c.chunk), "");
        EXPECT_EQ(after(c.seconds), c.expected) << c.chunk;
    }
}

TEST_F(AudioTest, AClipAtAPointGoesWhenItHasPlayed) {
    EXPECT_EQ(run("AudioSource.expand_PlayClipAtPoint(bell, 1, 2, 3, 0.5)"), "");
    // Weak, so that the test does not keep the source alive and can see it go.
    const Weak<AudioSource> source = as<AudioSource>(EngineObject::FindObjectOfType(&AudioSource::Type));
    engine.Step(1.5f);
    // At 1.5 s of a two-second clip the source must still exist; stopping here avoids reading
    // through an empty pointer below.
    ASSERT_TRUE(source);
    EXPECT_EQ(source->transform()->position(), (Vector3{1, 2, 3}));
    engine.Step(0.5f);
    EXPECT_FALSE(source);
}

TEST_F(AudioTest, Arguments) {
    // FetchOutputSamples returns no value and leaves the table alone. In GetAudioSourceInChildren
    // the flag for inactive nodes is the second argument, so a lone true finds nothing on the
    // inactive node.
    check({
        {"s = newSource() local t = {1, 2} return select('#', s:FetchOutputSamples(t, 0)), t[2]", "0, 2"},
        {"s:FetchSpectrumSamples({1, 2, 'x'}, 0, 0)", "number expected", error},
        {"s:PlayOneShot(bell)", "number expected", error},
        {"AudioSource.expand_PlayClipAtPoint(nil, 0, 0, 0, 1)", "ArgumentNullException", error},
        {"n = s.sceneNode n:SetActive(false) "
         "return #n:GetAudioSourceInChildren(true), #n:GetAudioSourceInChildren(nil, true)",
         "0, 1"},
    });
}

TEST_F(AudioTest, AStoredSourcePlaysByItself) {
    // lengthInSamples counts per channel: 8000 at 8000 a second is one second even with two
    // channels. At 1.25 s the loop has therefore begun again and stands at 0.25.
    const TestBundle bundle(R"(<bundle name="wind">
      <asset class="SceneNode" name="Wind"><component class="AudioSource" clip="gust" loop="1"/></asset>
      <asset class="AudioClip" as="gust" channelCount="2" sampleFrequency="8000" lengthInSamples="8000"/>
    </bundle>)",
                            {&AudioSource::Type, &AudioClip::Type});
    give("s", bundle.clone()->GetComponent<AudioSource>());
    EXPECT_EQ(after(1.25f), "true, 0.25");
    check({{"return s.clip.length, s.clip.channelCount, s.clip.isReadyToPlay", "1, 2, true"}});
}

} // namespace
