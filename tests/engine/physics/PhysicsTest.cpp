/*
 * Tests casts, overlaps and penetration against the primitive shapes, meshes and terrain. Where it
 * can, it compares two independent ways of getting an answer, or places shapes so that the answer
 * follows from simple sums. The fixture's helpers put colliders into a running engine, and the
 * queries go through its Physics part. Colliders are moved, disabled, resized or destroyed between
 * queries without any step, since the queries must see such changes by themselves.
 */
#include "engine/physics/Physics.h"

#include "engine/Engine.h"
#include "engine/RectTransform.h"
#include "engine/SceneNode.h"
#include "engine/graphics/Primitives.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Terrain.h"

#include <gtest/gtest.h>

#include <random>

using namespace OmbraEngine;

// On failure the first argument is evaluated again for the message, so it should have no side
// effects. A distance that is not a number fails too, because it is not less than anything.
#define EXPECT_AT(a, b, tolerance) EXPECT_LT(distanceBetween<Vector3>(a, b), tolerance) << (a).ToString()

namespace {

using enum PrimitiveType;

constexpr Vector3 down{0, -1, 0};
constexpr float notANumber = std::numeric_limits<float>::quiet_NaN(), endless = Physics::unlimited;

class PhysicsTest : public testing::Test {
protected:
    static Collider* put(PrimitiveType type, Vector3 position = {}, Vector3 scale = Vector3::one()) {
        SceneNode* node = Physics::CreatePrimitive(type);
        node->transform()->setPosition(position);
        node->transform()->setLocalScale(scale);
        return node->GetComponent<Collider>();
    }
    // Random heights on 9 by 5 samples, spread over 16 by 12 units and up to 3 high, which makes
    // cells 2 by 3 units wide.
    Collider* putHills() {
        GreyImage heights(9, 5);
        for (std::uint16_t& grey : heights.pixels) grey = std::uint16_t(random());
        const Ref<TerrainData> data = make<TerrainData>();
        data->setHeightmap(heights);
        data->setSize({16, 3, 12});
        return Terrain::CreateTerrainObject(data.get())->GetComponent<Collider>();
    }
    // Looks straight down without a limit and gives the nearest collider, or null when there is
    // none.
    Collider* hitFrom(Vector3 origin, Physics::Filter filter = {}) {
        const auto hit = physics.Raycast({origin, down}, endless, filter);
        return hit ? hit->collider.get() : nullptr;
    }
    float any(float from, float to) { return std::uniform_real_distribution(from, to)(random); }
    Vector3 anyVector(float from, float to) { return {any(from, to), any(from, to), any(from, to)}; }

    Engine engine;
    Physics& physics = enginePart<Physics>();
    // It is never seeded, so each test draws the same numbers on each run and a failing round can
    // be repeated.
    std::mt19937 random;
};

// Casts and closest points are worked out in different ways, so each can test the other: a ball that creeps
// forward by its distance from the shape stops where a cast must.
TEST_F(PhysicsTest, CastsStopWhereTheShapeIs) {
    for (int round = 0; round < 210; ++round) {
        // Kinds 0 to 5 are the primitives and 6 is the terrain, which gives each 30 rounds.
        const int kind = round % 7;
        Collider* collider = kind == 6 ? putHills() : put(PrimitiveType(kind));
        // Kind 1 comes in rounds 1, 8, 15 and so on, whose remainders by 3 are 1, 2 and 0, so the
        // capsule lies along each axis in turn.
        if (kind == 1) as<CapsuleCollider>(collider)->setDirection(round % 3);
        Transform& place = *collider->transform();
        place.SetPositionAndRotation(anyVector(-100, 100), Quaternion::Euler(anyVector(0, 360)));
        // Odd rounds mirror the shape by a negative scale. As 7 is odd too, each kind gets both
        // sorts.
        place.setLocalScale(scaled(anyVector(0.5f, 4), {round % 2 ? -1.0f : 1.0f, 1, 1}));
        const Vector3 from = collider->bounds().center + anyVector(-1, 1).normalized() * 40;
        // Halfway between two points of a convex shape is still within it, so the ray must hit.
        // Hills are not convex, hence the exception for them below.
        const Vector3 aim = lerp(collider->ClosestPoint(collider->bounds().center + anyVector(-1, 1)),
                                 collider->ClosestPoint(collider->bounds().center), 0.5f);
        const Ray ray(from, aim - from);
        const auto gapAt = [&](float distance) {
            return distanceBetween(ray.GetPoint(distance), collider->ClosestPoint(ray.GetPoint(distance)));
        };
        for (const float radius : {0.0f, 0.5f}) {
            SCOPED_TRACE(testing::Message()
                         << "round " << round << ", kind " << kind << ", radius " << radius);
            const auto hit = physics.SphereCast(ray, radius, endless);
            if (!hit && kind == 6 && radius == 0) continue; // between two places on hills there may be air
            ASSERT_TRUE(hit);
            const float tolerance = radius == 0 ? 0.001f : 0.005f;
            EXPECT_NEAR(gapAt(hit->distance), radius, tolerance);
            // At the moment of contact the ball's centre lies one radius from the point, along the
            // normal.
            EXPECT_AT(hit->point + hit->normal * radius, ray.GetPoint(hit->distance), 4 * tolerance);
            EXPECT_NEAR(hit->normal.length(), 1, 0.001f);
            EXPECT_LE(dot(hit->normal, ray.direction), 0);
            float crept = 0;
            // Each step falls short by the tolerance, so creeping does not jump past the surface.
            // A cast that stopped too early would lie behind the crept distance.
            for (int i = 0; i < 30; ++i) crept += std::max(0.0f, gapAt(crept) - radius - tolerance);
            EXPECT_LE(crept, hit->distance);
            // Walks on from where the creeping ended, to show that the cast did not pass an
            // earlier contact.
            for (float earlier = crept; earlier < hit->distance && radius > 0; earlier += 0.25f)
                EXPECT_GT(gapAt(earlier), radius - tolerance);
            EXPECT_FALSE(physics.SphereCast(ray, radius, hit->distance - 0.1f));
        }
        const Vector3 half = anyVector(0.1f, 1);
        const Quaternion turn = Quaternion::Euler(anyVector(0, 360));
        // The closest point says nothing about a turned box, so here the check is whether the two
        // solids overlap just before and just after the hit.
        const auto overlapsAt = [&](float distance) {
            return Solid::box(ray.GetPoint(distance), turn, half).wayOutOf(collider->solid()).has_value();
        };
        const auto hit = physics.BoxCast(ray, half, turn, endless);
        SCOPED_TRACE(testing::Message() << "round " << round << ", kind " << kind << ", a box");
        ASSERT_TRUE(hit);
        EXPECT_FALSE(overlapsAt(hit->distance - 0.05f));
        EXPECT_TRUE(overlapsAt(hit->distance + 0.05f) ||
                    dot(hit->normal, ray.direction) > -0.2f); // or it grazes
        // Otherwise the next round's casts could meet this shape.
        EngineObject::DestroyImmediate(collider->sceneNode());
    }
}

TEST_F(PhysicsTest, AWideGroundIsMetAtItsHeightFromHighAbove) {
    for (const PrimitiveType type : {Cube, Plane}) {
        Collider* ground =
            type == Cube ? put(Cube, {0, 1, 0}, {2000, 2, 2000}) : put(type, {0, 2, 0}, {200, 0, 200});
        for (int i = 0; i < 100; ++i) {
            const Ray ray({any(-900, 900), 1000, any(-900, 900)}, down);
            const Vector3 below{ray.origin.x, 2, ray.origin.z};
            const RaycastHit none;
            const RaycastHit ball = physics.SphereCast(ray, 0.5f, 1050).value_or(none);
            // Turned by 90 degrees about z, the box stands on its long side, so its half height is
            // 1. From 1000 down to 2 it travels 997, and the ball with radius 0.5 travels 997.5.
            const Quaternion onEnd = Quaternion::Euler(0, any(0, 90), 90);
            SCOPED_TRACE(*ground->name() + " at " + below.ToString());
            EXPECT_AT(physics.Raycast(ray).value_or(none).point, below, 0.001f);
            EXPECT_AT(ball.point, below, 0.02f);
            EXPECT_NEAR(ball.distance, 997.5f, 0.003f);
            EXPECT_NEAR(physics.BoxCast(ray, {1, 0.5f, 0.1f}, onEnd, 1050).value_or(none).distance, 997,
                        0.003f);
        }
        // The cube would otherwise lie at the same height as the plane that follows.
        ground->setEnabled(false);
    }
}

TEST_F(PhysicsTest, ADestroyedTerrainDataLeavesACollider) {
    Collider* collider = putHills();
    const Ref<TerrainData> data = Terrain::activeTerrain()->terrainData;
    EXPECT_TRUE(hitFrom({8, 9, 6}));
    // A weak pointer, so that the test does not itself keep the triangles alive.
    const std::weak_ptr<const Triangles> triangles = data->triangles();
    EngineObject::DestroyImmediate(data.get());
    // Moving the collider makes the physics look at it again, now without its data. It must let go
    // of the triangles and not fail.
    collider->transform()->setPosition({1, 0, 0});
    EXPECT_FALSE(hitFrom({8, 9, 6}));
    EXPECT_TRUE(triangles.expired());
}

TEST_F(PhysicsTest, RaysMeetATerrainAtItsSampledHeight) {
    Collider* hills = putHills();
    hills->transform()->SetPositionAndRotation({10, 5, 20}, Quaternion::Euler(0, 45, 0)); // it doesn't turn
    // The area starts at the terrain's position and spans its size, 16 by 12. Steps of 0.5 are
    // exact in a float, so the far edges are tested too.
    for (float x = 10; x <= 26; x += 0.5f)
        for (float z = 20; z <= 32; z += 0.5f) {
            const auto hit = physics.Raycast({{x, 100, z}, down});
            ASSERT_TRUE(hit) << x << " " << z;
            // SampleHeight leaves out the height of the node itself, which is 5.
            EXPECT_NEAR(hit->point.y, 5 + Terrain::activeTerrain()->SampleHeight({x, 0, z}), 0.001f);
            EXPECT_EQ(hit->triangleIndex, -1);
        }
    // Just outside the edge, where x begins at 10.
    EXPECT_FALSE(hitFrom({9.9f, 100, 25}));
}

TEST_F(PhysicsTest, WhatACastStartsInIsPassedOver) {
    Collider* floor = put(Plane, {0, -5, 0});
    for (const PrimitiveType type : {Sphere, Capsule, Cylinder, Cube}) {
        Collider* around = put(type);
        EXPECT_EQ(hitFrom({0.1f, 0.2f, 0}), floor);
        // The ball reaches down to 0.4 and so already overlaps each of the shapes, whose tops are
        // at 0.5 or higher.
        EXPECT_EQ(physics.SphereCast({{0, 1.2f, 0}, down}, 0.8f, 10).value().collider, floor);
        EXPECT_EQ(
            physics.BoxCast({{}, down}, {0.1f, 0.1f, 0.1f}, Quaternion::identity(), 10).value().collider,
            floor);
        // From outside, the same shape is hit as usual.
        EXPECT_EQ(hitFrom({0.1f, 3, 0}), around);
        around->setEnabled(false);
    }
    EXPECT_EQ(physics.Raycast({{1, -9, 2}, -down}).value().normal, down); // a surface has two sides
    // The ball begins across the floor, which is therefore passed over, and nothing lies below.
    EXPECT_FALSE(physics.SphereCast({{0, -4.8f, 0}, down}, 0.5f, 10));
}

TEST_F(PhysicsTest, QueriesSeeEveryChangeAtOnce) {
    Collider* box = put(Cube);
    Transform* carrier = SceneNode::Create()->transform();
    EXPECT_EQ(hitFrom({0, 5, 0}), box);
    box->transform()->setParent(carrier);
    // Moves only the parent; the collider's own transform is not touched.
    carrier->setPosition({10, 0, 0});
    EXPECT_EQ(hitFrom({0, 5, 0}), nullptr);
    EXPECT_EQ(hitFrom({10, 5, 0}), box);
    // Now 6 wide around x 10, the box reaches from 7 to 13, so 12 lies on it.
    as<BoxCollider>(box)->setSize({6, 1, 1});
    EXPECT_EQ(hitFrom({12, 5, 0}), box);
    box->sceneNode()->AddComponent(RectTransform::Type); // the transform is replaced
    box->transform()->setPosition({20, 0, 0});
    EXPECT_EQ(hitFrom({20, 5, 0}), box);

    // Layer 31 is the sign bit of the mask: 0x7FFFFFFF has all layers but this one, and INT32_MIN
    // has this one alone.
    box->sceneNode()->setLayer(31);
    box->isTrigger = true;
    EXPECT_EQ(hitFrom({20, 5, 0}, 0x7FFFFFFF), nullptr);
    EXPECT_EQ(hitFrom({20, 5, 0}, INT32_MIN), box);
    EXPECT_EQ(hitFrom({20, 5, 0}, {-1, TriggerInteraction::Ignore}), nullptr);

    auto* clone = as<Collider>(EngineObject::Instantiate(box, {20, 2, 0}, Quaternion::identity()));
    const auto both = physics.RaycastAll({{20, 5, 0}, down});
    ASSERT_EQ(both.size(), 2u);
    // Nearer to the origin of the ray, as it stands 2 higher than the box.
    EXPECT_EQ(both[0].collider, clone);
    clone->transform()->setPosition({20, 0, 0});
    EXPECT_EQ(hitFrom({20, 5, 0}), box); // the older one
    carrier->sceneNode()->SetActive(false);
    EXPECT_EQ(hitFrom({20, 5, 0}), clone);
    carrier->sceneNode()->SetActive(true);
    clone->transform()->setPosition({20, 1, 0});
    EngineObject::DestroyImmediate(carrier->sceneNode()); // before any query has placed it again
    EXPECT_EQ(physics.OverlapSphere({20, 0, 0}, 5), std::vector{clone});
}

// In such an order the tree is rebuilt many times.
TEST_F(PhysicsTest, NoneIsLostWhenTheyComeAndMoveInARow) {
    std::vector<Collider*> row;
    for (int i = 0; i < 300; ++i) {
        row.push_back(put(Cube, {2.0f * float(i), 0, 0}));
        ASSERT_EQ(hitFrom({2.0f * float(i), 5, 0}), row.back());
    }
    // Asks again once all are in place, since a later rebuild could drop one that was found at
    // first.
    for (int i = 0; i < 300; ++i) ASSERT_EQ(hitFrom({2.0f * float(i), 5, 0}), row[std::size_t(i)]);
    for (Collider* collider : row) {
        collider->transform()->setPosition({0, 0, 9});
        // All that have moved share one spot, and at equal distance the oldest wins.
        ASSERT_EQ(hitFrom({0, 5, 9}), row.front());
    }
    EXPECT_EQ(physics.OverlapSphere({0, 0, 9}, 1), row);
}

TEST_F(PhysicsTest, CollidersShareAMeshUntilItChanges) {
    const Ref<Mesh> mesh = make<Mesh>();
    // Takes the mesh as it is at the time of the call.
    const auto colliderOf = [&] {
        MeshCollider* collider = SceneNode::Create()->AddComponent<MeshCollider>();
        collider->setSharedMesh(mesh.get());
        return collider;
    };
    mesh->setVertices({{-1, 0, -1}, {2, 0, -1}, {-1, 0, 2}});
    mesh->setTriangles({0, 1, 2});
    MeshCollider* first = colliderOf();
    EXPECT_EQ(colliderOf()->solid().triangles, first->solid().triangles);
    // The first colliders keep the triangles they had at height 0, while the new one gets those at
    // height 1. A ray from 0.5 starts below the new surface and so meets the old.
    mesh->setVertices({{-1, 1, -1}, {2, 1, -1}, {-1, 1, 2}});
    MeshCollider* raised = colliderOf();
    EXPECT_EQ(hitFrom({0, 5, 0}), raised);
    EXPECT_EQ(hitFrom({0, 0.5f, 0}), first);
}

TEST_F(PhysicsTest, PenetrationLeadsOutTheShortestWay) {
    // All three have their top at height 0, so one expected answer fits them all.
    const Collider* floors[]{put(Cube, {0, -2, 0}, {8, 4, 8}), put(Plane),
                             put(Cylinder, {0, -2, 0}, {8, 2, 8})};
    for (const Collider* floor : floors)
        for (const PrimitiveType type : {Sphere, Capsule, Cylinder, Cube}) {
            const Collider* probe = put(type, {50, 50, 50});
            // The height at which the probe just touches the floor; 0.2 lower, the shortest way
            // out is 0.2 up.
            const float resting = probe->bounds().extents.y;
            const auto wayAt = [&](float y) {
                return Physics::ComputePenetration(*probe, {0.3f, y, 0.6f}, Quaternion::identity(), *floor);
            };
            SCOPED_TRACE(*probe->name() + " on " + *floor->name());
            EXPECT_AT(wayAt(resting - 0.2f).value_or(Vector3()), Vector3(0, 0.2f, 0), 0.003f);
            EXPECT_FALSE(wayAt(resting + 0.01f));
        }
    // The roles are swapped: the ball's lowest point is at 0.4 - 0.5 = -0.1, so the plane must go
    // down by 0.1.
    const auto surface =
        Physics::ComputePenetration(*floors[1], {}, Quaternion::identity(), *put(Sphere, {0, 0.4f, 0}));
    EXPECT_AT(surface.value(), Vector3(0, -0.1f, 0), 0.003f);
}

TEST_F(PhysicsTest, WildNumbersNeitherHitNorHang) {
    std::vector<Collider*> all{putHills()};
    for (int kind = 0; kind < 6; ++kind) all.push_back(put(PrimitiveType(kind)));
    const Ray fine({0.1f, 9, 0.1f}, down);
    for (const float distance : {0.0f, -1.0f, notANumber}) EXPECT_FALSE(physics.Raycast(fine, distance));
    for (const float wild : {notANumber, endless, -endless, 3e38f, 1e8f, 1e-40f, 0.0f}) {
        const Vector3 v = Vector3::one() * wild;
        // Squared as floats, 3e38 overflows and 1e-40 becomes zero, so neither gives a usable
        // direction. With 1e8 the square still fits and a hit is allowed.
        EXPECT_TRUE(wild == 1e8f || !physics.Raycast({fine.origin, -v}));
        for (const Ray& ray : {fine, Ray(v, -Vector3::one())}) {
            // The results of these calls don't matter; they only have to return.
            physics.SphereCast(ray, wild, endless);
            physics.BoxCast(ray, v, {wild, 0, 0, 1}, endless);
        }
        physics.OverlapSphere(v, endless);
        physics.OverlapSphere({}, wild);
        for (Collider* collider : all) {
            collider->transform()->setLocalScale(v);
            physics.SphereCast(fine, 1, endless);
            physics.Raycast(fine);
            collider->ClosestPoint({1, 2, 3});
            // The list starts with the hills, so index 4 is primitive kind 3. When its own turn
            // comes it is tested against itself, wild scale included.
            Physics::ComputePenetration(*collider, {}, Quaternion::identity(), *all[4]);
            // Restored at once, so that each collider is wild alone and the last count finds them
            // all in order.
            collider->transform()->setLocalScale(Vector3::one());
        }
    }
    EXPECT_EQ(physics.RaycastAll(fine).size(), all.size() - 1); // but the quad, which stands upright
}

} // namespace
