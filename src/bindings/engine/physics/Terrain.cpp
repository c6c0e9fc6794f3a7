/*
 * Exposes terrains and their tree instances to scripts, for the most part by direct access to
 * members. The functions in the unnamed namespace cover the calls that have no matching member of
 * Terrain: two copy shader values between a terrain and a property block, and two accept a call
 * and do nothing. The terrain's splatPropertyBlock is the state that the copying pair shares.
 */
#include "engine/physics/Terrain.h"
#include "engine/graphics/MaterialPropertyBlock.h"
#include "engine/rendering/Renderer.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

// A null block is allowed and clears the values, since an empty ShaderValues is then assigned.
// Otherwise the terrain stores its own ShaderValues made from the block and holds no pointer to
// it, so the block needn't outlive this call.
void SetSplatMaterialPropertyBlock(Terrain& terrain, const MaterialPropertyBlock* block) {
    terrain.splatPropertyBlock = block ? ShaderValues(*block) : ShaderValues();
}
// The counterpart of the setter, but it takes a reference and so has no case for null. After a set
// with null, it hands back empty values.
void GetSplatMaterialPropertyBlock(const Terrain& terrain, MaterialPropertyBlock& block) {
    // The cast to the base class limits the assignment to the ShaderValues part. Those values are
    // replaced as a whole, not merged, so what the block held there before is lost.
    static_cast<ShaderValues&>(block) = terrain.splatPropertyBlock;
}

// What the engine writes into a list doesn't reach the scripts.
void GetClosestReflectionProbes(Terrain&, std::vector<ReflectionProbeBlendInfo>) {}

// Every change of a terrain counts at once.
void nothingIsPending(Terrain&) {}

} // namespace

// The field rows write straight into the terrain, with no setter to check or react to a value.
// ApplyDelayedHeightmapModification and Flush share one empty function, so scripts may call either
// at any time. CreateTerrainObject, activeTerrain and activeTerrains are reached through the class
// and need no terrain to start from.
ClassTable terrain() {
    return EngineClass<Terrain>()
        .field<&Terrain::terrainData>("terrainData")
        .field<&Terrain::treeDistance>("treeDistance")
        .field<&Terrain::treeBillboardDistance>("treeBillboardDistance")
        .field<&Terrain::treeCrossFadeLength>("treeCrossFadeLength")
        .field<&Terrain::treeLevelOfDetailBiasMultiplier>("treeLevelOfDetailBiasMultiplier")
        .field<&Terrain::detailObjectDistance>("detailObjectDistance")
        .field<&Terrain::detailObjectDensity>("detailObjectDensity")
        .field<&Terrain::heightmapPixelError>("heightmapPixelError")
        .field<&Terrain::baseMapDistance>("baseMapDistance")
        .field<&Terrain::maximumFullDetailTrees>("maximumFullDetailTrees")
        .field<&Terrain::maximumHeightmapLevelOfDetail>("maximumHeightmapLevelOfDetail")
        .field<&Terrain::patchBoundsMultiplier>("patchBoundsMultiplier")
        .field<&Terrain::lightmapIndex>("lightmapIndex")
        .field<&Terrain::realtimeLightmapIndex>("realtimeLightmapIndex")
        .field<&Terrain::lightmapScaleOffset>("lightmapScaleOffset")
        .field<&Terrain::realtimeLightmapScaleOffset>("realtimeLightmapScaleOffset")
        .field<&Terrain::reflectionProbeUsage>("reflectionProbeUsage")
        .field<&Terrain::releaseUnusedRenderingResources>("releaseUnusedRenderingResources")
        .field<&Terrain::castShadows>("castShadows")
        .field<&Terrain::drawHeightmap>("drawHeightmap")
        .field<&Terrain::drawTreesAndFoliage>("drawTreesAndFoliage")
        .field<&Terrain::collectDetailPatches>("collectDetailPatches")
        .field<&Terrain::editorRenderFlags>("editorRenderFlags")
        .field<&Terrain::materialType>("materialType")
        .field<&Terrain::materialTemplate>("materialTemplate")
        .field<&Terrain::legacySpecularColor>("legacySpecularColor")
        .field<&Terrain::legacyShininess>("legacyShininess")
        .staticProperty<&Terrain::activeTerrain>("activeTerrain")
        .staticProperty<&Terrain::activeTerrains>("activeTerrains")
        .method<&GetClosestReflectionProbes>("GetClosestReflectionProbes")
        .method<&Terrain::SampleHeight>("SampleHeight")
        .method<&nothingIsPending>("ApplyDelayedHeightmapModification")
        .method<&Terrain::AddTreeInstance>("AddTreeInstance")
        .method<&Terrain::SetNeighbors>("SetNeighbors")
        .method<&Terrain::GetPosition>("GetPosition")
        .method<&nothingIsPending>("Flush")
        .method<&SetSplatMaterialPropertyBlock>("SetSplatMaterialPropertyBlock")
        .method<&GetSplatMaterialPropertyBlock>("GetSplatMaterialPropertyBlock")
        .function<&Terrain::CreateTerrainObject>("CreateTerrainObject");
}

// Gives scripts the position and the prototypeIndex of a tree, both as plain members.
ClassTable treeInstance() {
    return Class<TreeInstance>()
        .reflectOnly()
        .field<&TreeInstance::position>("position")
        .field<&TreeInstance::prototypeIndex>("prototypeIndex");
}

} // namespace Bindings
