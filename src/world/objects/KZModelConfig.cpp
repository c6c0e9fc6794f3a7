/*
 * Turns a move speed into the gait number for the animator's "speed", and finds bones by name.
 * SetupAnimationSpeed looks the animator up on each call and does nothing until it is initialized;
 * TransformMap fills its map once and then hands out the same one. The warning in OnDestroy is
 * logged only if setWarnDestroy has switched it on.
 */
#include "world/objects/KZModelConfig.h"

#include "engine/Log.h"
#include "host/scene/OmbraDebugHelper.h"
#include "util/object/Field.h"

#include <fmt/format.h>

using namespace OmbraEngine;

constinit TypeInfo KZModelConfig::Type{describe<KZModelConfig, ScriptBehaviour>("KZModelConfig")};

namespace {

constexpr float c_small = 0.001f, slowestRun = 3.6f;

} // namespace

std::span<const Field> KZModelConfig::fields() {
    static constexpr Field all[]{
        stored<&KZModelConfig::IsPlayerModel>("IsPlayerModel"),
        stored<&KZModelConfig::IsHostModel>("IsHostModel"),
        stored<&KZModelConfig::MoveSpeedConfig>("MoveSpeedConfig"),
        stored<&KZModelConfig::InitialShadowEnabled>("InitialShadowEnabled"),
    };
    return all;
}

void KZModelConfig::SetupAnimationSpeed(float moveSpeed) {
    Animator* animator = sceneNode()->GetComponent<Animator>();
    if (!animator || !animator->isInitialized()) return;
    // Standing needs no settings; without MoveSpeedConfig any other speed leaves the animator's
    // value as it was.
    if (std::abs(moveSpeed) < c_small)
        animator->SetFloat("speed", 0);
    else if (MoveSpeedConfig)
        animator->SetFloat("speed", gaitFor(moveSpeed));
}

// One gait gives way to the next at the geometric mean of their speeds.
float KZModelConfig::gaitFor(float moveSpeed) const {
    if (moveSpeed <= 0) return -1;
    const float scale = transform()->lossyScale().x, squared = moveSpeed * moveSpeed;
    const float walk = scale * MoveSpeedConfig->walkSpeed, sprint = scale * MoveSpeedConfig->sprintSpeed;
    const float run = scale * std::fmax(MoveSpeedConfig->runSpeed, slowestRun);
    // Comparing squares saves the roots. With scale 1, walk 1.6, run 3.6 and sprint 6.4 the limits
    // are 5.76 and 23.04: a speed of 2 (4) walks, 3 (9) runs, 5 (25) sprints. A walk or sprint
    // speed of about 0 is left out, and run takes its place.
    if (walk > c_small && squared <= walk * run) return 1;
    return sprint > c_small && squared >= run * sprint ? 3 : 2;
}

void KZModelConfig::OnDestroy() {
    if (!WarnDestroy()) return;
    Log::warning(fmt::format("KZModel destroyed unexpectly: {}({})",
                             OmbraDebugHelper::FormatSceneNodePath(*sceneNode()),
                             transform()->GetInstanceID()));
}

KZModelConfig::Bones KZModelConfig::bonesBelow(const SceneNode& root) {
    Bones bones;
    for (const SceneNode* node : root.branch()) bones[node->name().value_or("")] = node->transform();
    return bones;
}

const KZModelConfig::Bones& KZModelConfig::TransformMap(const SceneNode& root) {
    // An empty map counts as not filled, so it is gathered again on the next call.
    if (m_state.transformMap.empty()) m_state.transformMap = bonesBelow(root);
    return m_state.transformMap;
}
