/*
 * Keeps a terrain's settings and the engine's list of terrains that are switched on. Enabling adds
 * a terrain to that list and disabling takes it out, and activeTerrain and activeTerrains read it.
 * Heights and trees live in the TerrainData, which the collider made by CreateTerrainObject
 * shares.
 */
#include "engine/physics/Terrain.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/physics/TerrainCollider.h"
#include "util/math/Stored.h"

namespace OmbraEngine {

namespace {

// A type of its own, by which enginePart finds this list. It holds plain pointers, so a terrain
// must be disabled before it is gone.
struct ActiveTerrains : std::vector<Terrain*> {};

} // namespace

constinit TypeInfo Terrain::Type{describe<Terrain, Behaviour>("OmbraEngine.Terrain")};

// These names are the keys of the stored form. `neighbors` and `splatPropertyBlock` are not among
// them.
std::span<const Field> Terrain::fields() {
    static constexpr Field all[]{
        stored<&Terrain::terrainData>("terrainData"),
        stored<&Terrain::treeDistance>("treeDistance"),
        stored<&Terrain::treeBillboardDistance>("treeBillboardDistance"),
        stored<&Terrain::treeCrossFadeLength>("treeCrossFadeLength"),
        stored<&Terrain::treeLevelOfDetailBiasMultiplier>("treeLevelOfDetailBiasMultiplier"),
        stored<&Terrain::detailObjectDistance>("detailObjectDistance"),
        stored<&Terrain::detailObjectDensity>("detailObjectDensity"),
        stored<&Terrain::heightmapPixelError>("heightmapPixelError"),
        stored<&Terrain::baseMapDistance>("baseMapDistance"),
        stored<&Terrain::maximumFullDetailTrees>("maximumFullDetailTrees"),
        stored<&Terrain::maximumHeightmapLevelOfDetail>("maximumHeightmapLevelOfDetail"),
        stored<&Terrain::patchBoundsMultiplier>("patchBoundsMultiplier"),
        stored<&Terrain::lightmapIndex>("lightmapIndex"),
        stored<&Terrain::realtimeLightmapIndex>("realtimeLightmapIndex"),
        stored<&Terrain::lightmapScaleOffset>("lightmapScaleOffset"),
        stored<&Terrain::realtimeLightmapScaleOffset>("realtimeLightmapScaleOffset"),
        stored<&Terrain::reflectionProbeUsage>("reflectionProbeUsage"),
        stored<&Terrain::releaseUnusedRenderingResources>("releaseUnusedRenderingResources"),
        stored<&Terrain::castShadows>("castShadows"),
        stored<&Terrain::drawHeightmap>("drawHeightmap"),
        stored<&Terrain::drawTreesAndFoliage>("drawTreesAndFoliage"),
        stored<&Terrain::collectDetailPatches>("collectDetailPatches"),
        stored<&Terrain::editorRenderFlags>("editorRenderFlags"),
        stored<&Terrain::materialType>("materialType"),
        stored<&Terrain::materialTemplate>("materialTemplate"),
        stored<&Terrain::legacySpecularColor>("legacySpecularColor"),
        stored<&Terrain::legacyShininess>("legacyShininess"),
    };
    return all;
}

SceneNode* Terrain::CreateTerrainObject(TerrainData* data) {
    SceneNode* node = SceneNode::Create("Terrain");
    node->AddComponent<Terrain>()->terrainData = data;
    // Goes through the setter because the collider must also learn that its shape changed.
    node->AddComponent<TerrainCollider>()->setTerrainData(data);
    return node;
}

Terrain* Terrain::activeTerrain() {
    const ActiveTerrains& all = enginePart<ActiveTerrains>();
    return all.empty() ? nullptr : all.front();
}

// Returns a copy, so a caller can switch terrains on or off while walking through it.
std::vector<Terrain*> Terrain::activeTerrains() { return enginePart<ActiveTerrains>(); }
void Terrain::OnEnable() { enginePart<ActiveTerrains>().push_back(this); }
void Terrain::OnDisable() { std::erase(enginePart<ActiveTerrains>(), this); }

Vector3 Terrain::GetPosition() const { return transform()->position(); }

// Just the node's position counts, not its rotation or scale. For a terrain at (100, 5, 0) the
// world position (130, 0, 20) asks for the height at (30, 20), and the caller adds 5 to get a
// world height. Without data the answer is 0.
float Terrain::SampleHeight(Vector3 worldPosition) const {
    const Vector3 local = worldPosition - GetPosition();
    return terrainData ? terrainData->heightAt(local.x, local.z) : 0;
}

void Terrain::AddTreeInstance(TreeInstance tree) {
    if (!terrainData) throw InvalidOperationException("a terrain without data can't have trees");
    // The tree goes into the data, so other terrains that use the same data get it too.
    terrainData->treeInstances.push_back(tree);
}

void Terrain::SetNeighbors(Terrain* left, Terrain* top, Terrain* right, Terrain* bottom) {
    // The order is left, top, right, bottom. The neighbors' own lists stay as they are, so each
    // side has to be set by itself.
    neighbors = {left, top, right, bottom};
}

// Drops the references that would keep other objects alive. `neighbors` can stay, since its
// references are weak.
void Terrain::letGo() {
    terrainData = nullptr;
    materialTemplate = nullptr;
    splatPropertyBlock = {};
}

} // namespace OmbraEngine
