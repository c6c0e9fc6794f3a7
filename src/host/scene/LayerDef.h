#pragma once

#include <span>
#include <string_view>

namespace OmbraAssist {

// The project's layers. The engine must know each under its name, or what a script asks to collide with water
// would collide with something else.
struct LayerDef {
    int layer;
    std::string_view name;

    static constexpr int Water = 4, UI = 5, Terrain = 8, Building = 9, UI_Forever = 18, LakeRiver = 22,
                         Invisible = 31;
    static std::span<const LayerDef> all();
};

struct LayerHelper {
    static void Check(); // throws at the first layer that differs
};

} // namespace OmbraAssist
