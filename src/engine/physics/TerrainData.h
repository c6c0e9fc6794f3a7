#pragma once

#include "engine/graphics/Texture2D.h"
#include "util/image/Image.h"

#include <memory>

namespace OmbraEngine {

class Triangles;

struct TreeInstance {
    static TypeInfo Type;
    static std::span<const Field> fields();

    Vector3 position; // from 0 to 1 across the terrain
    int prototypeIndex = 0;
};

// One of the textures that the ground is painted with.
struct TerrainLayer {
    static std::span<const Field> fields();

    Ref<Texture2D> texture, normalMap;
    Vector2 tileOffset, tileSize = Vector2::one();
};

// A landscape: a grid of heights that is stretched over a box, and the trees on it.
class TerrainData final : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // The first and last pixels lie on the edges, the top row at the greatest z. White is as high as the box.
    void setHeightmap(GreyImage heights);
    Vector3 size() const { return m_size; }
    void setSize(Vector3 size);

    float heightAt(float x, float z) const; // from its first corner; beyond an edge, that of the edge
    const std::shared_ptr<const Triangles>& triangles() const; // null without a grid

    std::vector<TreeInstance> treeInstances;
    std::vector<TerrainLayer> layers; // only recorded

protected:
    void die() override;

private:
    bool hasGrid() const;

    GreyImage m_heights;
    Vector3 m_size = Vector3::one();
    mutable std::shared_ptr<const Triangles> m_triangles;
};

} // namespace OmbraEngine
