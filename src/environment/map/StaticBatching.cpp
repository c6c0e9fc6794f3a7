/*
 * Merges static renderers of a map into batches, one for each material name that at least two of
 * them share. The whole map is first prepared in one go: meshes get their boxes, nodes are woken,
 * renderers are grouped, and the culling areas hear of them. Then the coroutine turns one group a
 * step into a batch. Since waking, moving and pausing let other code run, renderers and the root
 * are held weakly and checked again.
 */
#include "environment/map/StaticBatching.h"

#include "engine/Log.h"
#include "engine/StaticBatchingUtility.h"
#include "engine/rendering/MeshRenderer.h"
#include "environment/grass/InteractiveGrass.h"
#include "environment/map/CullingAreaManager.h"
#include "util/math/Stored.h"

#include <fmt/format.h>

#include <unordered_map>

using namespace OmbraEngine;

constinit TypeInfo NoBatchingComponent::Type{
    describe<NoBatchingComponent, ScriptBehaviour>("NoBatchingComponent")};
constinit TypeInfo OverrideMeshBounds::Type{
    describe<OverrideMeshBounds, ScriptBehaviour>("OverrideMeshBounds")};

std::span<const Field> OverrideMeshBounds::fields() {
    static constexpr Field all[]{
        stored<&OverrideMeshBounds::bOverrideBounds>("bOverrideBounds"),
        stored<&OverrideMeshBounds::meshFilters>("meshFilters"),
        stored<&OverrideMeshBounds::boundsInWorld>("boundsInWorld"),
    };
    return all;
}

namespace {

using BatchGroup = std::vector<Weak<MeshRenderer>>;

// Asked when the groups are formed and again just before each batch, since the scene can change in
// between.
bool canBeBatched(const Weak<MeshRenderer>& renderer) {
    if (!renderer || !renderer->sharedMaterial()) return false;
    const SceneNode& node = *renderer->sceneNode();
    return node.isStatic() && !node.GetComponent<NoBatchingComponent>() &&
           !node.GetComponent<InteractiveGrass>();
}

// In the order in which their materials' names are first met.
std::vector<BatchGroup> prepareGroups(SceneNode& root) {
    for (const auto* bounds : root.GetComponentsInChildren<OverrideMeshBounds>(true))
        if (bounds->bOverrideBounds) KZOmbraHelper::ApplyMeshBounds(*bounds);

    std::vector<BatchGroup> groups;
    // Holds a group's index rather than a reference, since groups may move its elements as it
    // grows.
    std::unordered_map<std::string, std::size_t> byName;
    const std::vector<MeshRenderer*> all = root.GetComponentsInChildren<MeshRenderer>(true);
    // The raw pointers become weak ones before the first node is woken, so a renderer that this
    // destroys reads as null.
    for (const Weak<MeshRenderer>& renderer : BatchGroup(all.begin(), all.end())) {
        if (renderer) renderer->sceneNode()->SetActive(true); // what wakes may destroy anything
        // The root can't go below a batch node, which is its own child.
        if (!canBeBatched(renderer) || renderer->sceneNode() == &root) continue;
        const auto [place, isNew] =
            byName.emplace(renderer->sharedMaterial()->name().value_or(""), groups.size());
        if (isNew) groups.emplace_back();
        groups[place->second].push_back(renderer);
    }
    return groups;
}

// For all batches at once: each walk through the areas of a big map takes its time.
void keepAreas(const SceneNode& root, const std::vector<BatchGroup>& groups) {
    std::vector<SceneNode*> nodes;
    for (const BatchGroup& group : groups)
        if (group.size() > 1)
            for (const Weak<MeshRenderer>& renderer : group)
                if (renderer) nodes.push_back(renderer->sceneNode());
    if (!nodes.empty()) CullingAreaManager::Instance().keepInTheirAreas(nodes, root);
}

void makeBatch(SceneNode& root, int number, const BatchGroup& group) {
    SceneNode* batch = SceneNode::Create(fmt::format("Batch{}", number));
    // It goes there while it is empty: outside of an inactive map all would wake.
    batch->transform()->setParent(root.transform());

    // Materials of one name may be different objects; all renderers take the first one's, so that
    // the batch has a single material.
    const Ref<Material> material = group.front()->sharedMaterial();
    std::vector<SceneNode*> nodes;
    for (const Weak<MeshRenderer>& renderer : group) {
        renderer->setSharedMaterial(material.get());
        nodes.push_back(renderer->sceneNode());
    }
    // Combining would leave a node below another of the batch. What wakes here may destroy anything.
    for (SceneNode* node : nodes)
        if (!node->destroyed() && !batch->destroyed()) node->transform()->setParent(batch->transform());
    StaticBatchingUtility::Combine(nodes, batch);
}

} // namespace

TaskRoutine KZOmbraHelper::StaticBatching(Weak<SceneNode> go, std::function<void(bool)> callback) {
    bool succeeded = false;
    try {
        std::vector<BatchGroup> groups;
        if (go) groups = prepareGroups(*go);
        if (go) keepAreas(*go, groups);
        int number = 0;
        for (BatchGroup& group : groups) {
            if (!go) break;
            std::erase_if(group, std::not_fn(&canBeBatched));
            // Groups of 3, 1 and 2 renderers give Batch0 and Batch1: one that is too small, or has
            // shrunk since, uses up no number.
            if (group.size() < 2) continue;
            makeBatch(*go, number++, group);
            co_yield -1;
        }
        succeeded = go.get() != nullptr;
    } catch (const std::exception& failure) {
        // Batches made before the failure stay, and the callback still runs, with false.
        Log::exception(failure, "StaticBatching");
    }
    if (callback) callback(succeeded);
}

void KZOmbraHelper::ApplyMeshBounds(const OverrideMeshBounds& overrideMeshBounds) {
    const Bounds& box = overrideMeshBounds.boundsInWorld;
    for (const Weak<MeshFilter>& filter : overrideMeshBounds.meshFilters) {
        if (!filter || !filter->sharedMesh) continue;
        const Matrix4x4 toLocal = filter->transform()->worldToLocalMatrix();
        // The centre is converted as a point, the extents as a direction without its signs: for a
        // node turned by 90 degrees about z, (1, 2, 3) becomes (2, 1, 3). If filters share a mesh,
        // the last one's box stays.
        filter->sharedMesh->setBounds(
            {toLocal.MultiplyPoint3x4(box.center), absolute(toLocal.MultiplyVector(box.extents))});
    }
}
