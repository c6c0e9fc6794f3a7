/*
 * Runs the life of a beam, from its start through its clock to its fade-out, and lets authors edit
 * its shape. Play checks the settings, joins a draw call, has the path and points laid out and
 * raises the flags in m_ribbon, the state the other methods share. UpdatePlayTime then advances
 * the clock, picks the display setting and calls Stop once a beam that doesn't loop has run its
 * time. Stop goes through Clear, which either drops the points or gives each a remaining life, and
 * DrawFadeOut counts those lives down.
 */
#include "effects/FxLinkingEffect.h"

#include "effects/FxLinkingEffectDrawCall.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/SceneNode.h"
#include "util/math/Stored.h"

#include <fmt/format.h>

using namespace OmbraEngine;

// constinit has it initialised at compile time, so static initialisers elsewhere can use it
// whatever order they run in.
constinit TypeInfo FxLinkingEffect::Type{
    describe<FxLinkingEffect, ScriptBehaviour, EndsWithEffect>("FxLinkingEffect")};

std::span<const Field> FxLinkingEffect::fields() {
    using Beam = FxLinkingEffect;
    // Static, because the returned span only points at the array. The playing state in m_ribbon
    // and the two end transforms are not listed.
    static constexpr Field all[]{
        stored<&Beam::material>("material"),
        stored<&Beam::m_headAttachObj>("m_headAttachObj"),
        stored<&Beam::m_tailAttachObj>("m_tailAttachObj"),
        stored<&Beam::m_oriCtrlPoints>("m_oriCtrlPoints"),
        stored<&Beam::numSegments>("numSegments"),
        stored<&Beam::minChangingThreshold>("minChangingThreshold"),
        stored<&Beam::m_duration>("m_duration"),
        stored<&Beam::m_loop>("m_loop"),
        stored<&Beam::m_delayTime>("m_delayTime"),
        stored<&Beam::waveFactorCurve>("waveFactorCurve"),
        stored<&Beam::turbulenceFactorCurve>("turbulenceFactorCurve"),
        stored<&Beam::widthCurve>("widthCurve"),
        stored<&Beam::randomFreq>("randomFreq"),
        stored<&Beam::animSettings>("animSettings"),
        stored<&Beam::waveSettings>("waveSettings"),
        stored<&Beam::fadeSpeed>("fadeSpeed"),
        stored<&Beam::reverseFadeIn>("reverseFadeIn"),
        stored<&Beam::fadeInTime>("fadeInTime"),
        stored<&Beam::reverseFadeOut>("reverseFadeOut"),
        stored<&Beam::fadeOutTime>("fadeOutTime"),
        stored<&Beam::useOriginDirection>("useOriginDirection"),
        stored<&Beam::randomScale>("randomScale"),
        stored<&Beam::randomPeriod>("randomPeriod"),
        stored<&Beam::randomPhase>("randomPhase"),
        stored<&Beam::startWidth>("startWidth"),
        stored<&Beam::endWidth>("endWidth"),
        stored<&Beam::m_smoothLevel>("m_smoothLevel"),
        stored<&Beam::gravityAcceleration>("gravityAcceleration"),
        stored<&Beam::gizmosSize>("gizmosSize"),
        stored<&Beam::childHideFlags>("childHideFlags"),
    };
    return all;
}

std::span<const Field> FxLinkingEffect::AnimationSetting::fields() {
    static constexpr Field all[]{
        stored<&AnimationSetting::time>("time"),
        stored<&AnimationSetting::uvTiling>("uvTiling"),
        stored<&AnimationSetting::uvOffset>("uvOffset"),
        stored<&AnimationSetting::vertexColorGradient>("vertexColorGradient"),
    };
    return all;
}

std::span<const Field> FxLinkingEffect::WaveSetting::fields() {
    static constexpr Field all[]{
        stored<&WaveSetting::speed>("speed"),
        stored<&WaveSetting::period>("period"),
        stored<&WaveSetting::phase>("phase"),
    };
    return all;
}

// ---- Its ends

void FxLinkingEffect::SetCurrentCamera(Camera* camera) { curCam = camera; }

void FxLinkingEffect::SetStartTransform(Transform* origin) {
    if (!isNull(origin)) m_oriTrans = origin;
}

void FxLinkingEffect::SetEndTransform(Transform* target) {
    if (!isNull(target)) m_targetTrans = target;
}

bool FxLinkingEffect::IsStartTransformActive() const {
    return m_oriTrans && m_oriTrans->sceneNode()->activeInHierarchy();
}

bool FxLinkingEffect::IsEndTransformActive() const {
    return m_targetTrans && m_targetTrans->sceneNode()->activeInHierarchy();
}

// At the speed of its fades. What would never end takes no time.
float FxLinkingEffect::timeFromEndToEnd() const {
    if (!m_oriTrans || !m_targetTrans) return 0;
    const float time = distanceBetween(m_oriTrans->position(), m_targetTrans->position()) / fadeSpeed;
    // A speed of 0 gives infinity, or NaN if the ends also coincide, and a negative speed a
    // negative time; each of these becomes 0. Ends 20 units apart at speed 10 give 2 seconds.
    return std::isfinite(time) && time > 0 ? time : 0;
}

// ---- Playing

bool FxLinkingEffect::checkShape() const {
    const bool hasShape = numSegments >= 1 && numSegments <= mostSegments && m_oriCtrlPoints.size() >= 2 &&
                          m_oriCtrlPoints.front() != m_oriCtrlPoints.back();
    if (!hasShape)
        Log::warning(
            fmt::format("{} can't play: it needs 1 to {} segments, and a last control point that isn't "
                        "where the first one is",
                        ToString(), mostSegments));
    return hasShape;
}

void FxLinkingEffect::Play() {
    if (IsPlaying()) return Log::warning("Play same linking effect again, operation is not permitted");
    if (!curCam) curCam = Camera::main();
    // UpdateDisplaySetting walks neighbouring pairs and takes the last entry as the latest, so the
    // times must ascend. Entries with equal times keep their order.
    if (!std::ranges::is_sorted(animSettings, {}, &AnimationSetting::time))
        std::ranges::stable_sort(animSettings, {}, &AnimationSetting::time);
    if (!curCam || !material || !checkShape()) return;

    FxLinkingEffectDrawCall& drawCall = FxLinkingEffectDrawCall::RegisterDrawCall(*this);
    // This has to come before the new draw call is stored: Clear takes the beam out of the one
    // m_ribbon still names. A changed segment count drops the points too, as 3 segments need 4
    // points.
    if (m_ribbon.drawCall != &drawCall || std::ssize(m_ribbon.points) != numSegments + 1) Clear(true);
    m_ribbon.drawCall = &drawCall;
    if (!drawCall.AddLinkingEffectToDrawCall(*this)) return;

    m_ribbon.playTime = m_ribbon.prePlayTime = 0;
    // UpdateDisplaySetting does nothing for a single setting and shows nothing at ratio 0, so the
    // first one is put in place here.
    if (!animSettings.empty()) show(animSettings.front(), animSettings.front(), 0);
    // Overwrites the author's fadeInTime, but only if both ends were given; otherwise that value
    // stands. A speed below 0.0001 means no fade-in.
    if (m_oriTrans && m_targetTrans) fadeInTime = fadeSpeed < 0.0001f ? 0 : timeFromEndToEnd();
    InitBoneData();
    InitSegmentData();
    m_ribbon.isPlaying = m_ribbon.isFadingIn = true;
    m_ribbon.isFadingOut = false;
}

// On a ribbon with points, Clear(false) only begins the fade and leaves isPlaying set, so it is
// lowered here.
void FxLinkingEffect::Stop(bool isDestroy) {
    Clear(isDestroy);
    m_ribbon.isPlaying = false;
}

// It stops when its node is switched off, but scripts can start one whose node never comes on.
void FxLinkingEffect::endWithEffect() {
    if (IsPlaying()) Stop(false);
    // The list is emptied before the first node is destroyed, so a second call finds nothing left
    // to do.
    for (const Weak<SceneNode>& end : std::exchange(m_ribbon.ownEnds, {})) DestroyImmediate(end.get());
}

void FxLinkingEffect::Clear(bool isDestroy) {
    std::vector<SEGMENT_DATA>& points = m_ribbon.points;
    if (isDestroy || points.empty() || !m_ribbon.drawCall) {
        points.clear();
        m_ribbon.isPlaying = m_ribbon.isFadingIn = m_ribbon.isFadingOut = false;
        if (m_ribbon.drawCall) m_ribbon.drawCall->RemoveLinkingEffectFromDrawCall(*this);
    } else if (!std::exchange(m_ribbon.isFadingOut, true)) {
        // Reached only when the fade begins; a second call finds isFadingOut set and doesn't
        // restart the lives.
        fadeOutTime = timeFromEndToEnd();
        for (std::size_t i = 0; i < points.size(); ++i) {
            const float ratio = GetSegmentPosRatio(i);
            // Points at the start go first, unless reversed. With a fadeOutTime of 2, a point at
            // ratio 0.25 stays 0.5 seconds, or 1.5 when reversed.
            points[i].life_remain = (reverseFadeOut ? 1 - ratio : ratio) * fadeOutTime;
        }
        m_ribbon.drawCall->AddFadeOutSegmentData(*this);
    }
}

void FxLinkingEffect::letGo() {
    Clear(true);
    material = nullptr;
}

// Needs at least one point. The callers test a fade flag or for empty points first.
const FxLinkingEffect::SEGMENT_DATA& FxLinkingEffect::lastToFade(bool reversed) const {
    return reversed ? m_ribbon.points.front() : m_ribbon.points.back();
}

bool FxLinkingEffect::DrawFadeOut(float deltaTime) {
    std::vector<SEGMENT_DATA>& points = m_ribbon.points;
    for (SEGMENT_DATA& point : points) point.life_remain -= deltaTime;
    // Written as a negated comparison so that a NaN life also ends the fade.
    if (points.empty() || !curCam || !(lastToFade(reverseFadeOut).life_remain >= 0)) return false;
    // Off screen the lives still run down, but playTime and the mesh stand still.
    if (isOffScreen(points.front().pos, points.back().pos)) return true;
    UpdatePlayTime(deltaTime);
    for (SEGMENT_DATA& point : points) UpdateSegmentDataDetail(point);
    if (m_ribbon.drawCall) m_ribbon.drawCall->UpdateDrawCallMesh(*this, points);
    return true;
}

// ---- Its clock

bool FxLinkingEffect::UpdatePlayTime(float deltaTime) {
    m_ribbon.deltaTime = deltaTime;
    m_ribbon.playTime += deltaTime;
    // The delay is not part of the duration: with a delay of 2 and a duration of 10, it stops once
    // playTime passes 12. Stop(false) lets it fade out.
    if (!m_loop && IsPlaying() && m_ribbon.playTime - m_delayTime > m_duration) {
        Stop(false);
        Log::info(fmt::format("FxLinkingEffect stop, time: {:.7g}", m_ribbon.playTime));
        return false;
    }
    UpdateDisplaySetting();
    if (!IsPlaying() && !IsFadingOut()) return false;
    if (m_ribbon.nextRandomTime > 0) m_ribbon.nextRandomTime -= deltaTime;
    // The timer is only counted down here. With a randomFreq of 0 no new turbulence is ever due.
    return m_ribbon.nextRandomTime <= 0 && randomFreq > 0;
}

float FxLinkingEffect::AnimationSetting::GetFrameRatio(const AnimationSetting& previous,
                                                       const AnimationSetting& current, float time) {
    if (previous.time > current.time || current.time < time) return -1;
    // The exact match is answered first, so two settings at the same time don't divide by zero
    // there. From 1 to 3, a time of 2.5 gives 0.75.
    return time == current.time ? 1 : inverseLerp(previous.time, current.time, time);
}

void FxLinkingEffect::UpdateDisplaySetting() {
    if (!IsUVNeedUpdate()) return;
    const double length = animSettings.back().time > 0 ? animSettings.back().time : 1;
    double clock = m_ribbon.playTime - m_delayTime;
    // Wraps into one pass: with a length of 3, a clock of 7 becomes 1. During the delay the clock
    // is negative and wraps as well, so -0.75 becomes 2.25; without a loop it is held at 0.
    if (m_loop) clock -= std::floor(clock / length) * length;
    const auto time = float(std::clamp(clock, 0.0, length));
    for (std::size_t i = 1; i < animSettings.size(); ++i) {
        const float ratio = AnimationSetting::GetFrameRatio(animSettings[i - 1], animSettings[i], time);
        // Ratio 0 or -1 means this pair doesn't apply. If none does, the display stays as it was.
        if (ratio > 0) return show(animSettings[i - 1], animSettings[i], ratio);
    }
}

// Tiling and offset are blended at once, while both gradients are kept with the ratio for blending
// later.
void FxLinkingEffect::show(const AnimationSetting& from, const AnimationSetting& to, float ratio) {
    m_ribbon.display = {lerp(from.uvTiling, to.uvTiling, ratio), lerp(from.uvOffset, to.uvOffset, ratio),
                        as<Gradient>(from.vertexColorGradient.GradientData()),
                        as<Gradient>(to.vertexColorGradient.GradientData()), ratio};
}

// ---- For authors

namespace {

bool isControlPoint(const FxLinkingEffect& beam, int index) {
    return index >= 0 && index < beam.GetControlPointCount();
}

bool checkControlPoint(const FxLinkingEffect& beam, int index) {
    if (isControlPoint(beam, index)) return true;
    Log::warning("Not a valid index. Please check if select the correct index.");
    return false;
}

} // namespace

Vector3 FxLinkingEffect::GetControlPoint(int index) const {
    return isControlPoint(*this, index) ? m_oriCtrlPoints.begin()[index] : Vector3{};
}

void FxLinkingEffect::SetControlPoint(int index, Vector3 position) {
    if (isControlPoint(*this, index)) m_oriCtrlPoints.begin()[index] = position;
}

void FxLinkingEffect::AddControlPoint(int index) {
    // GetControlPoint returns a copy, so the insertion can't disturb the value. Doubling index 1
    // of A, B, C gives A, B, B, C.
    if (checkControlPoint(*this, index))
        m_oriCtrlPoints.insert(m_oriCtrlPoints.begin() + index, GetControlPoint(index));
}

void FxLinkingEffect::RemoveControlPoint(int index) {
    if (checkControlPoint(*this, index) && m_oriCtrlPoints.size() != 2)
        m_oriCtrlPoints.erase(m_oriCtrlPoints.begin() + index);
}

void FxLinkingEffect::RemoveUVSetting() {
    if (animSettings.size() > 1) animSettings.pop_back();
}

void FxLinkingEffect::RemoveWaveSetting() {
    if (waveSettings.size() > 1) waveSettings.pop_back();
}

void FxLinkingEffect::RefreshMesh() {
    if (!checkShape()) return;
    InitBoneData();
    InitSegmentData();
    if (randomFreq > 0) UpdateSegmentPositions(true);
    // The points are laid out anew even when it isn't playing, but only a playing beam is drawn.
    if (IsPlaying()) RenderSegmentData();
}

Vector3 FxLinkingEffect::GetRandomUnitPerpendicular(Vector3 direction) {
    const float angle = Random::Range(0.0f, 2 * std::numbers::pi_v<float>);
    // The circle lies in the plane across z, and LookRotation turns z to the direction, so the
    // result has length 1 and stands at a right angle to it.
    return Quaternion::LookRotation(direction) * Vector3{std::cos(angle), std::sin(angle), 0};
}

void FxLinkingEffect::SetLodInfo(float minDistance, float maxDistance, float minFov,
                                 float vertDistMultiplier) {
    minLODDist = minDistance;
    maxLODDist = maxDistance;
    minLODFov = minFov;
    minVertDistMultiplier = vertDistMultiplier;
    // The multiplier's rise per unit of distance, from 1 at the near end: 10, 50 and 5 give (5 -
    // 1) / 40 = 0.1. The two distances must differ.
    _lodDistCo = (minVertDistMultiplier - 1) / (maxLODDist - minLODDist);
}
