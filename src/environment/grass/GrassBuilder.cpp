/*
 * Builds a patch of grass as a single mesh, two crossing quads for each grass cell, and fits it to
 * the ground and to the terrain's lightmap. Create() checks its input first, then has the mesh
 * made with its feet at ground height. CalculateUV2() completes the tangents that addQuad() left
 * half filled, and the box it returns leads to the lightmap's scale and offset. The tangents carry
 * data for each vertex here, not directions.
 */
#include "environment/grass/GrassBuilder.h"

#include "engine/Random.h"
#include "engine/physics/Terrain.h"
#include "engine/rendering/MeshFilter.h"
#include "engine/rendering/Renderer.h"
#include "native/AutoMove.h"

using namespace OmbraEngine;

namespace {

// Parts of the texture. The left one of two is only a quarter, and the artists' textures are made for that.
constexpr Rect uvLayoutOne{0, 0, 1, 1};
constexpr Rect uvLayoutTwo_lf{0, 0, 0.5f, 0.5f}, uvLayoutTwo_rt{0.5f, 0, 0.5f, 1};
constexpr Rect uvLayoutFour_lowerLf{0, 0, 0.5f, 0.5f}, uvLayoutFour_lowerRt{0.5f, 0, 0.5f, 0.5f};
constexpr Rect uvLayoutFour_upperLf{0, 0.5f, 0.5f, 0.5f}, uvLayoutFour_upperRt{0.5f, 0.5f, 0.5f, 0.5f};

Rect GetUV(GrassBuilder::UVlayout layout, Vector4 weights) {
    using enum GrassBuilder::UVlayout;
    if (layout != Two && layout != Four) return uvLayoutOne;
    const float sum = weights.x + weights.y + weights.z + weights.w;
    // Without any weight the first part is used. Otherwise the shares are added up until they
    // reach the drawn number: weights 1, 1, 2, 0 give 0.25, 0.25, 0.5, 0, and a draw of 0.6 passes
    // the first two and lands in the upper left.
    const Vector4 share = sum == 0 ? Vector4{1, 0, 0, 0} : weights / sum;
    const float drawn = Random::value();
    if (layout == Two) return share.x >= drawn ? uvLayoutTwo_lf : uvLayoutTwo_rt;
    if (share.x >= drawn) return uvLayoutFour_lowerLf;
    if (share.x + share.y >= drawn) return uvLayoutFour_lowerRt;
    return share.x + share.y + share.z >= drawn ? uvLayoutFour_upperLf : uvLayoutFour_upperRt;
}

// The height of the ground at a point of the patch, in the patch's space; 0 where the map has none.
float SampleHeight(const Transform& patch, Vector3 local) {
    // By way of the world, because the patch may be turned or scaled while the height map is read
    // at world x and z.
    const Vector3 world = patch.TransformPoint(local);
    const float height = AutoMove::exp_GetHeightMapHeight(world.x, world.z);
    return height == -1 ? 0 : patch.InverseTransformPoint({world.x, height, world.z}).y;
}

// Its corners are bottom left, bottom right, top left, top right.
void addQuad(Mesh& mesh, std::vector<Vector3>& vertices, Vector3 root, Vector3 width, float height, Rect uv) {
    // Has to come before the vertices are added, since their count is the index of the first
    // corner. With 4 vertices present, the triangles are 5, 4, 6 and 5, 6, 7.
    for (const int corner : {1, 0, 2, 1, 2, 3})
        mesh.subMeshes.front().push_back(static_cast<int>(vertices.size()) + corner);
    for (const float top : {0.0f, 1.0f})
        for (const float right : {0.0f, 1.0f}) {
            // The root is the middle of the lower edge.
            vertices.push_back(root + width * (right - 0.5f) + Vector3::up() * (height * top));
            mesh.uv.push_back({uv.x + uv.width * right, uv.y + uv.height * top});
            mesh.secondCoordinates.push_back({-1, -1});
            // x and y are filled in by CalculateUV2(); z is the height above the root, and w is 0
            // at the foot and 1 at the tip.
            mesh.tangents.push_back({0, 0, height * top, top});
        }
}

Ref<Mesh> CreateGrassMesh(const GrassBuilder& plan, const Transform& patch) {
    const Ref<Mesh> mesh = make<Mesh>();
    std::vector<Vector3> vertices;
    for (std::int64_t cell = 0; cell < plan.grid.cellCount(); ++cell) {
        if (!plan.grid.IsGrass(cell)) continue;
        const std::int64_t column = cell % plan.grid.xCount, row = cell / plan.grid.xCount;
        // Odd rows are shifted by half a cell, so that the grass doesn't stand in straight
        // columns. With 10 cells to a row, cell 13 is column 3 of row 1 and stands at x 2.5.
        const float x = static_cast<float>(column) - (row % 2 == 1 ? 0.5f : 0), z = static_cast<float>(row);
        // The random part is spread evenly around 1: a sizeRandom of 0.4 gives factors from 0.8 to
        // 1.2.
        const float size = plan.bladeSize * (1 + Random::Range(-plan.sizeRandom / 2, plan.sizeRandom / 2));
        const float turn = Random::Range(-0.5f, 0.5f) * plan.rotateRandom;
        Vector3 across = Quaternion::Euler(0, turn * 360, 0) * Vector3{-0.4f, 0, -0.8f};
        for (const float shift : {0.0f, 0.05f}) {
            // cellSize only spreads the roots; width and height of the quads come from the blade's
            // size alone.
            Vector3 root = Vector3{x + size * shift, 0, z} * plan.cellSize;
            root.y = SampleHeight(patch, root);
            addQuad(*mesh, vertices, root, across * size, size * plan.heightMultiply,
                    GetUV(plan.uvLayout, plan.uvWeights));
            // Turns the second quad across the first, by 90 degrees give or take 30 when
            // rotateRandom is 1.
            across = Quaternion::Euler(0, turn * 60 + 90, 0) * across;
        }
    }
    mesh->setVertices(std::move(vertices));
    return mesh;
}

// Gives each tangent its place across the patch, along the axes of the world. Returns the box that they span.
Bounds CalculateUV2(Mesh& mesh, const Transform& patch, const Matrix4x4& unturned) {
    // Into a space with the patch's position and scale but without its rotation.
    const Matrix4x4 toUnturned = unturned.inverse() * patch.localToWorldMatrix();
    std::vector<Vector3> points = mesh.vertices();
    for (Vector3& point : points) point = toUnturned.MultiplyPoint3x4(point);
    const Bounds box = Bounds::around(points);
    const auto across = [&](Vector3 point, int axis) {
        // A box without extent along an axis gives 0 instead of a division by zero.
        return box.size()[axis] > 0 ? clamp01((point - box.min())[axis] / box.size()[axis]) : 0;
    };
    for (std::size_t i = 0; i < points.size(); ++i) {
        // Relies on addQuad() having added one tangent for each vertex.
        mesh.tangents[i].x = across(points[i], 0);
        mesh.tangents[i].y = across(points[i], 2);
    }
    return box;
}

// Both are a scale and an offset; the result does the first, and then the second.
Vector4 TillingOffsetMultiply(Vector4 p, Vector4 q) {
    // With p = (0.5, 0.5, 0.25, 0) and q = (0.1, 0.1, 0.3, 0.3), x = 1 goes to 0.75 and then to
    // 0.375. The result has scale 0.05 and offset 0.325, which leads there at once.
    return {p.x * q.x, p.y * q.y, q.z + p.z * q.x, q.w + p.w * q.y};
}

Vector4 CalculateLightmapOffset(const Bounds& box, const Matrix4x4& unturned, const Terrain& terrain) {
    const auto onTerrain = [&](Vector3 corner) {
        const Vector3 world = unturned.MultiplyPoint3x4({corner.x, 0, corner.z});
        const Vector3 local = terrain.transform()->InverseTransformPoint(world);
        return Vector2{local.x / terrain.terrainData->size().x, local.z / terrain.terrainData->size().z};
    };
    // The box as shares of the terrain: from 100 to 150 on one that is 500 wide is an offset of
    // 0.2 and a scale of 0.1. The terrain's own place in the lightmap is applied after that.
    const Vector2 from = onTerrain(box.min()), to = onTerrain(box.max());
    return TillingOffsetMultiply({to.x - from.x, to.y - from.y, from.x, from.y}, terrain.lightmapScaleOffset);
}

} // namespace

Ref<Mesh> GrassBuilder::Create(SceneNode& node, const Terrain* terrain) const {
    if (!grid.checkMask(grid.cellCount()))
        throw InvalidOperationException("grassesMask needs a bit for each cell");
    if (isNull(terrain) || !terrain->terrainData) throw ArgumentNullException("terrain");

    const Transform& patch = *node.transform();
    // Both calls below need this same matrix, as the box is measured in its space and later led
    // back to the world by it.
    const Matrix4x4 unturned = Matrix4x4::TRS(patch.position(), Quaternion::identity(), patch.lossyScale());
    const Ref<Mesh> mesh = CreateGrassMesh(*this, patch);
    const Bounds box = CalculateUV2(*mesh, patch, unturned);
    // Filter and renderer are optional; the mesh is returned either way.
    if (MeshFilter* filter = node.GetComponent<MeshFilter>()) filter->sharedMesh = mesh;
    if (Renderer* renderer = node.GetComponent<Renderer>()) {
        renderer->lightmapIndex = terrain->lightmapIndex;
        renderer->lightmapScaleOffset = CalculateLightmapOffset(box, unturned, *terrain);
    }
    return mesh;
}
