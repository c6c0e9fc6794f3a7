/*
 * Fits one effect instance to its play: shows the parts that suit the detail level and the side,
 * scales trails and billboards, and lays chosen parts on the terrain. TurnEnable() switches a play
 * on or off; Stop() ends it more gently, hiding only the renderers that must vanish at once, and
 * the next TurnEnable() brings those back. Sizes are recorded as they are at scale 1, and later
 * scales multiply those records. LateUpdate() does the ground work when TurnEnable() has asked for
 * it or the effect has moved.
 */
#include "effects/FxLOD.h"

#include "effects/FxLinkingEffect.h"
#include "effects/FxOne.h"
#include "effects/Terrain.h"
#include "engine/Log.h"
#include "engine/rendering/MeshRenderer.h"
#include "host/StopGameCleaner.h"
#include "host/scene/RendererExtension.h"
#include "native/AutoMove.h"
#include "util/StringUtility.h"
#include "util/math/Stored.h"

#include <fmt/format.h>

using namespace OmbraEngine;

constinit TypeInfo FxLOD::Type{describe<FxLOD, ScriptBehaviour>("FxLOD")};
bool FxLOD::getNormalFromHeightmap = false;

namespace {

constexpr float upliftHeight = 10, downCastDistance = 4, maxSlopeDegree = 70, distanceThreshold = 1;
// Smaller differences from the scale last applied are ignored.
constexpr float leastRescale = 0.01f;

const bool groundSwitchIsRegistered =
    StopGameCleaner::Register([] { FxLOD::getNormalFromHeightmap = false; });

struct GroundSpot {
    Vector3 point, normal;
};

GroundSpot GetNormalFromHeightmap(Vector3 place) {
    const auto ground = AutoMove::exp_GetHeightMapHeightAndNormal(place.x, place.z);
    // A height of -1 stands for no ground. The part then stays where it is, upright, whereas a
    // failed cast in GetHitNormal() sends it back to its recorded pose.
    if (ground.height == -1) return {place, Vector3::up()};
    return {{place.x, ground.height, place.z}, ground.normal};
}

std::optional<GroundSpot> GetHitNormal(Vector3 place) {
    // The cast starts above the place, so that a part sunk into the terrain still finds the
    // surface. For a place at height 2 it runs from 12 down to -2.
    const auto hit = castOntoTerrain(place + Vector3::up() * upliftHeight, upliftHeight + downCastDistance);
    // The normal's y is the cosine of the slope. At 70 degrees that is about 0.34, and anything
    // less is too steep to lie on.
    if (!hit || hit->normal.y < std::cos(toRadians(maxSlopeDegree))) return std::nullopt;
    return GroundSpot{hit->point, hit->normal};
}

// Goes by the start of the shader's name, in any case of letters. A missing material, shader or
// name means no.
bool isBillboard(const Material* material) {
    return material && material->shader &&
           StringUtility::BetterToLower(material->shader->name().value_or(""))
               .starts_with("billboard/vertexcolor/");
}

void switchRenderers(const FxLOD::Parts<Renderer>& renderers, bool enabled) {
    // Switching on leaves out the nodes that FxOne hides, so a hidden effect doesn't reappear
    // through this.
    for (const Weak<Renderer>& renderer : renderers)
        if (renderer) renderer->setEnabled(enabled && !FxOne::hides(*renderer->sceneNode()));
}

} // namespace

std::span<const Field> FxLOD::fields() {
    static constexpr Field all[]{
        stored<&FxLOD::allKeySceneNodes>("allKeySceneNodes"),
        stored<&FxLOD::priorities>("priorities"),
        stored<&FxLOD::costLevels>("costLevels"),
        stored<&FxLOD::flags>("flags"),
        stored<&FxLOD::particleSystems>("particleSystems"),
        stored<&FxLOD::linkingEffects>("linkingEffects"),
        stored<&FxLOD::trailRenderers>("trailRenderers"),
        stored<&FxLOD::oriTrailStartSize>("oriTrailStartSize"),
        stored<&FxLOD::billBoards>("billBoards"),
        stored<&FxLOD::oriBillBoardsSize>("oriBillBoardsSize"),
        stored<&FxLOD::m_sizeInfoRecorded>("m_sizeInfoRecorded"),
        stored<&FxLOD::billboardScaleProperty>("billboardScaleProperty"),
        stored<&FxLOD::billboardOffsetProperty>("billboardOffsetProperty"),
        stored<&FxLOD::suddenDisappearRenderers>("suddenDisappearRenderers"),
        stored<&FxLOD::oriHiddenSuddenDisappearRenderers>("oriHiddenSuddenDisappearRenderers"),
        stored<&FxLOD::alignGroundTransforms>("alignGroundTransforms"),
        stored<&FxLOD::alignGroundLocalPosition>("alignGroundLocalPosition"),
        stored<&FxLOD::alignGroundLocalRotation>("alignGroundLocalRotation"),
    };
    return all;
}

// ---- On and off

void FxLOD::TurnEnable(bool enable, int threshold, float scale, FxPlayFlags enableFlags) {
    if (enable) {
        needAlignGround = true;
        if (std::exchange(m_hasStopped, false)) { // else some may be hidden, as on a hidden hero
            // The order matters: the second list is part of the first, so the renderers that were
            // hidden from the start must be switched off after all have been switched on.
            switchRenderers(suddenDisappearRenderers, true);
            switchRenderers(oriHiddenSuddenDisappearRenderers, false);
        }
        rescale(scale);
    }
    // Comes before the particle systems, because a system plays only if its node is active by
    // then. When switching off, all of them are cleared and stopped, active or not.
    switchKeyObjects(enable ? std::optional(threshold) : std::nullopt, enableFlags);
    for (const Weak<ParticleSystem>& system : particleSystems) {
        if (!system || (enable && !system->sceneNode()->activeInHierarchy())) continue;
        system->Clear(false);
        enable ? system->Play(false) : system->Stop(false);
    }
}

// Without a threshold all are off.
void FxLOD::switchKeyObjects(std::optional<int> threshold, FxPlayFlags enableFlags) {
    // Parts of priority -1 stand in for the others at threshold 0 only. With priorities -1, 0, 1
    // and 2, threshold 0 shows just the first, and threshold 1 shows those with 0 and 1. Without
    // any -1, threshold 0 shows the parts with 0.
    const bool standIns = threshold == 0 && std::ranges::count(priorities, -1) > 0;
    const auto shows = [&](std::size_t i) {
        return (standIns ? priorities[i] == -1 : 0 <= priorities[i] && priorities[i] <= threshold) &&
               CheckEnableFlags(i, enableFlags);
    };
    // The lists may differ in length; nodes without a priority are left as they are.
    for (std::size_t i = 0; i < std::min(allKeySceneNodes.size(), priorities.size()); ++i)
        if (allKeySceneNodes[i]) allKeySceneNodes[i]->SetActive(threshold && shows(i));
}

bool FxLOD::CheckEnableFlags(std::size_t index, FxPlayFlags enableFlags) const {
    const bool isEnemy = static_cast<int>(enableFlags) & static_cast<int>(FxPlayFlags::EnemyEffect);
    // A part without an entry shows for both sides. Otherwise an enemy's effect leaves out the
    // parts marked AlliesOnly, and any other effect those marked EnemyOnly.
    return index >= flags.size() || !(flags[index] & (isEnemy ? AlliesOnly : EnemyOnly));
}

// Unlike TurnEnable(false), this doesn't clear the particles and leaves the key objects on.
void FxLOD::Stop() {
    for (const Weak<ParticleSystem>& system : particleSystems)
        if (system) system->Stop();
    switchRenderers(suddenDisappearRenderers, false);
    m_hasStopped = true;
    for (const Weak<FxLinkingEffect>& beam : linkingEffects)
        if (beam) beam->Stop(false);
}

void FxLOD::ClearTrail() {
    // Fills the list of trails if nothing has recorded it yet; otherwise there would be none to
    // clear.
    requireSizes();
    for (const Weak<TrailRenderer>& trail : trailRenderers)
        if (trail) trail->Clear();
}

float FxLOD::GetParticleSystemsMaxLifeTime() const {
    float longest = 0;
    for (const Weak<ParticleSystem>& system : particleSystems)
        if (system) longest = std::max(longest, system->startLifetimeMultiplier);
    return longest;
}

// Has to run while the renderers are in their original state. After Stop() all of them are off and
// would be recorded as hidden, so the next play wouldn't show them.
void FxLOD::RecordHiddenRenderers() {
    oriHiddenSuddenDisappearRenderers.clear();
    for (const Weak<Renderer>& renderer : suddenDisappearRenderers)
        if (renderer && !renderer->enabled()) oriHiddenSuddenDisappearRenderers.push_back(renderer);
}

// ---- Sizes

void FxLOD::RecordSizeInformation() {
    const FxOne* player = sceneNode()->GetComponentInParent<FxOne>(true);
    const auto isOwn = [&](const Component& part) { // and not of an effect that hangs on this one
        // The nearest player above a part decides whose it is. Inactive nodes count too, as the
        // instance may not be switched on yet.
        return part.sceneNode()->GetComponentInParent<FxOne>(true) == player;
    };
    trailRenderers.clear();
    oriTrailStartSize.clear();
    m_oriTrailEndSize.clear();
    for (TrailRenderer* trail : sceneNode()->GetComponentsInChildren<TrailRenderer>(true)) {
        if (!isOwn(*trail)) continue;
        trailRenderers.emplace_back(trail);
        oriTrailStartSize.push_back(trail->startWidth);
    }
    // Both lists grow together, so that one index names a billboard and its size.
    billBoards.clear();
    oriBillBoardsSize.clear();
    for (MeshRenderer* renderer : sceneNode()->GetComponentsInChildren<MeshRenderer>(true)) {
        if (!isBillboard(renderer->sharedMaterial()) || !isOwn(*renderer)) continue;
        billBoards.emplace_back(renderer);
        oriBillBoardsSize.push_back(renderer->sharedMaterial()->GetFloat(billboardScaleProperty));
    }
    m_sizeInfoRecorded = true;
    // The sizes just read are the new base, whatever scale was applied before.
    m_appliedScale = 1;
}

// An instance below an inactive parent is switched on before it wakes. No template brings the end widths.
void FxLOD::requireSizes() {
    if (!m_sizeInfoRecorded) RecordSizeInformation();
    // Starts where the list ends, so widths already recorded are kept and never read again after
    // scaling. A trail that is gone gets 0, which keeps the indices in step.
    for (std::size_t i = m_oriTrailEndSize.size(); i < trailRenderers.size(); ++i)
        m_oriTrailEndSize.push_back(trailRenderers[i] ? trailRenderers[i]->endWidth : 0);
}

void FxLOD::rescale(float scale) {
    requireSizes();
    // Measured against the scale last applied, so small changes add up: after 1, a scale of 1.005
    // does nothing, but 1.012 is applied. Infinite scales and NaN are ignored.
    const bool differs = std::isfinite(scale) && std::abs(scale - m_appliedScale) >= leastRescale;
    if (differs) m_appliedScale = scale;

    for (std::size_t i = 0; differs && i < std::min(trailRenderers.size(), oriTrailStartSize.size()); ++i) {
        if (!trailRenderers[i]) continue;
        // Multiplies the recorded width, not the present one: a width of 0.5 becomes 1 at scale 2,
        // and then 1.5 at scale 3.
        trailRenderers[i]->startWidth = oriTrailStartSize[i] * scale;
        trailRenderers[i]->endWidth = m_oriTrailEndSize[i] * scale;
    }
    // Runs even when the scale hasn't changed, so that a missing property is still reported.
    for (std::size_t i = 0; i < std::min(billBoards.size(), oriBillBoardsSize.size()); ++i) {
        const Material* material = billBoards[i] ? billBoards[i]->sharedMaterial() : nullptr;
        if (!material || destroyed()) continue;
        if (!material->HasProperty(billboardScaleProperty)) {
            Log::warning(fmt::format("mat: {} dosen't have a property: {}  @ {}",
                                     material->name().value_or(""), billboardScaleProperty,
                                     name().value_or("")));
        } else if (differs) { // the shader scales it, so its node must not do that too
            // Cancels this node's scale in the world: 2 gives the billboard a local scale of 0.5.
            // Zero, infinity and NaN can't be divided by usefully and count as 1.
            const float inWorld = transform()->lossyScale().x;
            billBoards[i]->transform()->setLocalScale(Vector3::one() /
                                                      (std::isnormal(inWorld) ? inWorld : 1));
            OmbraExtensions::RendererExtension::SetFloatProperty(*billBoards[i], billboardScaleProperty,
                                                                 oriBillBoardsSize[i] * scale);
        }
    }
}

// ---- The ground

std::size_t FxLOD::alignedCount() const {
    // The shortest of the three lists limits the index, so putBack() finds a position and a
    // rotation for each transform.
    return std::min(
        {alignGroundTransforms.size(), alignGroundLocalPosition.size(), alignGroundLocalRotation.size()});
}

// The transform must still exist; both callers check that first.
void FxLOD::putBack(std::size_t aligned) {
    alignGroundTransforms[aligned]->setLocalRotation(alignGroundLocalRotation[aligned]);
    alignGroundTransforms[aligned]->setLocalPosition(alignGroundLocalPosition[aligned]);
}

void FxLOD::ResetPosRot() {
    Log::info("Reset Pos Rot");
    for (std::size_t i = 0; i < alignedCount(); ++i)
        if (alignGroundTransforms[i]) putBack(i);
}

void FxLOD::LateUpdate() {
    if (alignGroundTransforms.empty()) return;
    const Vector3 position = transform()->position();
    // True when the position equals that of the previous pass exactly.
    const bool stands = position == std::exchange(m_seenAt, position);
    // A move of more than 1 from where it last aligned counts at once. A smaller change in height
    // waits until the effect has come to rest, so a slow rise of 0.3 aligns once at its end. A
    // smaller move along the level doesn't count.
    needAlignGround |= distanceBetween(position, lastPosition) > distanceThreshold ||
                       (stands && position.y != lastPosition.y);
    // Clears the request before the work, so one request gives one alignment.
    if (!std::exchange(needAlignGround, false)) return;
    lastPosition = position;
    AlignToGround();
}

// The first part that finds no ground ends the pass.
void FxLOD::AlignToGround() {
    for (std::size_t i = 0; i < alignedCount(); ++i) {
        Transform* part = alignGroundTransforms[i].get();
        if (!part) continue;
        const Vector3 place = part->position();
        const auto ground = getNormalFromHeightmap ? GetNormalFromHeightmap(place) : GetHitNormal(place);
        if (!ground || !isFinite(ground->point)) return putBack(i);
        // Square to the normal, so the part lies flat on the slope while it keeps the heading of
        // the effect rather than its own. On level ground, right (1, 0, 0) and normal (0, 1, 0)
        // give forward (0, 0, 1).
        const Vector3 forward = cross(transform()->right(), ground->normal);
        part->SetPositionAndRotation(ground->point, Quaternion::LookRotation(forward, ground->normal));
    }
}
