#pragma once

#include "engine/Component.h"

namespace OmbraEngine {

enum class Space { World, Self };

// Where a node is: its pose relative to its parent, and its place among the other nodes. The pose in the
// world is derived from it. A node's transform owns the nodes below it.
class Transform : public Component {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // Relative to the parent.
    Vector3 localPosition() const { return pose().position; }
    void setLocalPosition(Vector3 position);
    Quaternion localRotation() const { return pose().rotation; }
    void setLocalRotation(Quaternion rotation);
    Vector3 localEulerAngles() const { return localRotation().eulerAngles(); }
    void setLocalEulerAngles(Vector3 degrees) { setLocalRotation(Quaternion::Euler(degrees)); }
    Vector3 localScale() const { return pose().scale; }
    void setLocalScale(Vector3 scale);

    // In the world.
    Vector3 position() const;
    void setPosition(Vector3 position);
    Quaternion rotation() const;
    void setRotation(Quaternion rotation);
    void SetPositionAndRotation(Vector3 position, Quaternion rotation);
    Vector3 eulerAngles() const { return rotation().eulerAngles(); }
    void setEulerAngles(Vector3 degrees) { setRotation(Quaternion::Euler(degrees)); }
    Vector3 lossyScale() const; // of the node's own axes
    Vector3 forward() const { return rotation() * Vector3::forward(); }
    void setForward(Vector3 direction) { setRotation(Quaternion::LookRotation(direction, Vector3::up())); }
    Vector3 up() const { return rotation() * Vector3::up(); }
    void setUp(Vector3 direction) { setRotation(Quaternion::FromToRotation(Vector3::up(), direction)); }
    Vector3 right() const { return rotation() * Vector3::right(); }
    void setRight(Vector3 direction) { setRotation(Quaternion::FromToRotation(Vector3::right(), direction)); }
    Matrix4x4 localToWorldMatrix() const;
    Matrix4x4 worldToLocalMatrix() const { return localToWorldMatrix().inverse(); }

    // Set by every change of the pose in the world, until somebody clears it.
    bool hasChanged() const;
    void setHasChanged(bool changed);

    // For whoever keeps something of his own in step with the poses of some nodes. A watched transform moves
    // when it changes, or one above it; the others cost nothing.
    void addMoveWatcher();
    void removeMoveWatcher();
    static std::vector<Transform*> takeMoved(); // the watched ones that moved since the last call, each once

    RectTransform* asRect() const { return m_asRect; } // null for a plain transform

    void Translate(Vector3 translation, Space space);
    void Rotate(Vector3 eulerAngles, Space space);
    void RotateAround(Vector3 point, Vector3 axis, float degrees);
    void LookAt(Vector3 target, Vector3 worldUp);

    Vector3 TransformPoint(Vector3 local) const { return localToWorldMatrix().MultiplyPoint3x4(local); }
    Vector3 InverseTransformPoint(Vector3 world) const {
        return worldToLocalMatrix().MultiplyPoint3x4(world);
    }
    Vector3 TransformDirection(Vector3 local) const { return rotation() * local; }
    Vector3 InverseTransformDirection(Vector3 world) const { return rotation().inverse() * world; }

    // The tree. A node cannot be put below itself; null makes it a root.
    Transform* parent() const;
    void setParent(Transform* parent) { SetParent(parent, true); }
    void SetParent(Transform* parent, bool worldPositionStays);
    Transform* root() const;
    bool IsChildOf(const Transform* ancestor) const; // a node counts as its own child
    int childCount() const;
    Transform* GetChild(int index) const;
    const std::vector<Ref<SceneNode>>& children() const { return m_children; }
    void DetachChildren();
    // "a/b": each part names a direct child, active or not. An empty path is the node itself.
    Transform* Find(std::string_view path) const;
    int GetSiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling();

    Transform();
    Transform(const Transform&) = delete;
    Transform& operator=(const Transform& other); // the pose alone

private:
    friend class EngineObject;
    friend class RectTransform;
    friend class SceneManager;
    friend class SceneNode;
    friend class UIListener;

    struct Pose {
        Vector3 position{0, 0, 0};
        Quaternion rotation = Quaternion::identity();
        Vector3 scale{1, 1, 1};
    };
    const Pose& pose() const {
        checkAlive();
        return m_pose;
    }
    Pose& change();
    std::vector<Ref<SceneNode>>* siblings() const; // null for the root of a template
    void leaveSiblings();
    static void checkCanGoBelow(const SceneNode& node, const Transform& parent);
    void moveBelow(Transform* parent, bool worldPositionStays);
    void takeOver(Transform& old); // its pose and its place in the tree
    void markAbove();              // that there are listeners or watchers in this branch
    void listAsMoved();
    void collectMoved(std::vector<Transform*>& moved);

    // First all rectangles follow, then their nodes are told: no listener sees a branch that is half done.
    using Resized = std::vector<SceneNode*>;
    void followParent(Resized& resized);
    static void tellResized(const Resized& resized);
    static void tellChildrenChanged(const SceneNode* parent);
    SceneNode* parentNode() const { return m_parent ? m_parent->sceneNode() : nullptr; }

    Pose m_pose;
    Transform* m_parent = nullptr;
    std::vector<Ref<SceneNode>> m_children;
    std::uint64_t m_changedAt, m_clearedAt = 0; // moments, counted in changes of any transform
    RectTransform* m_asRect = nullptr;
    int m_watchers = 0;
    bool m_hasWatchers = false, m_hasListeners = false; // on its node or below; it may be that they have gone
    bool m_listed = false;                              // as moved
};

} // namespace OmbraEngine
