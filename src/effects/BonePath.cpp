/*
 * Lays a chain of bones between two places and reads points off the cubic curves that join them.
 * place() has to come first, since it fills the list that the other methods index;
 * bendLikeAThrow() may then replace the handles of the first two bones, and pointAt() samples
 * whatever handles stand at that time.
 */
#include "effects/BonePath.h"

#include "util/math/Bezier.h"
#include "util/math/ProjectileCurve.h"
#include "util/math/Quaternion.h"

#include <algorithm>

void BonePath::place(std::span<const Vector3> controlPoints, Vector3 origin, Vector3 target) {
    const Vector3 from = controlPoints.back() - controlPoints.front(), to = target - origin;
    const auto turn = OmbraEngine::Quaternion::FromToRotation(from, to);
    // Control points that begin and end in one place have no length to scale by. Scale 0 then puts
    // every bone on the origin instead of dividing by zero.
    const float scale = from.length() > 0 ? to.length() / from.length() : 0;
    m_bones.resize(controlPoints.size());
    for (std::size_t i = 0; i < m_bones.size(); ++i)
        m_bones[i].pos = origin + turn * controlPoints[i] * scale;
    // A second loop, because each tangent reads the final positions of both neighbours.
    for (std::size_t i = 0; i < m_bones.size(); ++i) UpdateTangent(i);
}

// Both handles lie on one line through the bone, square to the middle of the angle between its neighbours.
// Each reaches as far along it as the half way to its neighbour does. Two bones in one place have none.
void BonePath::UpdateTangent(std::size_t index) {
    BONE_DATA& bone = m_bones[index];
    // An end bone gets its missing neighbour by mirroring the other one, so its line points
    // straight along the only curve it has.
    const Vector3 back = index > 0 ? m_bones[index - 1].pos - bone.pos : bone.pos - m_bones[1].pos;
    const Vector3 ahead = index + 1 < m_bones.size() ? m_bones[index + 1].pos - bone.pos : -back;
    const bool isDoubled = back == Vector3{} || ahead == Vector3{};
    const Vector3 line = isDoubled ? Vector3{} : (ahead.normalized() - back.normalized()).normalized();
    bone.startTangent = bone.pos + line * (dot(line, back) / 2);
    bone.endTangent = bone.pos + line * (dot(line, ahead) / 2);
}

void BonePath::bendLikeAThrow(Vector3 origin, Vector3 direction, Vector3 target) {
    const ProjectileCurve flight(origin, direction, target);
    BONE_DATA &first = m_bones[0], &second = m_bones[1];
    first.endTangent = flight.GetStartTangent();
    // Mirrored through the bone, so that both handles stay on one line and the path has no kink
    // there.
    first.startTangent = 2 * first.pos - first.endTangent;
    second.startTangent = flight.GetEndTangent();
    second.endTangent = 2 * second.pos - second.startTangent;
}

BonePath::Vector3 BonePath::pointAt(std::size_t step, std::size_t steps) const {
    // With 3 bones and 10 steps, step 7 falls on curve 14 / 10 = 1 at t = (14 - 10) / 10 = 0.4.
    // Step 10 would name curve 2, which doesn't exist, so it is held to curve 1 at t = 1, the last
    // bone. steps must not be zero.
    const std::size_t curves = m_bones.size() - 1, curve = std::min(step * curves / steps, curves - 1);
    const BONE_DATA &from = m_bones[curve], &to = m_bones[curve + 1];
    const float t = float(step * curves - curve * steps) / float(steps);
    return MapEditor::Bezier::GetPoint(from.pos, from.endTangent, to.startTangent, to.pos, t);
}
