#pragma once

#include "engine/Component.h"
#include "engine/physics/Solid.h"
#include "engine/rendering/OwnCopies.h"

struct btDbvtNode;

namespace OmbraEngine {

class RigidBody;
struct RaycastHit;

// What a collider's surface is like. It is only handed around.
class PhysicsMaterial final : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};

// The shape by which casts find a node. It is no Behaviour, and has a switch of its own.
class Collider : public Component {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    bool enabled() const;
    void setEnabled(bool enabled);
    bool isTrigger = false; // a query may pass over those
    float contactOffset = 0.01f;
    RigidBody* attachedRigidBody() const; // the nearest on its node or above

    Ref<PhysicsMaterial> sharedMaterial;
    PhysicsMaterial* material() { return m_own.claim(sharedMaterial); } // a clone of its own
    void setMaterial(PhysicsMaterial* material) { sharedMaterial = material; }

    // In the world, also while it is switched off. A point inside is its own closest.
    Bounds bounds() const { return solid().bounds(); }
    Vector3 ClosestPointOnBounds(Vector3 point) const { return bounds().ClosestPoint(point); }
    Vector3 ClosestPoint(Vector3 point) const;

    std::optional<RaycastHit> RayCast(const Ray& ray, float maxDistance); // misses while it is switched off

    // Its shape where it is, and where it would be if its node had that pose.
    Solid solid() const;
    virtual Solid solidAt(Vector3 position, Quaternion rotation) const = 0;
    virtual bool hasLostShape() const { return false; } // what it was made from has been destroyed

    void OnEnable() override;
    void OnDisable() override;

protected:
    void reshaped(); // the next query takes its solid anew
    bool switchedOn() const override { return m_enabled; }
    void letGo() override;

private:
    friend class Physics;
    struct Placed {
        Solid solid; // as the last query saw it
        btDbvtNode* leaf = nullptr;
        std::optional<std::size_t> staleAt; // among those that the next query must place
    };
    NotCopied<Placed> m_placed;
    OwnCopies<PhysicsMaterial> m_own;
    bool m_enabled = true;
};

// A box, a sphere or a capsule around a point of its node.
class CenteredCollider : public Collider {
public:
    Vector3 center() const { return m_center; }
    void setCenter(Vector3 center);

protected:
    Vector3 centerAt(Vector3 position, Quaternion rotation, Vector3 scale) const {
        return position + rotation * scaled(m_center, scale);
    }

private:
    Vector3 m_center;
};

} // namespace OmbraEngine
