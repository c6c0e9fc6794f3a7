/*
 * Compares a fixed table of layer numbers and names with the layers of the current engine, in both
 * directions. Check first looks up the table's names in the engine, then goes through the engine's
 * names and looks for them in the table. It returns quietly if both agree and throws
 * InvalidOperationException at the first difference, so one run reports one problem.
 */
#include "host/scene/LayerDef.h"

#include "engine/Engine.h"

#include <algorithm>
#include <fmt/format.h>

namespace OmbraAssist {

namespace {
// Numbers 3, 6, 7 and 24 to 27 are left out, so a new name given to one of them in the engine
// makes Check throw. LayerDef repeats some of the numbers as constants, such as Water = 4; change
// both together.
constexpr LayerDef layers[] = {{0, "Default"},
                               {1, "TransparentFX"},
                               {2, "Ignore Raycast"},
                               {4, "Water"},
                               {5, "UI"},
                               {8, "Terrain"},
                               {9, "Building"},
                               {10, "Player"},
                               {11, "NPC"},
                               {12, "NPCBlocking"},
                               {13, "Matter"},
                               {14, "Small Building"},
                               {15, "FX"},
                               {16, "FXCG"},
                               {17, "HostPlayer"},
                               {18, "UI_Forever"},
                               {19, "UI_Model_1"},
                               {20, "MineBlocking"},
                               {21, "FarBuilding"},
                               {22, "LakeRiver"},
                               {23, "FenceBlocking"},
                               {28, "PateTextCG"},
                               {29, "UICG"},
                               {30, "PateText"},
                               {31, "Invisible"}};
}

std::span<const LayerDef> LayerDef::all() { return layers; }

void LayerHelper::Check() {
    const OmbraEngine::LayerTable& engine = OmbraEngine::Engine::current().layers;
    for (const LayerDef& expected : layers) {
        const int layer = engine.NameToLayer(expected.name);
        if (layer < 0)
            throw InvalidOperationException(fmt::format(
                "Layer '{}'({}) is not defined in Ombra project setting", expected.name, expected.layer));
        // If the engine has "Water" at 6, the lookup gives 6 against the expected 4, and this
        // throws.
        if (layer != expected.layer)
            throw InvalidOperationException(fmt::format(
                "Layer '{}' has value {}, which is difference from Ombra project setting value {}",
                expected.name, expected.layer, layer));
    }
    // The loop above can't notice a layer that the engine has and the table lacks, so this one
    // goes the other way. Empty names pass.
    for (const std::string& name : engine.names) {
        const bool known = std::any_of(std::begin(layers), std::end(layers),
                                       [&](const LayerDef& expected) { return expected.name == name; });
        if (!name.empty() && !known)
            throw InvalidOperationException(
                fmt::format("Layer '{}' exists in Ombra project setting, but not checked", name));
    }
}

} // namespace OmbraAssist
