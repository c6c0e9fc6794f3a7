/*
 * Plays a timed sequence on prepared nodes: the background gives way to the burst, then each entry
 * of the order switches on its direction's node and the two children named for a random quality.
 * The start key runs this as a routine, so the waits hold up no frame. Resetting relies on the
 * positions that Start took down, and brings back the background.
 */
#include "effects/motion/Fx_Bonus.h"

#include "engine/Engine.h"
#include "engine/Random.h"
#include "host/scene/KZOmbraHelper.h"
#include "util/object/Field.h"

#include <fmt/format.h>

using namespace OmbraEngine;

constinit TypeInfo Fx_Bonus::Type{describe<Fx_Bonus, ScriptBehaviour>("Fx_Bonus")};

namespace {

constexpr std::string_view directionNames[]{"Left", "TopLeft", "TopRight", "Right", "Bottom"};
constexpr std::string_view qualityNames[]{"White", "Blue", "Yellow", "Green", "Purple"};

bool isIndexOf(const auto& list, int index) { return index >= 0 && index < std::ssize(list); }

std::string nameAmong(std::span<const std::string_view> names, int index) {
    // Index 3 among the qualities gives "Green"; 7 lies outside and gives "7".
    return isIndexOf(names, index) ? std::string(names.begin()[index]) : std::to_string(index);
}

void switchNode(const Weak<SceneNode>& node, bool active) {
    if (node) node->SetActive(active);
}

} // namespace

std::span<const Field> Fx_Bonus::fields() {
    static constexpr Field all[]{
        stored<&Fx_Bonus::startKey>("startKey"),
        stored<&Fx_Bonus::resetKey>("resetKey"),
        stored<&Fx_Bonus::backGroundFx>("backGroundFx"),
        stored<&Fx_Bonus::fx1>("fx1"),
        stored<&Fx_Bonus::delay>("delay"),
        stored<&Fx_Bonus::eachDirectionDelay>("eachDirectionDelay"),
        stored<&Fx_Bonus::directionObjs>("directionObjs"),
        stored<&Fx_Bonus::order>("order"),
        stored<&Fx_Bonus::missleObjectName>("missleObjectName"),
        stored<&Fx_Bonus::fxObjectName>("fxObjectName"),
    };
    return all;
}

void Fx_Bonus::Start() {
    oriPositions.clear();
    // A missing node still gets an entry, so that an index means the same direction in both lists.
    for (const Weak<SceneNode>& node : directionObjs)
        oriPositions.push_back(node ? node->transform()->localPosition() : Vector3{});
    switchNode(backGroundFx, true);
}

void Fx_Bonus::Update() {
    const Input& input = Engine::current().input;
    if (input.GetKeyDown(startKey)) StartRoutine(StartFx());
    if (input.GetKeyDown(resetKey)) Reset();
}

Routine Fx_Bonus::StartFx() {
    switchNode(fx1, true);
    switchNode(backGroundFx, false);
    co_await seconds(delay);
    for (std::size_t i = 0; i < order.size(); ++i) {
        PlaySubFx(order[i], RandomQuality());
        // With the default values the five directions start 0.6, 1.0, 1.3, 1.4 and 1.5 seconds
        // after the key at the earliest. Entries beyond the list of delays follow without a wait.
        if (i < eachDirectionDelay.size()) co_await seconds(eachDirectionDelay[i]);
    }
}

// The end is one past Purple, 5, for a range of whole numbers that leaves out its end.
Fx_Bonus::SubFxQuality Fx_Bonus::RandomQuality() { return SubFxQuality(Random::Range(White, Purple + 1)); }

void Fx_Bonus::PlaySubFx(SubFxDirection dir, SubFxQuality quality) {
    if (!isIndexOf(directionObjs, dir)) return;
    const Weak<SceneNode> node = directionObjs.begin()[dir];
    switchNode(node, true);
    const auto showChild = [&](const std::vector<std::string>& names, std::string_view complaint) {
        // Each list is checked by its own length: one too short for this quality shows nothing and
        // logs nothing, whereas a name without a child is logged.
        if (!node || !isIndexOf(names, quality)) return;
        if (SceneNode* child = KZOmbraHelper::FindChild(*node, names.begin()[quality]))
            return child->SetActive(true);
        Log::warning(fmt::format("{}{}   {}", complaint, nameAmong(directionNames, dir),
                                 nameAmong(qualityNames, quality)));
    };
    showChild(missleObjectName, "can't find missle ");
    showChild(fxObjectName, "can't find ");
}

void Fx_Bonus::DisableFxAll() {
    for (std::size_t i = 0; i < directionObjs.size(); ++i) {
        const Weak<SceneNode>& node = directionObjs[i];
        // Which quality was drawn is not kept, so the children of every quality are switched off.
        for (const std::vector<std::string>* names : {&missleObjectName, &fxObjectName})
            for (const std::string& name : *names)
                if (node) switchNode(KZOmbraHelper::FindChild(*node, name), false);
        // Before Start has run there are no positions, and the node stays where it is.
        if (node && i < oriPositions.size()) node->transform()->setLocalPosition(oriPositions[i]);
        switchNode(node, false);
    }
    switchNode(backGroundFx, true);
    switchNode(fx1, false);
}
