#pragma once

#include "engine/physics/RaycastHit.h"

#include <limits>

struct btDbvt;

namespace OmbraEngine {

enum class PrimitiveType;

enum class TriggerInteraction { Global, Ignore, Report }; // the global rule is to report them

// Finds the colliders that are switched on, each where it is now: enginePart<Physics>(). It does nothing in
// the frame; a query pays for the colliders that have moved or changed since the last one.
class Physics {
public:
    static TypeInfo Type;
    static constexpr float unlimited = std::numeric_limits<float>::infinity();

    // Which colliders a query sees. Bit n of the mask is layer n.
    struct Filter {
        Filter(int mask = -1, TriggerInteraction interaction = {}) : layerMask(mask), triggers(interaction) {}
        bool passes(const Collider& collider) const;
        int layerMask;
        TriggerInteraction triggers;
    };

    // The nearest hit. What a cast starts inside of, or a sweep in touch with, is passed over. A zero
    // direction, a distance of 0 or less, or a NaN hits nothing.
    std::optional<RaycastHit> Raycast(const Ray& ray, float maxDistance = unlimited, Filter filter = {});
    std::optional<RaycastHit> SphereCast(const Ray& ray, float radius, float maxDistance, Filter filter = {});
    std::optional<RaycastHit> BoxCast(const Ray& ray, Vector3 halfExtents, Quaternion orientation,
                                      float maxDistance, Filter filter = {});
    std::vector<RaycastHit> RaycastAll(const Ray& ray, float maxDistance = unlimited,
                                       Filter filter = {}); // one for each collider, the nearest first

    std::vector<Collider*> OverlapSphere(Vector3 center, float radius, Filter filter = {}); // oldest first
    bool CheckSphere(Vector3 center, float radius, Filter filter = {});

    // The shortest move that takes a collider, if its node had that pose, out of another; none when apart.
    static std::optional<Vector3> ComputePenetration(const Collider& collider, Vector3 position,
                                                     Quaternion rotation, const Collider& other);

    // A new node with the primitive's mesh, a renderer, and the collider that fits best.
    static SceneNode* CreatePrimitive(PrimitiveType type);

    Physics();
    ~Physics();

private:
    friend class Collider;
    void markStale(Collider& collider);
    void remove(Collider& collider);
    void catchUp();
    void place(Collider& collider);

    template <class Reaches, class Visit> void search(Filter filter, Reaches reaches, Visit visit);
    template <class Visit>
    void searchAlong(const Ray& ray, Vector3 reach, const float& maxDistance, Filter filter, Visit visit);
    std::optional<RaycastHit> nearest(const Ray& ray, const Solid* moving, float maxDistance, Filter filter);

    std::unique_ptr<btDbvt> m_tree; // of boxes around the colliders
    std::vector<Collider*> m_stale;
    std::vector<const btDbvtNode*> m_unsearched;
};

} // namespace OmbraEngine
