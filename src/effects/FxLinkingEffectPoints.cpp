/*
 * Works out the shape of a beam, from its two ends to the edges of its ribbon. InitBoneData lays a
 * path between the ends, InitSegmentData spreads points along it, UpdateSegmentPositions shifts
 * them by waves and turbulence, and faceCamera widens them into pairs of edge vertices.
 * RenderSegmentData passes these to the shared draw call. In a point, originPos is the resting
 * place on the path, pos the shifted one, and v1 and v2 lie around pos, so a change early in the
 * chain needs the later steps again.
 */
#include "effects/FxLinkingEffect.h"
#include "effects/FxLinkingEffectDrawCall.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/SceneNode.h"

#include <ranges>

using namespace OmbraEngine;

namespace {

using BeamPoint = FxLinkingEffect::SEGMENT_DATA;

// Times outside the keys take the value at the nearest end. Without keys the factor is 0, which
// switches the wave or turbulence off.
float EvaluateWaveFactor(const FxLinkingEffect::Curve& curve, float time) {
    if (curve && curve->keyCount() > 0)
        return curve->Evaluate(std::clamp(time, curve->keys().front().time, curve->endTime()));
    Log::info("no curve keys");
    return 0;
}

Color colorAt(const Ref<Gradient>& gradient, float time) {
    return gradient ? gradient->Evaluate(time) : Color::white();
}

// The middle one, unless another has more.
std::size_t GetMaxTurbulenceCurveIndex(std::span<const BeamPoint> points) {
    // Needs at least one point. Ties keep the middle, so with equal factors GenerateRandomSegments
    // halves the beam: of points 0 to 10 it takes 5 first, then 2 and 8 from the halves.
    std::size_t best = (points.size() - 1) / 2;
    for (std::size_t i = 0; i < points.size(); ++i)
        if (points[i].turbulenceFactor > points[best].turbulenceFactor) best = i;
    return best;
}

void attachTo(const Weak<SceneNode>& rider, auto&& points) {
    if (!rider) return;
    const auto point = std::ranges::find_if(points, &BeamPoint::isVisible);
    if (point == points.end()) return;
    rider->transform()->setPosition(point->pos);
    rider->transform()->setUp(point->up);
    rider->transform()->setForward(point->forward);
}

} // namespace

// ---- The path

Transform* FxLinkingEffect::makeEnd(const char* name, Vector3 place) {
    SceneNode& node = *SceneNode::Create(name, transform());
    node.setHideFlags(HideInHierarchy | DontSave);
    node.transform()->setLocalPosition(place);
    m_ribbon.ownEnds.emplace_back(&node);
    return node.transform();
}

// An end that is nowhere must not spoil the mesh that other beams share: the ribbon waits for it, without a
// length.
void FxLinkingEffect::InitBoneData() {
    if (!m_oriTrans) m_oriTrans = makeEnd("origin", {});
    if (!m_targetTrans) m_targetTrans = makeEnd("target", m_oriCtrlPoints.back() - m_oriCtrlPoints.front());
    Vector3 origin = m_oriTrans->position(), target = m_targetTrans->position();
    if (!isFinite(origin)) origin = isFinite(target) ? target : Vector3{};
    if (!isFinite(target)) target = origin;
    UpdateBonePositions(origin, target);
}

void FxLinkingEffect::UpdateBonePositions(Vector3 origin, Vector3 target) {
    m_ribbon.path.place(m_oriCtrlPoints, origin, target);
    if (!useOriginDirection) return;
    m_ribbon.path.bendLikeAThrow(origin, m_oriTrans->forward(), target);
    if (m_oriCtrlPoints.size() > 2)
        Log::warning("Bone data length is larger than 2. Use origin direction may failed.");
}

bool FxLinkingEffect::IsOriginOrTargetMove() {
    if (m_ribbon.points.empty() || !m_oriTrans || !m_targetTrans) return false;
    const Vector3 origin = m_oriTrans->position(), target = m_targetTrans->position();
    const auto hasLeft = [&](const BonePath::BONE_DATA& bone, Vector3 end) {
        // The threshold applies to a squared distance: 0.01 would stand for 0.1 units. It is
        // measured from the path as last laid out, so slow drift adds up until it counts.
        return (bone.pos - end).lengthSquared() > minChangingThreshold;
    };
    if (!isFinite(origin) || !isFinite(target)) return false;
    if (!hasLeft(path().bones().front(), origin) && !hasLeft(path().bones().back(), target)) return false;
    UpdateBonePositions(origin, target);
    layOutPoints();
    UpdateSegmentPositions(true);
    return true;
}

// ---- The points on it

void FxLinkingEffect::layOutPoints() {
    // Leaves posRatio and delay alone, so a beam whose ends move goes on with its fade.
    std::vector<SEGMENT_DATA>& points = m_ribbon.points;
    for (std::size_t i = 0; i < points.size(); ++i) {
        points[i].originPos = path().pointAt(i, points.size() - 1);
        if (i > 0)
            points[i].accumulateLen =
                points[i - 1].accumulateLen + distanceBetween(points[i].originPos, points[i - 1].originPos);
    }
}

float FxLinkingEffect::GetSegmentPosRatio(std::size_t index) const {
    const std::vector<SEGMENT_DATA>& points = m_ribbon.points;
    const float length = points.back().accumulateLen;
    // Coinciding ends, or a length that is zero, infinite or NaN, give no usable share, so the
    // points are spaced by index: index 3 of 11 points gets 0.3.
    if (path().bones().front().pos == path().bones().back().pos || !std::isnormal(length))
        return float(index) / float(points.size() - 1);
    return clamp01(points[index].accumulateLen / length);
}

Vector3 FxLinkingEffect::directionAt(std::size_t index) const {
    index = std::max<std::size_t>(index, 1);
    return (m_ribbon.points[index].originPos - m_ribbon.points[index - 1].originPos).normalized();
}

void FxLinkingEffect::InitSegmentData() {
    std::vector<SEGMENT_DATA>& points = m_ribbon.points;
    points.assign(static_cast<std::size_t>(numSegments) + 1, {});
    layOutPoints();
    for (std::size_t i = 0; i < points.size(); ++i) {
        SEGMENT_DATA& point = points[i];
        const float ratio = point.posRatio = GetSegmentPosRatio(i);
        // With fadeInTime 2, m_delayTime 1 and ratio 0.25 the delay is 1.5, or 2.5 when reversed,
        // so the beam appears from one end to the other.
        point.delay = (reverseFadeIn ? 1 - ratio : ratio) * fadeInTime + m_delayTime;
        point.life_remain = (reverseFadeOut ? 1 - ratio : ratio) * fadeOutTime;
        point.pos = point.originPos;
        point.forward = directionAt(i);
        point.waveFactor = EvaluateWaveFactor(waveFactorCurve, ratio);
        point.turbulenceFactor = EvaluateWaveFactor(turbulenceFactorCurve, ratio);
    }
    faceCamera();
}

// A ribbon ends when it no longer has the points that it should have.
bool FxLinkingEffect::checkPoints() {
    if (std::ssize(m_ribbon.points) - 1 == numSegments && numSegments > 0) return true;
    Stop(true);
    return false;
}

// ---- Their edges

void FxLinkingEffect::UpdateSegmentData() {
    if (!checkPoints()) return;
    // The delays run down here, so this has to be called in every frame of a fade-in, as the
    // manager does.
    if (IsFadingIn())
        for (SEGMENT_DATA& point : m_ribbon.points) point.delay -= m_ribbon.deltaTime;
    faceCamera();
}

void FxLinkingEffect::faceCamera() {
    const Vector3 eye = curCam ? curCam->transform()->position() : Vector3{};
    for (std::size_t i = 0; i < m_ribbon.points.size(); ++i) {
        SEGMENT_DATA& point = m_ribbon.points[i];
        // At right angles to both the beam and the line of sight, which turns the flat ribbon
        // towards the eye. Without a camera the old direction stays.
        if (curCam) point.up = cross(directionAt(i), point.pos - eye).normalized();
        UpdateSegmentDataDetail(point);
    }
}

void FxLinkingEffect::UpdateSegmentDataDetail(SEGMENT_DATA& point) const {
    point.v1 = point.v2 = point.pos;
    if (!point.isVisible()) return;
    const DisplaySetting& display = m_ribbon.display;
    point.u = point.posRatio * display.uvTiling.x + display.uvOffset.x;
    point.startV = display.uvOffset.y;
    point.endV = display.uvTiling.y + display.uvOffset.y;
    point.color = lerp(colorAt(display.vertexColorGradient, point.posRatio),
                       colorAt(display.nextVertexColorGradient, point.posRatio), display.lerpRatio)
                      .toColor32();
    const Vector3 half = point.up * (widthCurve ? widthCurve->Evaluate(point.posRatio) / 2 : 0);
    point.v1 += half;
    point.v2 -= half;
}

// ---- Waves and turbulence

void FxLinkingEffect::UpdateSegmentPositions(bool nextRandomFrame) {
    if (!checkPoints()) return;
    // Goes back to the time saved at the end of the previous call, so the waves keep their shape
    // while the points are rebuilt.
    if (!nextRandomFrame) m_ribbon.playTime = m_ribbon.prePlayTime;
    // Starts from originPos, so earlier turbulence doesn't pile up. The waves come before the
    // turbulence, whose throws are measured between waved points.
    for (SEGMENT_DATA& point : m_ribbon.points)
        point.pos = point.originPos + point.up * CalcCurrentWaveOffset(point);
    if (nextRandomFrame) GenerateRandomSegments(0, m_ribbon.points.size());
    if (randomFreq > 0) m_ribbon.nextRandomTime = 1 / randomFreq;
    m_ribbon.prePlayTime = m_ribbon.playTime;
}

float FxLinkingEffect::CalcCurrentWaveOffset(const SEGMENT_DATA& point) const {
    const double clock = m_ribbon.playTime - m_delayTime;
    double sum = 0;
    // With phase 0, period 1 and a clock of 0, the point at ratio 0.25 adds sin(pi / 2) = 1, and
    // is thus offset by its waveFactor.
    for (const WaveSetting& wave : waveSettings)
        sum +=
            std::sin(wave.phase + 2 * std::numbers::pi * wave.period * (point.posRatio + wave.speed * clock));
    return float(point.waveFactor * sum);
}

// The most turbulent point of a stretch is thrown about by the length of that stretch; then the same happens
// before it and behind it. A single point goes by the distance between its neighbours.
void FxLinkingEffect::GenerateRandomSegments(std::size_t begin, std::size_t end) {
    std::vector<SEGMENT_DATA>& points = m_ribbon.points;
    while (begin < end) {
        const std::size_t thrown =
            begin + GetMaxTurbulenceCurveIndex(std::span(points).subspan(begin, end - begin));
        const bool isAlone = end - begin == 1;
        // Point 3 alone goes by the distance from 2 to 4; an end of the beam has one neighbour and
        // goes by the distance to that.
        const std::size_t first = isAlone && begin > 0 ? begin - 1 : begin;
        const std::size_t last = isAlone && end < points.size() ? end : end - 1;
        if (const float factor = points[thrown].turbulenceFactor; factor != 0)
            points[thrown].pos +=
                Random::insideUnitSphere() * (distanceBetween(points[first].pos, points[last].pos) * factor);
        // Recursion takes the part before the thrown point, and the loop goes on with the part
        // behind it. A lone point may thus measure between neighbours that have already been
        // thrown.
        GenerateRandomSegments(begin, thrown);
        begin = thrown + 1;
    }
}

// ---- Showing them

void FxLinkingEffect::RenderSegmentData() {
    if (m_ribbon.points.empty()) return;
    UpdateAttachObjects();
    if (!curCam || !m_ribbon.drawCall || !m_oriTrans || !m_targetTrans) return;
    // Riders have been moved by now even if the beam isn't drawn. While it is off screen, its
    // range keeps the vertices from before.
    if (!isOffScreen(m_oriTrans->position(), m_targetTrans->position()))
        m_ribbon.drawCall->UpdateDrawCallMesh(*this, m_ribbon.points);
}

void FxLinkingEffect::UpdateAttachObjects() {
    attachTo(m_headAttachObj, m_ribbon.points);
    attachTo(m_tailAttachObj, std::views::reverse(m_ribbon.points));
}

// Only when both lie beyond the same side.
bool FxLinkingEffect::isOffScreen(Vector3 oneEnd, Vector3 otherEnd) {
    // Viewport coordinates run from 0 to 1 across the view, and z is negative behind the camera.
    // Ends at x -0.5 and 1.5 give a high of 1.5 and a low of -0.5, so a beam that crosses the view
    // stays.
    const Vector3 a = curCam->WorldToViewportPoint(oneEnd), b = curCam->WorldToViewportPoint(otherEnd);
    const Vector3 low = minimum(a, b), high = maximum(a, b);
    return high.x < 0 || high.y < 0 || high.z < 0 || low.x > 1 || low.y > 1;
}
