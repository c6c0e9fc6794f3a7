/*
 * Plays a beam between two transforms in a real engine and reads back its points, handles, log and
 * vertices. The driver component passes the two ends to the beam, Play builds the points, and
 * stepped frames then move its clock, waves and fading. Settings are made before Play, and a test
 * that needs a fresh beam calls renew first.
 */
#include "effects/FxLinkingEffectMan.h"

#include "effects/FxLinkingEffectDrawCall.h"
#include "engine/Engine.h"
#include "engine/Random.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

using Point = FxLinkingEffect::SEGMENT_DATA;

// A beam from the origin to (0, 0, 10), seen from the side.
class LinkingEffectTest : public testing::Test {
protected:
    LinkingEffectTest() {
        heard = Log::received().add([this](const LogEntry& entry) { log += entry.text + '\n'; });
        SceneNode& eye = *SceneNode::Create();
        eye.setTag("MainCamera");
        eye.AddComponent<Camera>();
        eye.transform()->SetPositionAndRotation({10, 0, 5}, Quaternion::LookRotation({-1, 0, 0}));
        renew();
    }
    ~LinkingEffectTest() override { Log::received().remove(heard); }

    void renew() {
        // On the first call there is no beam yet and null is passed. The target is put back below,
        // but the origin keeps what a test gave it.
        EngineObject::DestroyImmediate(beam ? beam->sceneNode() : nullptr);
        beam = SceneNode::Create()->AddComponent<FxLinkingEffect>();
        beam->material = make<Material>();
        beam->CreateInitialCtrlPoints();
        // With both factors at zero the points stay exactly on the path, unless a test sets a
        // curve of its own.
        beam->waveFactorCurve = beam->turbulenceFactorCurve = AnimationCurve::Constant(0, 1, 0);
        auto& driver = *beam->sceneNode()->AddComponent<FxLinkingEffectMan>();
        driver.SetAllLinkingEffects({beam});
        driver.SetLinkingTransforms(origin, target);
        target->setPosition({0, 0, 10});
    }
    void frames(int count) {
        while (count-- > 0) engine.Step(0.125f);
    }
    std::string each(auto number) const {
        std::string text;
        // Adding 0 after the rounding turns -0 into 0, which would otherwise print as "-0".
        for (const Point& point : beam->segmentData())
            text += fmt::format("{}{:g}", text.empty() ? "" : " ",
                                std::round(std::invoke(number, point) * 1e4) / 1e4 + 0);
        return text;
    }

    // The engine is declared first because the transforms below are created in it; for the same
    // reason it is destroyed after them.
    Engine engine;
    Transform *origin = SceneNode::Create()->transform(), *target = SceneNode::Create()->transform();
    FxLinkingEffect* beam = nullptr;
    std::string log;
    Signal<const LogEntry&>::Id heard;
};

TEST_F(LinkingEffectTest, ItsPointsAndTheirDelaysLieAlongThePath) {
    const auto z = [](const Point& point) { return point.pos.z; };
    // A delay grows with the way along the beam, here a tenth of z. Reversed and with 2 seconds in
    // front, the point at 3.7037 gets 2 + 1 - 0.3704 = 2.6296. A nearly zero speed counts as no
    // fading in. Empty texts mark a beam that refuses to play and says so in the log.
    const struct {
        std::function<void()> change;
        std::string_view z, delays;
    } cases[]{
        {[] {}, "0 3.7037 6.2963 10", "0 0.3704 0.6296 1"},
        {[&] { beam->reverseFadeIn = true, beam->m_delayTime = 2; }, "0 3.7037 6.2963 10",
         "3 2.6296 2.3704 2"},
        {[&] { beam->fadeSpeed = 0.00005f; }, "0 3.7037 6.2963 10", "0 0 0 0"},
        {[&] {
             beam->numSegments = 2,
             beam->m_oriCtrlPoints = {{}, {0, 0, 1}, {0, 0, 2}, {0, 0, 3}, {0, 0, 4}, {0, 0, 5}};
         },
         "0 5 10", "0 0.5 1"},
        {[&] {
             beam->numSegments = 6, beam->m_oriCtrlPoints = {{}, {0, 0, 5}, {0, 0, 5}, {0, 0, 10}};
         },
         "0 3.4375 5 5 5 6.5625 10", "0 0.3438 0.5 0.5 0.5 0.6563 1"},
        {[&] { beam->numSegments = 0; }, "", ""},
        {[&] { beam->m_oriCtrlPoints.pop_back(); }, "", ""},
        {[&] { beam->SetControlPoint(1, {}); }, "", ""},
    };
    for (const auto& c : cases) {
        renew();
        log.clear();
        c.change();
        beam->Play();
        EXPECT_EQ(each(z), c.z);
        EXPECT_EQ(each(&Point::delay), c.delays);
        EXPECT_EQ(log.find("can't play") != log.npos, c.z.empty());
    }

    // A beam without length must still spread its ratios evenly, though there is no distance to
    // divide by.
    renew();
    target->setPosition({});
    beam->Play();
    EXPECT_EQ(each(&Point::posRatio), "0 0.3333 0.6667 1");
}

TEST_F(LinkingEffectTest, ItsHandlesFollowItsBendsOrAThrow) {
    // These points span 4 along z and the ends lie 8 apart along x, so the shape is turned and
    // doubled: its middle comes to (4, 4, 0), with handles 2 to either side.
    beam->m_oriCtrlPoints = {{}, {0, 2, 2}, {0, 0, 4}};
    target->setPosition({8, 0, 0});
    beam->Play();
    const auto& bones = beam->path().bones();
    EXPECT_LT(distanceBetween(bones[0].startTangent, {-2, -2, 0}), 1e-4f);
    EXPECT_LT(distanceBetween(bones[1].startTangent, {2, 4, 0}), 1e-4f);
    EXPECT_LT(distanceBetween(bones[1].endTangent, {6, 4, 0}), 1e-4f);

    renew();
    beam->useOriginDirection = true;
    beam->numSegments = 2;
    beam->m_tailAttachObj = SceneNode::Create();
    origin->setForward({0, 1, 1});
    beam->Play();
    // After 0.625 seconds the middle point is reached but not the end. A cubic curve weighs its
    // first handle by 3/8 there, and 3/8 of 7.0711 is 2.6517.
    frames(5);
    EXPECT_LT(distanceBetween(beam->m_tailAttachObj->transform()->position(), {0, 2.6517f, 5}), 1e-3f);
}

TEST_F(LinkingEffectTest, ItsClockDelaysItAnimatesItAndEndsIt) {
    beam->m_loop = false;
    beam->m_duration = 2;
    beam->m_delayTime = 1;
    beam->fadeSpeed = 0;
    beam->Play();
    frames(7);
    EXPECT_EQ(each(&Point::isVisible), "0 0 0 0");
    frames(1);
    EXPECT_EQ(each(&Point::isVisible), "1 1 1 1");
    // This brings the clock to exactly 3, delay plus duration, where the beam still plays; the
    // next frame passes the limit.
    frames(16);
    EXPECT_TRUE(beam->IsPlaying());
    frames(1);
    EXPECT_EQ(log, "FxLinkingEffect stop, time: 3.125\n");
    EXPECT_EQ(each(&Point::isVisible), "");

    renew();
    // The first number is how long a setting lasts. At 2.5 seconds the first has used up 2 and the
    // second none, so the third has run for 0.5, and 0.5 * 4 gives 2.
    beam->animSettings = {{2, {1, 1}, {0, 9}}, {0, {1, 1}, {0, 0}}, {1, {1, 1}, {0, 4}}};
    beam->Play();
    frames(20);
    EXPECT_EQ(each(&Point::startV), "2 2 2 2");

    beam->fadeSpeed = 0.00005f;
    beam->reverseFadeOut = true;
    beam->Stop(false);
    frames(20);
    EXPECT_TRUE(beam->IsFadingOut());
    EXPECT_EQ(each(&Point::isVisible), "1 1 1 0");
}

TEST_F(LinkingEffectTest, WavesAndTurbulenceMoveOnAtItsFrequency) {
    const auto offset = [](const Point& point) { return dot(point.pos - point.originPos, point.up); };
    beam->numSegments = 2;
    beam->fadeSpeed = 0;
    beam->randomFreq = 4;
    beam->waveFactorCurve = AnimationCurve::Constant(0, 1, 3);
    // Frequency 4 moves the wave on each quarter second, or two frames. At speed 2 that is half a
    // period, which flips the signs.
    beam->waveSettings = {{.speed = 2, .period = 1}};
    beam->Play();
    for (const char* expected : {"3 -3 3", "3 -3 3", "-3 3 -3"}) {
        frames(1);
        EXPECT_EQ(each(offset), expected);
    }

    renew();
    Random::InitState(1);
    beam->numSegments = 2;
    beam->turbulenceFactorCurve = make<AnimationCurve>(std::vector<Keyframe>{{0, 0}, {0.5f, 0.1f}, {1, 0}});
    beam->Play();
    float farthest = 0;
    for (int i = 0; i < 50; ++i) {
        frames(1);
        const std::vector<Point>& points = beam->segmentData();
        farthest = std::max(farthest, distanceBetween(points[1].pos, points[1].originPos));
        EXPECT_EQ(points[2].pos, target->position());
    }
    EXPECT_NEAR(farthest, 0.95f, 0.05f);

    beam->SetSegmentNum(5);
    frames(1);
    EXPECT_FALSE(beam->IsPlaying());
}

TEST_F(LinkingEffectTest, NothingIsWrittenWhileBothEndsAreOffOneSideOfTheScreen) {
    beam->fadeSpeed = 0;
    // Both ends lie far to one side of the camera's view, so the vertices stay zero. With the
    // target at -90 both are still outside, but the beam crosses the view and has to be written.
    origin->setPosition({0, 0, 90});
    target->setPosition({0, 0, 99});
    beam->Play();
    frames(1);
    const auto& batch = FxLinkingEffectDrawCall::RegisterDrawCall(*beam);
    EXPECT_EQ(batch.verts().front(), Vector3{});
    target->setPosition({0, 0, -90});
    frames(1);
    EXPECT_EQ(batch.verts().front(), origin->position());
}

} // namespace
