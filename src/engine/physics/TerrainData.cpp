/*
 * Holds a landscape's heights, size, trees and layers, and answers for the height at a place. The
 * triangles for collisions are derived from heights and size: both setters discard them, and
 * triangles() builds them again when next asked. heightAt reads the pixels directly and needs no
 * triangles.
 */
#include "engine/physics/TerrainData.h"

#include "engine/physics/Solid.h"
#include "engine/physics/Triangles.h"
#include "util/image/ImageCodec.h"
#include "util/math/Stored.h"
#include "util/object/Box.h"

template <> struct StoredForm<GreyImage> : StoredContent<GreyImage, ImageCodec::decodeGreyPng> {};

namespace OmbraEngine {

constinit TypeInfo TreeInstance::Type{describeValue<TreeInstance>("OmbraEngine.TreeInstance")};
constinit TypeInfo TerrainData::Type{describe<TerrainData, EngineObject>("OmbraEngine.TerrainData")};

std::span<const Field> TreeInstance::fields() {
    static constexpr Field all[]{
        stored<&TreeInstance::position>("position"),
        stored<&TreeInstance::prototypeIndex>("prototypeIndex"),
    };
    return all;
}

std::span<const Field> TerrainLayer::fields() {
    static constexpr Field all[]{
        stored<&TerrainLayer::texture>("texture"),
        stored<&TerrainLayer::normalMap>("normalMap"),
        stored<&TerrainLayer::tileOffset>("tileOffset"),
        stored<&TerrainLayer::tileSize>("tileSize"),
    };
    return all;
}

// Heightmap and size are set through their setters, so loaded values are checked and discard old
// triangles as well.
std::span<const Field> TerrainData::fields() {
    static constexpr Field all[]{
        stored<&TerrainData::setHeightmap>("heightmap"),
        stored<&TerrainData::setSize>("size"),
        stored<&TerrainData::treeInstances>("treeInstances"),
        stored<&TerrainData::layers>("layers"),
    };
    return all;
}

void TerrainData::setHeightmap(GreyImage heights) {
    m_heights = std::move(heights);
    m_triangles = nullptr;
}

void TerrainData::setSize(Vector3 size) {
    constexpr float smallest = 0.001f;
    // Width and depth must be above zero because heightAt divides by them, while a height of 0
    // makes flat ground. A size that is no number fails isInTheWorld. The check comes first, so a
    // refused size changes nothing.
    if (size.x < smallest || size.y < 0 || size.z < smallest || !isInTheWorld(size))
        throw ArgumentOutOfRangeException("size", size.ToString() + " is no size of a terrain");
    m_size = size;
    m_triangles = nullptr;
}

// Two pixels each way make the first square. With fewer, the spacing in Triangles would divide by
// zero.
bool TerrainData::hasGrid() const { return m_heights.width >= 2 && m_heights.height >= 2; }

// On the two triangles of each square, as casts meet them.
float TerrainData::heightAt(float x, float z) const {
    if (!hasGrid()) return 0;
    const float across = clamp01(x / m_size.x) * float(m_heights.width - 1);
    const float along = clamp01(z / m_size.z) * float(m_heights.height - 1);
    // The last pixel begins no square, so the far edge belongs to the one before it. With 3 pixels
    // over a width of 10, x = 10 gives across = 2, column = 1 and u = 1.
    const int column = std::min(int(across), m_heights.width - 2);
    const int row = std::min(int(along), m_heights.height - 2);
    const float u = across - float(column), v = along - float(row);
    const auto at = [&](int right, int up) { return m_heights.at(column + right, row + up) / 65535.0f; };
    // The diagonal from (1, 0) to (0, 1) splits the square, and the weights add up to 1 on both
    // sides. For u = 0.75 and v = 0.5 they are 0.25 for (1, 1), 0.5 for (1, 0) and 0.25 for (0,
    // 1).
    return m_size.y * (u + v <= 1 ? at(0, 0) * (1 - u - v) + at(1, 0) * u + at(0, 1) * v
                                  : at(1, 1) * (u + v - 1) + at(1, 0) * (1 - v) + at(0, 1) * (1 - u));
}

// The reference is to the member, which a setter empties. Whoever wants to keep the triangles must
// copy the pointer.
const std::shared_ptr<const Triangles>& TerrainData::triangles() const {
    if (!m_triangles && hasGrid()) m_triangles = std::make_shared<const Triangles>(m_heights, m_size);
    return m_triangles;
}

void TerrainData::die() {
    EngineObject::die();
    // Frees the pixels and lets go of the triangles; a solid that still shares them keeps them
    // alive.
    setHeightmap({});
    treeInstances = std::vector<TreeInstance>(); // {} would keep the memory
    layers.clear();
}

} // namespace OmbraEngine
