#include "world/drama/CGLuaEventMove.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"
#include "world/drama/WDrama.h"

#include <fmt/format.h>

// clang-format off
constexpr EventKind moveKind{"CGLuaEventMove", {
    {"id", ""},
    {"driverType", 0, "mDriverType"},
    {"targetid", ""},
}};
// clang-format on

constinit TypeInfo CGLuaEventMove::Type{describe<CGLuaEventMove, CGLuaEvent>(moveKind.name)};

std::span<const Field> CGLuaEventMove::fields() {
    static const std::vector<Field> all = fieldsOf(moveKind, moveFields());
    return all;
}

CGLuaEventMove::CGLuaEventMove() : MoveEvent(moveKind) {}

void CGLuaEventMove::OnStart() {
    CGLuaEvent::OnStart();
    if (!isRunning()) return;
    // The scripts may have hidden it just now, and the path with it: then it goes on when it is shown.
    if (path() && (mPath->sceneNode()->activeInHierarchy() || !sceneNode()->activeInHierarchy()))
        return startMoving();
    OmbraEngine::Log::error(fmt::format("Move path is null or disabled: {}, on drama: {}",
                                        name().value_or(""), drama() ? drama()->name().value_or("") : ""));
    Finish();
}
