#pragma once

#include "engine/ScriptBehaviour.h"
#include "environment/grass/GrassBuilder.h"

// Plants a patch of grass that nobody shakes, on its own node: see GrassBuilder.
class InteractiveGrassRuntimeCreator final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    int xCount = 10, zCount = 10;
    float spacingDistance = 0.5f; // the side of a cell
    float size = 1.1f;            // of a blade
    float heightMultiply = 1, sizeRandom = 0.5f, rotateRandom = 0.5f;
    GrassBuilder::UVlayout uvLayout = GrassBuilder::UVlayout::One;
    GrassGrid::Mask grassesMask;
    std::vector<int> grassIdOffset; // the blades before each row
    OmbraEngine::Vector4 uvWeights{0.4f, 0.3f, 0.2f, 0.1f};
    Ref<OmbraEngine::Mesh> mesh; // only for authoring tools

    Ref<OmbraEngine::Mesh> Create(const OmbraEngine::Terrain* terrain);
    void UpdateGrassLineInfos() { grassIdOffset = grid().rowOffsets(); }
    int GetIDByCoord(int x, int z) const { return grid().GetIDByCoord(x, z, grassIdOffset); }
    bool IsGrass(int cell) const; // a cell that the mask doesn't reach is an error in the log

private:
    GrassGrid grid() const { return {xCount, zCount, grassesMask}; }
    void letGo() override { mesh = nullptr; }
};
