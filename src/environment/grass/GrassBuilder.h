#pragma once

#include "engine/SceneNode.h"
#include "engine/graphics/Mesh.h"
#include "environment/grass/GrassGrid.h"

namespace OmbraEngine {
class Terrain;
}

// Plants a patch on the ground of the current map. A blade is two crossed quads: 8 vertices and 12 indices.
// The second texture coordinates are left for shakes. A tangent has the vertex's place across the patch, from
// 0 to 1, its height above the root of its blade, and 1 at a tip.
struct GrassBuilder {
    enum class UVlayout { One, Two, Four }; // into how many pictures of blades the texture is split

    GrassGrid grid;
    float cellSize, bladeSize, heightMultiply, sizeRandom, rotateRandom;
    UVlayout uvLayout;
    OmbraEngine::Vector4 uvWeights; // how often each of those pictures is taken

    // The node's filter gets the mesh, and its renderer the part of the terrain's lightmap that lies below.
    // Without a terrain, or with a mask that doesn't cover the grid, it throws and changes nothing.
    Ref<OmbraEngine::Mesh> Create(OmbraEngine::SceneNode& node, const OmbraEngine::Terrain* terrain) const;
};
