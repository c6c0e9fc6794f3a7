/*
 * Copies the world pose of Target to its own node in LateUpdate; without a target the node stays
 * as it is.
 */
#include "world/camera/Follow.h"

#include "util/object/Field.h"

constinit TypeInfo Follow::Type{describe<Follow, OmbraEngine::ScriptBehaviour>("Follow")};

std::span<const Field> Follow::fields() {
    static constexpr Field all[]{stored<&Follow::Target>("Target")};
    return all;
}

void Follow::LateUpdate() {
    if (Target) transform()->SetPositionAndRotation(Target->position(), Target->rotation());
}
