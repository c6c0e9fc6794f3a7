/*
 * Answers those questions about a solid that go through Bullet: a swept shape, the shortest way
 * out of another solid, and the closest point on a hull or a surface. Shape turns a Solid into a
 * Bullet shape for the length of one call. Sweeps and closest points are worked out in the solid's
 * own frame, and inWorld turns a sweep's hit back. Overlaps are worked out around this solid's
 * position but along the world's axes, so their result needs no turning. closestOnHull builds on
 * closestOnSurface to sharpen its answer.
 */
#include "engine/physics/Bullet.h"
#include "engine/physics/Solid.h"
#include "engine/physics/Triangles.h"

#include <BulletCollision/NarrowPhaseCollision/btGjkPairDetector.h>
#include <BulletCollision/NarrowPhaseCollision/btPointCollector.h>
#include <BulletCollision/NarrowPhaseCollision/btVoronoiSimplexSolver.h>
#include <btBulletCollisionCommon.h>

#include <algorithm>
#include <variant>

// What Bullet answers for a solid.
namespace OmbraEngine {

namespace {

// Between two sharp shapes that touch exactly Bullet finds no direction, and then no hit.
constexpr float roundedEdge = 0.002f;

// A solid as Bullet knows it, in its own frame and without the margin that would make it thicker.
class Shape {
public:
    explicit Shape(const Solid& solid) : m_shape(make(solid)) {}
    btCollisionShape* get() const { return m_shape; }
    // The casts here and in concave() are unchecked: convex() fits a box, a capsule or a hull,
    // concave() a surface.
    btConvexShape* convex() const { return static_cast<btConvexShape*>(m_shape); }
    btConcaveShape* concave() const { return static_cast<btConcaveShape*>(m_shape); }

private:
    btCollisionShape* make(const Solid& solid) {
        const Vector3 size = solid.size;
        switch (solid.kind) {
        case Solid::Kind::Box:
            return withoutMargin(m_own.emplace<btBoxShape>(toBullet(size)));
        case Solid::Kind::Capsule:
            // A sphere is a capsule whose axis has no length. Both keep their margin, because in
            // Bullet it is the radius itself.
            if (size.y == 0) return &m_own.emplace<btSphereShape>(size.x);
            // Bullet wants the whole distance between the two round ends: a half axis of 1.5
            // becomes 3, and with a radius of 0.5 the capsule is 4 long.
            return &m_own.emplace<btCapsuleShape>(size.x, 2 * size.y);
        case Solid::Kind::Hull: {
            auto& hull = m_own.emplace<btConvexHullShape>();
            for (const Vector3 vertex : solid.triangles->vertices())
                hull.addPoint(toBullet(scaled(vertex, size)), false);
            withoutMargin(hull);
            // Adding the points with `false` put this off until all are in. It comes after the
            // margin is cleared, since the cached bounds include the margin.
            hull.recalcLocalAabb();
            return &hull;
        }
        default:
            // This shape belongs to the triangles, so they must outlive the Shape that points to
            // it.
            btConcaveShape* surface = &solid.triangles->shape();
            if (toBullet(size) == btVector3(1, 1, 1)) return surface;
            // The cast holds for the shape of a mesh, not for that of a height grid.
            // TerrainCollider passes a scale of one, so its grid has already returned above.
            return &m_own.emplace<btScaledBvhTriangleMeshShape>(static_cast<btBvhTriangleMeshShape*>(surface),
                                                                toBullet(size));
        }
    }
    static btCollisionShape* withoutMargin(btCollisionShape& shape) {
        shape.setMargin(0);
        return &shape;
    }

    // Must be declared before m_shape: make() fills it while m_shape is being initialised. As
    // m_shape can point into it, a copied Shape would still point into the one it came from.
    std::variant<std::monostate, btBoxShape, btSphereShape, btCapsuleShape, btConvexHullShape,
                 btScaledBvhTriangleMeshShape>
        m_own;
    btCollisionShape* m_shape;
};

// It stays empty, and only knows how to test each pair of shapes.
btCollisionWorld& pairTester() {
    // The world refers to the dispatcher and the dispatcher to the configuration, so they are
    // built in this order and destroyed in reverse. There is no broadphase, which a test of one
    // given pair doesn't need.
    static btDefaultCollisionConfiguration configuration([] {
        btDefaultCollisionConstructionInfo small;
        small.m_defaultMaxPersistentManifoldPoolSize = small.m_defaultMaxCollisionAlgorithmPoolSize = 8;
        return small;
    }());
    static btCollisionDispatcher dispatcher(&configuration);
    static btCollisionWorld world(&dispatcher, nullptr, &configuration);
    return world;
}

} // namespace

std::optional<Impact> Solid::sweep(const Solid& moving, const Ray& ray, float maxDistance) const {
    const std::optional<Stretch> way = stretchOf(ray, maxDistance, moving.bounds().extents);
    if (!way || moving.kind == Kind::None) return {};

    // Returning the new fraction lowers the limit for later hits, so what remains in `found` is
    // the nearest one.
    struct Nearest : btCollisionWorld::ConvexResultCallback {
        std::optional<Impact> found;
        btScalar addSingleResult(btCollisionWorld::LocalConvexResult& hit, bool) override {
            found = {.point = fromBullet(hit.m_hitPointLocal),
                     .normal = fromBullet(hit.m_hitNormalLocal),
                     .triangleIndex = hit.m_localShapeInfo ? hit.m_localShapeInfo->m_triangleIndex : -1};
            return m_closestHitFraction = hit.m_hitFraction;
        }
    } nearest;
    // Brings the moving solid's rotation into this solid's frame, where the stretch already lies.
    const Quaternion turn = rotation.inverse() * moving.rotation;
    const Vector3 end = way->at(way->length);
    const Shape swept(moving);
    // Bullet takes a box's margin out of its inside, so the box keeps its size and merely gets
    // rounded edges. A capsule is round already.
    if (moving.kind == Kind::Box) swept.convex()->setMargin(roundedEdge);

    // Against a wide box floats are too coarse, so only the part of it that is in reach takes part.
    Solid target = *this;
    Bounds part;
    if (kind == Kind::Box) {
        // Example: a moving box with half extents (2, 1, 2) has a half diagonal of 3, so the reach
        // is 3 + 2 + 1 = 6. If it goes from x = 10 to x = 20 along a box that spans -1000 to 1000,
        // the part spans 4 to 26: its centre is 15 and its half extent 11. The centre has to be
        // passed on as the target's place below.
        const Vector3 reach = Vector3::one() * (moving.size.length() + moving.size.x + 1);
        const Bounds whole{{}, size};
        part.SetCorners(whole.ClosestPoint(minimum(way->from, end) - reach),
                        whole.ClosestPoint(maximum(way->from, end) + reach));
        target.size = part.extents;
    }
    btCollisionObject object;
    // The temporary Shape lives until this statement ends, which is as long as Bullet needs it.
    // The empty object merely stands for the target's owner.
    btCollisionWorld::objectQuerySingle(swept.convex(), toBullet(turn, way->from), toBullet(turn, end),
                                        &object, Shape(target).get(),
                                        toBullet(Quaternion::identity(), part.center), nearest, 0);
    // A fraction of 0 means that the shapes met before any movement, which counts as starting
    // inside and so as no hit.
    const bool startsInTouch = nearest.m_closestHitFraction == 0;
    if (!nearest.found || startsInTouch) return {};
    // The fraction is of the stretch, not of the whole cast: 0.25 of a stretch of 40 is 10 from
    // where the stretch starts.
    nearest.found->distance = nearest.m_closestHitFraction * way->length;
    return inWorld(nearest.found, *way, maxDistance);
}

std::optional<Vector3> Solid::wayOutOf(const Solid& other) const {
    if (kind == Kind::None || other.kind == Kind::None || !bounds().Intersects(other.bounds())) return {};
    const Shape mine(*this), theirs(other);
    // This solid is put at the origin and the other at the difference of their positions, which
    // keeps the numbers small far from the world's origin.
    btCollisionObject a, b;
    a.setCollisionShape(mine.get());
    a.setWorldTransform(toBullet(rotation, {}));
    b.setCollisionShape(theirs.get());
    b.setWorldTransform(toBullet(other.rotation, other.position - position));

    struct Deepest : btCollisionWorld::ContactResultCallback {
        const btCollisionObject* leaving = nullptr;
        float distance = 0; // contacts are also reported for what is apart
        std::optional<Vector3> way;
        btScalar addSingleResult(btManifoldPoint& contact, const btCollisionObjectWrapper* first, int, int,
                                 const btCollisionObjectWrapper*, int, int) override {
            // Distances are negative where shapes overlap. Starting from 0 skips contacts that
            // merely touch or are apart, and after that only a deeper one replaces the last.
            if (contact.getDistance() < distance) {
                distance = contact.getDistance();
                // The normal points from the second object to the first, and Bullet may swap the
                // two. With a distance of -0.25 and this solid first, a normal of (0, 1, 0) gives
                // (0, 0.25, 0). With the other one first the normal is (0, -1, 0), and multiplying
                // by -0.25 gives the same move.
                way = fromBullet(contact.m_normalWorldOnB) *
                      (first->getCollisionObject() == leaving ? -distance : distance);
            }
            return 0;
        }
    } deepest;
    deepest.leaving = &a;
    pairTester().contactPairTest(&a, &b, deepest);
    return deepest.way;
}

Vector3 Solid::closestOnHull(Vector3 point) const {
    const Shape hull(*this);
    // A sphere without a radius stands for the point, so a search between two convex shapes can
    // answer for it.
    const btSphereShape dot(0);
    btVoronoiSimplexSolver simplex;
    btGjkPairDetector::ClosestPointInput places;
    places.m_transformA = toBullet(Quaternion::identity(), point);
    places.m_transformB.setIdentity();
    btPointCollector closest;
    btGjkPairDetector(&dot, hull.convex(), &simplex, nullptr).getClosestPoints(places, closest, nullptr);
    // No result, or no distance, means that the point is inside or on the hull, and then it is its
    // own closest.
    if (!closest.m_hasResult || closest.m_distance <= 0) return point;

    // That search may end a little early. Where the triangles themselves are nearer, they are exact.
    const Vector3 onHull = fromBullet(closest.m_pointInWorld);
    const Vector3 onSurface = closestOnSurface(point, closest.m_distance).value_or(onHull);
    return distanceBetween(point, onSurface) < distanceBetween(point, onHull) ? onSurface : onHull;
}

std::optional<Vector3> Solid::closestOnSurface(Vector3 point, float within) const {
    struct Closest : btTriangleCallback {
        btVector3 to;
        float distance = BT_LARGE_FLOAT;
        std::optional<Vector3> found;
        btVoronoiSimplexSolver solver;
        void processTriangle(btVector3* corners, int, int) override {
            btSubSimplexClosestResult result;
            solver.closestPtPointTriangle(to, corners[0], corners[1], corners[2], result);
            // The limit shrinks with each nearer triangle and lasts through all rounds of the
            // search, so triangles that are met again change nothing.
            if (const float away = to.distance(result.m_closestPointOnSimplex); away < distance) {
                distance = away;
                found = fromBullet(result.m_closestPointOnSimplex);
            }
        }
    } closest;
    closest.to = toBullet(point);

    // Most answers lie near, so the search begins there and widens.
    const Shape shape({.kind = Kind::Surface, .size = size, .triangles = triangles});
    // The cap makes an endless `within` finite, so the loop ends: the radius goes 1, 4, 16 and so
    // on, and passes 2e9 in the seventeenth round.
    within = std::min(within, 2 * edgeOfTheWorld);
    for (float radius = 1;; radius *= 4) {
        const btVector3 reach = toBullet(Vector3::one() * std::min(radius, within));
        shape.concave()->processAllTriangles(&closest, closest.to - reach, closest.to + reach);
        // The searched box holds the whole ball of this radius, so nothing outside it can beat a
        // find within the radius. The second test is negated so that a `within` that is no number
        // stops the loop too. Triangles are picked by their bounds, so a find may lie beyond
        // `within`; closestOnHull therefore compares distances itself.
        if (closest.distance <= radius || !(radius < within)) return closest.found;
    }
}

} // namespace OmbraEngine
