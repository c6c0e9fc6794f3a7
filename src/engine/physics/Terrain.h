#pragma once

#include "engine/Component.h"
#include "engine/graphics/Material.h"
#include "engine/physics/TerrainData.h"

#include <array>

namespace OmbraEngine {

enum class TerrainRenderFlags { Heightmap = 1, Trees = 2, Details = 4 };

// Shows a landscape, with its first corner at the node. It knows its heights; all else is recorded.
class Terrain final : public Behaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static SceneNode* CreateTerrainObject(TerrainData* data); // with a collider
    static Terrain* activeTerrain();                          // the first of them, or null
    static std::vector<Terrain*> activeTerrains();            // in the order in which they were switched on

    Ref<TerrainData> terrainData;
    Vector3 GetPosition() const;
    float SampleHeight(Vector3 worldPosition) const; // above the terrain's own position
    void AddTreeInstance(TreeInstance tree);
    void SetNeighbors(Terrain* left, Terrain* top, Terrain* right, Terrain* bottom);
    std::array<Weak<Terrain>, 4> neighbors;

    float treeDistance = 5000, treeBillboardDistance = 50, treeCrossFadeLength = 5;
    float treeLevelOfDetailBiasMultiplier = 1;
    float detailObjectDistance = 80, detailObjectDensity = 1;
    float heightmapPixelError = 5, baseMapDistance = 1000;
    int maximumFullDetailTrees = 50, maximumHeightmapLevelOfDetail = 0;
    Vector3 patchBoundsMultiplier = Vector3::one();

    int lightmapIndex = -1, realtimeLightmapIndex = -1;
    Vector4 lightmapScaleOffset{1, 1, 0, 0}, realtimeLightmapScaleOffset{1, 1, 0, 0};
    int reflectionProbeUsage = 1;

    bool releaseUnusedRenderingResources = true, castShadows = true;
    bool drawHeightmap = true, drawTreesAndFoliage = true, collectDetailPatches = true;
    TerrainRenderFlags editorRenderFlags{7};

    int materialType = 0;
    Ref<Material> materialTemplate;
    Color legacySpecularColor{0.5f, 0.5f, 0.5f, 1};
    float legacyShininess = 0.1f;
    ShaderValues splatPropertyBlock;

    void OnEnable() override;
    void OnDisable() override;

protected:
    void letGo() override;
};

} // namespace OmbraEngine
