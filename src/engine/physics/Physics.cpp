/*
 * Answers casts and overlap queries from a Bullet tree of bounding boxes that is brought up to
 * date only when asked. Colliders that move or change gather in m_stale; a search first places
 * them through catchUp(), then walks the tree and hands the leaves that pass the box test and the
 * filter to a visitor, which tests the exact solid. The stale list and the stack of unsearched
 * nodes are shared by the queries, so a visitor must not start another one.
 */
#include "engine/physics/Physics.h"

#include "engine/physics/BoxCollider.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/rendering/MeshFilter.h"
#include "engine/rendering/MeshRenderer.h"
#include "util/math/Passage.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include <algorithm>
#include <bit>
#include <random>
#include <utility>

namespace OmbraEngine {

constinit TypeInfo Physics::Type{describeStatic("OmbraEngine.Physics")};

namespace {

// Of two at the same distance the older one counts, however the tree has grown.
std::pair<float, int> rankOf(const Impact& impact, const Collider& collider) {
    return {impact.distance, collider.GetInstanceID()};
}

// Bullet puts a box beside the nearest one, so boxes that come in a row, or all to one spot, grow into a
// list. When a leaf lies too deep, the smallest branch that is too tall for its leaves is built anew.
void keepShallow(btDbvt& tree, btDbvtNode* leaf) {
    const auto isTooTall = [](int height, int leaves) {
        // A branch of 8 leaves may be 8 + 2 * 4 = 16 high, one of 1000 leaves 8 + 2 * 10 = 28.
        return height > 8 + 2 * int(std::bit_width(unsigned(leaves)));
    };
    int depth = 0;
    for (const btDbvtNode* node = leaf; node->parent; node = node->parent) ++depth;
    if (!isTooTall(depth, tree.m_leaves)) return;

    btDbvtNode* branch = leaf;
    // Climbs from the leaf and adds the leaves of the sibling at each step. It stops at the root
    // at the latest, where height and leaves are those just found too tall.
    for (int height = 0, leaves = 1; !isTooTall(height, leaves); ++height, branch = branch->parent)
        leaves += btDbvt::countLeaves(branch->parent->childs[branch->parent->childs[0] == branch]);

    // Bullet builds whole trees only: for that moment the branch is the tree.
    btDbvtNode* const parent = branch->parent;
    btDbvtNode*& place = parent ? parent->childs[parent->childs[1] == branch] : tree.m_root;
    btDbvtNode* const root = std::exchange(tree.m_root, branch);
    // Only the inner nodes are made anew. The leaves stay the same nodes, so the pointers in
    // Collider::Placed remain good.
    tree.optimizeTopDown(4);
    // The old root is put back before the assignment, so this also holds when place is tree.m_root
    // itself and has to end up with the new branch.
    place = std::exchange(tree.m_root, root);
    place->parent = parent;
}

} // namespace

Physics::Physics() : m_tree(std::make_unique<btDbvt>()) {}
// Defined here because unique_ptr needs the complete btDbvt to delete it.
Physics::~Physics() = default;

// ---- Keeping the tree in step

void Physics::markStale(Collider& collider) {
    if (collider.m_placed.staleAt) return;
    collider.m_placed.staleAt = m_stale.size();
    m_stale.push_back(&collider);
}

void Physics::remove(Collider& collider) {
    Collider::Placed& placed = collider.m_placed;
    if (placed.staleAt) {
        // The last entry fills the gap and learns its new index, so nothing has to be shifted. If
        // the collider is the last entry itself, it is written onto itself and then popped.
        m_stale[*placed.staleAt] = m_stale.back();
        m_stale.back()->m_placed.staleAt = placed.staleAt;
        m_stale.pop_back();
    }
    if (placed.leaf) m_tree->remove(placed.leaf);
    placed = {};
}

void Physics::catchUp() {
    for (const Transform* moved : Transform::takeMoved())
        for (const Ref<Component>& component : moved->sceneNode()->components())
            if (auto* collider = as<Collider>(component.get())) collider->reshaped();
    // A scene comes row by row, which is the worst order for the tree.
    std::ranges::shuffle(m_stale, std::minstd_rand());
    for (Collider* collider : m_stale) place(*collider);
    m_stale.clear();
}

void Physics::place(Collider& collider) {
    Collider::Placed& placed = collider.m_placed;
    // This must come before remove() can be called below: the shuffle has made the index wrong,
    // and remove() would take an entry out of the list that catchUp() is walking.
    placed.staleAt.reset();
    placed.solid = collider.solid();
    if (placed.solid.kind == Solid::Kind::None) return remove(collider);

    const Bounds bounds = placed.solid.bounds();
    // Floats get coarser far from the origin, so the margin grows: for a small collider 1000 units
    // out it is about 0.001 + 0.001 = 0.002.
    const float rounding = 0.001f + 1e-6f * (bounds.center.length() + bounds.extents.length());
    btDbvtVolume box =
        btDbvtVolume::FromCE(toBullet(bounds.center), toBullet(bounds.extents + Vector3::one() * rounding));
    // update() returns false while the leaf's box still holds the new one; the tree is then
    // unchanged and its depth needs no check. A new leaf starts without the extra room and gets it
    // when it first moves out of its box.
    constexpr float roomToMove = 0.25f; // until it leaves that, the tree stays as it is
    if (!placed.leaf)
        placed.leaf = m_tree->insert(box, &collider);
    else if (!m_tree->update(placed.leaf, box, roomToMove))
        return;
    keepShallow(*m_tree, placed.leaf);
}

// ---- Searching it

bool Physics::Filter::passes(const Collider& collider) const {
    if (collider.isTrigger && triggers == TriggerInteraction::Ignore) return false;
    // Mask 5 and layer 2 give 5 >> 2 = 1, and 1 & 1 passes; layer 1 gives 2 & 1 = 0.
    return static_cast<unsigned>(layerMask) >> collider.sceneNode()->layer() & 1;
}

template <class Reaches, class Visit> void Physics::search(Filter filter, Reaches reaches, Visit visit) {
    catchUp();
    m_unsearched.assign(m_tree->empty() ? 0 : 1, m_tree->m_root);
    while (!m_unsearched.empty()) {
        const btDbvtNode* node = m_unsearched.back();
        m_unsearched.pop_back();
        // The box of an inner node encloses those of its children, so one out of reach rules out
        // the whole branch.
        if (!reaches(fromBullet(node->volume.Mins()), fromBullet(node->volume.Maxs()))) continue;
        if (node->isinternal()) {
            m_unsearched.push_back(node->childs[0]);
            m_unsearched.push_back(node->childs[1]);
        } else if (auto& collider = *static_cast<Collider*>(node->data); collider.hasLostShape()) {
            // Removing it at once would change the tree while its nodes are still on the stack.
            markStale(collider); // the next query takes it out
        } else if (filter.passes(collider)) {
            visit(collider, collider.m_placed.solid);
        }
    }
}

// The visitor may shorten the distance as it goes.
template <class Visit>
void Physics::searchAlong(const Ray& ray, Vector3 reach, const float& maxDistance, Filter filter,
                          Visit visit) {
    if (!isInTheWorld(ray.origin)) return;
    const auto reaches = [&](Vector3 min, Vector3 max) {
        // Growing the box by the half size of what moves lets a sweep be tested as a ray from its
        // centre: a box from 2 to 3 with reach 1 is met from 1 to 4.
        const auto passage = Passage::through(min - reach, max + reach, ray.origin, ray.direction);
        return passage && passage->leave >= 0 && passage->enter <= maxDistance;
    };
    search(filter, reaches, visit);
}

std::optional<RaycastHit> Physics::nearest(const Ray& ray, const Solid* moving, float maxDistance,
                                           Filter filter) {
    Impact best;
    Collider* hit = nullptr;
    const Vector3 reach = moving ? moving->bounds().extents : Vector3{};
    // searchAlong() holds a reference to this, so a better hit rules out the boxes that begin
    // farther away. Boxes that begin at the same distance are still visited, which lets rankOf()
    // settle ties.
    float limit = maxDistance;
    searchAlong(ray, reach, limit, filter, [&](Collider& collider, const Solid& solid) {
        const auto impact = moving ? solid.sweep(*moving, ray, maxDistance) : solid.castRay(ray, maxDistance);
        if (!impact || (hit && rankOf(best, *hit) < rankOf(*impact, collider))) return;
        best = *impact;
        hit = &collider;
        limit = best.distance;
    });
    if (!hit) return {};
    return RaycastHit{best, hit};
}

// ---- Queries

std::optional<RaycastHit> Physics::Raycast(const Ray& ray, float maxDistance, Filter filter) {
    return nearest(ray, nullptr, maxDistance, filter);
}

std::optional<RaycastHit> Physics::SphereCast(const Ray& ray, float radius, float maxDistance,
                                              Filter filter) {
    // Solid::sphere() gives no shape for radius 0, while a plain ray is the exact answer.
    if (radius == 0) return Raycast(ray, maxDistance, filter);
    const Solid sphere = Solid::sphere(ray.origin, radius);
    return nearest(ray, &sphere, maxDistance, filter);
}

std::optional<RaycastHit> Physics::BoxCast(const Ray& ray, Vector3 halfExtents, Quaternion orientation,
                                           float maxDistance, Filter filter) {
    const Solid box = Solid::box(ray.origin, orientation, halfExtents);
    return nearest(ray, &box, maxDistance, filter);
}

std::vector<RaycastHit> Physics::RaycastAll(const Ray& ray, float maxDistance, Filter filter) {
    std::vector<RaycastHit> hits;
    searchAlong(ray, {}, maxDistance, filter, [&](Collider& collider, const Solid& solid) {
        if (const auto impact = solid.castRay(ray, maxDistance)) hits.push_back({*impact, &collider});
    });
    std::ranges::sort(hits, {}, [](const RaycastHit& hit) { return rankOf(hit, *hit.collider); });
    return hits;
}

std::vector<Collider*> Physics::OverlapSphere(Vector3 center, float radius, Filter filter) {
    std::vector<Collider*> found;
    const auto reaches = [&](Vector3 min, Vector3 max) {
        // Clamping the centre to the box gives the nearest point of the box: on one axis, centre 5
        // and a box from 1 to 3 give 3, which is 2 away.
        return distanceBetween(center, minimum(maximum(center, min), max)) <= radius;
    };
    search(filter, reaches, [&](Collider& collider, const Solid& solid) {
        if (solid.closestPoint(center, radius)) found.push_back(&collider);
    });
    // The order of the walk depends on how the tree has grown; sorting by id makes the result
    // repeatable.
    std::ranges::sort(found, {}, &Collider::GetInstanceID);
    return found;
}

bool Physics::CheckSphere(Vector3 center, float radius, Filter filter) {
    return !OverlapSphere(center, radius, filter).empty();
}

std::optional<Vector3> Physics::ComputePenetration(const Collider& collider, Vector3 position,
                                                   Quaternion rotation, const Collider& other) {
    // Both solids are computed on the spot, without the tree, so it makes no difference whether
    // the colliders are switched on.
    return collider.solidAt(position, rotation).wayOutOf(other.solid());
}

SceneNode* Physics::CreatePrimitive(PrimitiveType type) {
    SceneNode* node = MeshRenderer::CreatePrimitive(type);
    switch (type) {
    case PrimitiveType::Sphere:
        node->AddComponent<SphereCollider>();
        break;
    case PrimitiveType::Capsule:
        node->AddComponent<CapsuleCollider>();
        break;
    case PrimitiveType::Cube:
        node->AddComponent<BoxCollider>();
        break;
    default:
        MeshCollider* collider = node->AddComponent<MeshCollider>();
        collider->setSharedMesh(node->GetComponent<MeshFilter>()->sharedMesh.get());
        // There is no solid kind for a cylinder, so the hull around its vertices fills it. The
        // other types that come here stay a surface.
        collider->setConvex(type == PrimitiveType::Cylinder);
    }
    return node;
}

} // namespace OmbraEngine
