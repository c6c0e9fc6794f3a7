/*
 * Applies stored lightmap settings to renderers. Load takes the first slot from its caller or from
 * firstSlot, then for each entry with a living target switches that renderer on, sets its lightmap
 * and hangs it below a new node. The source fields play no part in this; they are carried along
 * for UpdateValue and ToString.
 */
#include "environment/map/UV2ShareManager.h"

#include "engine/Log.h"
#include "util/math/Stored.h"

#include <fmt/format.h>

using namespace OmbraEngine;

constinit TypeInfo UV2ShareManager::Type{describe<UV2ShareManager, ScriptBehaviour>("UV2ShareManager")};
constinit TypeInfo UV2ShareManager::UV2Data::Type{describe<UV2Data, Object>("UV2ShareManager+UV2Data")};

std::span<const Field> UV2ShareManager::UV2Data::fields() {
    static constexpr Field all[]{
        stored<&UV2Data::sourceObjInstanceID>("sourceObjInstanceID"),
        stored<&UV2Data::sourceObj>("sourceObj"),
        stored<&UV2Data::targetObjInstanceID>("targetObjInstanceID"),
        stored<&UV2Data::targetObj>("targetObj"),
        stored<&UV2Data::lightmapIndex>("lightmapIndex"),
        stored<&UV2Data::lightmapScaleOffset>("lightmapScaleOffset"),
    };
    return all;
}

std::span<const Field> UV2ShareManager::fields() {
    static constexpr Field all[]{
        stored<&UV2ShareManager::index0Renderer>("index0Renderer"),
        stored<&UV2ShareManager::index0Terrain>("index0Terrain"),
        stored<&UV2ShareManager::data>("data"),
    };
    return all;
}

// Leaves the target alone, so what the entry equals does not change, as Equals compares nothing
// else.
void UV2ShareManager::UV2Data::UpdateValue(const UV2Data& other) {
    sourceObj = other.sourceObj;
    sourceObjInstanceID = other.sourceObjInstanceID;
    lightmapIndex = other.lightmapIndex;
    lightmapScaleOffset = other.lightmapScaleOffset;
}

bool UV2ShareManager::UV2Data::Equals(const Object* other) const {
    return other && &other->type() == &Type && static_cast<const UV2Data*>(other)->targetObj == targetObj;
}

std::string UV2ShareManager::UV2Data::ToString() const {
    const auto text = [](const Weak<MeshRenderer>& renderer) { return renderer ? renderer->ToString() : ""; };
    const auto [x, y, z, w] = lightmapScaleOffset;
    return fmt::format("targetObj:{}\r\ntargetObjInstanceID:{}\r\nlightmapIndex:{}\r\n"
                       "lightmapScaleOffset:({:.6f}, {:.6f}, {:.6f}, {:.6f})\r\n"
                       "sourceObj:{}\r\nsourceObjInstanceID:{}\r\n",
                       text(targetObj), targetObjInstanceID, lightmapIndex, x, y, z, w, text(sourceObj),
                       sourceObjInstanceID);
}

int UV2ShareManager::firstSlot() const {
    if (index0Renderer) return index0Renderer->lightmapIndex;
    if (index0Terrain) return index0Terrain->lightmapIndex;
    Log::error(
        "UV2ShareManager.Load: field index0Renderer and index0Terrain is null,Set lightmapStartIndex to 0!");
    return 0;
}

void UV2ShareManager::Load(int lightmapStartIndex) {
    // Read once before the loop, because a target may itself be the renderer that firstSlot asks.
    // The wider type keeps the sum below from overflowing an int.
    const std::int64_t first = lightmapStartIndex == fromIndex0 ? firstSlot() : lightmapStartIndex;
    // Each call makes a node of its own, even if no entry has a target.
    const SceneNode* root = SceneNode::Create("UV2BatchRoot0", transform());
    for (const OwnRef<UV2Data>& entry : data) {
        if (!entry || !entry->targetObj) continue;
        MeshRenderer& target = *entry->targetObj;
        target.setEnabled(true);
        // Counted from the stored index, not from the renderer's present one: with a start of 3,
        // an entry of index 2 gets slot 5 however often it is loaded.
        target.lightmapIndex = static_cast<int>(first + entry->lightmapIndex);
        target.lightmapScaleOffset = entry->lightmapScaleOffset;
        target.transform()->setParent(root->transform());
    }
}
