/*
 * Holds the triangles of a mesh or of a height grid, and the Bullet shape that is searched for
 * them. A mesh's corners are copied at once, but its tree is built when shape() is first called; a
 * grid gets its shape in the constructor. Triangles::of hands out one shared object for a mesh as
 * long as its contents stay the same. cross finds the nearest triangle on a line, and cornersOf
 * and barycentric then describe the place on a mesh.
 */
#include "engine/physics/Triangles.h"

#include "engine/Engine.h"
#include "engine/graphics/Mesh.h"
#include "engine/physics/Bullet.h"

#include <BulletCollision/CollisionDispatch/btCollisionWorld.h>
#include <BulletCollision/CollisionShapes/btBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btHeightfieldTerrainShape.h>
#include <BulletCollision/CollisionShapes/btTriangleIndexVertexArray.h>
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>

#include <algorithm>
#include <unordered_map>

namespace OmbraEngine {

namespace {
struct SurfacesOfMeshes {
    std::weak_ptr<const Triangles>& of(const Mesh& mesh) {
        // Clears out expired entries before adding one. The limit doubles with what is left, so
        // the cost stays small per call: with 100 left, the next clearing comes at 201.
        if (byId.size() >= sweepAt) {
            std::erase_if(byId, [](const auto& entry) { return entry.second.expired(); });
            sweepAt = 2 * byId.size() + 1;
        }
        return byId[mesh.GetInstanceID()];
    }
    std::unordered_map<int, std::weak_ptr<const Triangles>> byId;
    std::size_t sweepAt = 0;
};
} // namespace

// A mesh doesn't tell when it changes, but comparing costs far less than another tree over its triangles.
std::shared_ptr<const Triangles> Triangles::of(const Mesh& mesh) {
    // This copies numbers but builds no tree yet. If they equal the known ones, the old object is
    // returned with the tree it may already have.
    const auto fresh = std::make_shared<const Triangles>(mesh);
    std::weak_ptr<const Triangles>& known = enginePart<SurfacesOfMeshes>().of(mesh);
    const auto old = known.lock();
    if (old && old->m_indices == fresh->m_indices && old->m_vertices == fresh->m_vertices) return old;
    known = fresh;
    return fresh;
}

Triangles::Triangles(const Mesh& mesh) {
    const std::vector<Mesh::Triangle> sound = mesh.soundTriangles();
    // Without a sound triangle all stays empty, and shape() must not be called, as it takes the
    // address of the first vertex.
    if (sound.empty()) return;
    // Vertices keep their numbers. One that no triangle uses must not count for the bounds or the hull.
    m_vertices.assign(mesh.vertices().size(), mesh.vertices()[sound[0][0]]);
    for (const Mesh::Triangle& triangle : sound)
        for (const std::size_t corner : triangle) {
            m_vertices[corner] = mesh.vertices()[corner];
            m_indices.push_back(static_cast<int>(corner));
        }
    m_bounds = Bounds::around(m_vertices);
}

Triangles::Triangles(const GreyImage& heights, Vector3 size) {
    for (const std::uint16_t grey : heights.pixels) m_heights.push_back(size.y * (grey / 65535.0f));
    // Needs at least one pixel. TerrainData builds a grid from no less than 2 by 2.
    const auto [low, high] = std::ranges::minmax(m_heights);
    // Bullet centres a height grid on the middle of its bounds. Heights from 2 to 10 over 100 by
    // 60 give the origin (50, 6, 30) and the extents (50, 4, 30).
    m_origin = {size.x / 2, low / 2 + high / 2, size.z / 2};
    m_bounds.extents = {size.x / 2, high / 2 - low / 2, size.z / 2};
    // Bullet reads m_heights in place, so it must not change or move while the shape exists. The 1
    // makes y the upward axis.
    m_shape = std::make_unique<btHeightfieldTerrainShape>(heights.width, heights.height, m_heights.data(),
                                                          low, high, 1, false);
    // Pixels lie one unit apart until scaled: 101 of them over a width of 100 get a spacing of 1.
    // The heights are already in their final units, so y stays 1.
    m_shape->setLocalScaling({size.x / float(heights.width - 1), 1, size.z / float(heights.height - 1)});
}

Triangles::~Triangles() = default;

btConcaveShape& Triangles::shape() const {
    if (!m_shape) {
        // Bullet reads both vectors in place and the shape refers to this view, so all of them
        // must stay as they are while the shape exists.
        m_view = std::make_unique<btTriangleIndexVertexArray>(
            count(), const_cast<int*>(m_indices.data()), int(3 * sizeof(int)), int(m_vertices.size()),
            const_cast<float*>(&m_vertices[0].x), int(sizeof(Vector3)));
        // Bullet's compact tree nodes pack the triangle's number beside 10 bits for the part,
        // which leaves room for 2,097,152 triangles. Larger meshes get the plain nodes.
        const bool fitsSmallNodes = count() < 1 << (31 - MAX_NUM_PARTS_IN_BITS);
        m_shape = std::make_unique<btBvhTriangleMeshShape>(m_view.get(), fitsSmallNodes);
    }
    return *m_shape;
}

std::optional<Triangles::Crossing> Triangles::cross(Vector3 from, Vector3 to) const {
    struct Nearest : btCollisionWorld::RayResultCallback {
        std::optional<Crossing> found;
        btScalar addSingleResult(btCollisionWorld::LocalRayResult& hit, bool) override {
            found = {hit.m_hitFraction, fromBullet(hit.m_hitNormalLocal),
                     hit.m_localShapeInfo->m_triangleIndex};
            // Lowers the limit for the hits that follow, so the nearest crossing is the one that
            // stays.
            return m_closestHitFraction = hit.m_hitFraction;
        }
    } nearest;
    if (from.x == to.x && from.z == to.z) // the walk over a grid knows no square for its far edges
        nearest.m_flags = btTriangleRaycastCallback::kF_DisableHeightfieldAccelerator;
    btCollisionObject object;
    btCollisionWorld::rayTestSingle(toBullet(Quaternion::identity(), from),
                                    toBullet(Quaternion::identity(), to), &object, &shape(),
                                    btTransform::getIdentity(), nearest);
    return nearest.found;
}

// For a mesh only: a grid fills no indices. barycentric depends on this too.
std::array<std::size_t, 3> Triangles::cornersOf(int triangle) const {
    const int* first = &m_indices[3 * static_cast<std::size_t>(triangle)];
    return {std::size_t(first[0]), std::size_t(first[1]), std::size_t(first[2])};
}

Vector3 Triangles::barycentric(int triangle, Vector3 point) const {
    const auto [a, b, c] = cornersOf(triangle);
    const Vector3 toB = m_vertices[b] - m_vertices[a], toC = m_vertices[c] - m_vertices[a];
    const Vector3 toPoint = point - m_vertices[a], normal = OmbraEngine::cross(toB, toC);
    // This is the square of twice the triangle's area. Where it is 0 the corners lie on one line,
    // and all the weight goes to the first.
    const float area = normal.lengthSquared();
    if (area == 0) return {1, 0, 0};
    // For corners (0, 0, 0), (2, 0, 0) and (0, 0, 2) and the point (0.5, 0, 1), the normal is (0,
    // -4, 0) and `area` 16. That gives 4 / 16 = 0.25 for b, 8 / 16 = 0.5 for c and the remaining
    // 0.25 for a. A small offset from the plane doesn't change the weights.
    const float ofB = dot(OmbraEngine::cross(toPoint, toC), normal) / area;
    const float ofC = dot(OmbraEngine::cross(toB, toPoint), normal) / area;
    return {1 - ofB - ofC, ofB, ofC};
}

} // namespace OmbraEngine
