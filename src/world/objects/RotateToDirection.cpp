/*
 * Turns a list of nodes, either to one fixed direction or each towards a shared target. OnEnable()
 * supplies the default list and makes a first pass, and LateUpdate() repeats that pass.
 */
#include "world/objects/RotateToDirection.h"

#include "util/math/Stored.h"
#include "world/Facing.h"

using namespace OmbraEngine;

constinit TypeInfo RotateToDirection::Type{describe<RotateToDirection, ScriptBehaviour>("RotateToDirection")};

std::span<const Field> RotateToDirection::fields() {
    static constexpr Field all[]{
        stored<&RotateToDirection::alignType>("alignType"),
        stored<&RotateToDirection::onlyYAxis>("onlyYAxis"),
        stored<&RotateToDirection::transforms>("transforms"),
        stored<&RotateToDirection::direction>("direction"),
        stored<&RotateToDirection::target>("target"),
        stored<&RotateToDirection::alwaysUpdate>("alwaysUpdate"),
    };
    return all;
}

void RotateToDirection::OnEnable() {
    // A list that was given empty stays empty and turns nothing; only a missing one is filled.
    if (!transforms) transforms.emplace().emplace_back(transform());
    LateUpdate();
}

void RotateToDirection::LateUpdate() {
    const bool followsTarget = alignType == AlignType::Transform;
    if (!transforms || (followsTarget && !target)) return;
    for (const Weak<Transform>& node : *transforms) {
        // Without alwaysUpdate, a new value in direction alone turns nothing until the node itself
        // is marked as changed.
        if (!node || !(alwaysUpdate || node->hasChanged() || (followsTarget && target->hasChanged())))
            continue;
        const Vector3 way = followsTarget ? target->position() - node->position() : direction;
        Facing::turn(*node, onlyYAxis ? Facing::level(way) : way);
    }
}
