/*
 * Keeps each pose relative to the parent and works out world poses by walking up the parents on
 * each call, with nothing cached. The setters write through change(), which stamps the transform
 * from one counter shared by all, so comparing stamps up the chain tells whether a world pose has
 * changed. Flags for watchers and listeners are passed upwards, which lets whole branches without
 * them be skipped. A move to another parent first completes the links, rectangles and pose, and
 * only then tells the listeners, because they may change the tree again.
 */
#include "engine/Transform.h"

#include "engine/Engine.h"
#include "engine/RectTransform.h"
#include "engine/SceneNode.h"
#include "engine/UIListener.h"
#include "util/math/Stored.h"
#include "util/object/ReleaseLater.h"

#include <algorithm>

namespace OmbraEngine {

constinit TypeInfo Transform::Type{describe<Transform, Component>("OmbraEngine.Transform")};

std::span<const Field> Transform::fields() {
    static constexpr Field all[]{
        stored<&Transform::localPosition, &Transform::setLocalPosition>("localPosition"),
        stored<&Transform::localRotation, &Transform::setLocalRotation>("localRotation"),
        stored<&Transform::localEulerAngles, &Transform::setLocalEulerAngles>("localEulerAngles"),
        stored<&Transform::localScale, &Transform::setLocalScale>("localScale"),
    };
    return all;
}

namespace {

std::uint64_t changes = 0; // of all transforms
// Weak, because a listed transform may be gone before takeMoved() gets to it.
std::vector<Weak<Transform>> movedBranches;

// An axis divided by 0 becomes 0, so a parent that is flattened on one axis doesn't leave infinity
// or NaN in a scale.
Vector3 divided(Vector3 a, Vector3 b) {
    return eachAxis(a, b, [](float x, float by) { return by == 0 ? 0 : x / by; });
}

} // namespace

// The first stamp is 1 and m_clearedAt starts at 0, so a new transform counts as changed.
Transform::Transform() : m_changedAt(++changes) {}

Transform& Transform::operator=(const Transform& other) {
    Component::operator=(other);
    change() = other.m_pose;
    return *this;
}

// Does the bookkeeping and returns the pose for the caller to write to. A transform is listed
// once, however often it changes before the next takeMoved(). If there are listeners in this
// branch, the rectangles above get the same stamp, by which they can tell that something below
// them changed.
Transform::Pose& Transform::change() {
    checkAlive();
    m_changedAt = ++changes;
    if (m_hasWatchers && !m_listed) listAsMoved();
    if (m_hasListeners)
        for (const Transform* above = m_parent; above; above = above->m_parent)
            if (above->m_asRect) above->m_asRect->m_changedBelowAt = m_changedAt;
    return m_pose;
}

void Transform::setLocalPosition(Vector3 position) {
    change().position = position;
    if (m_asRect) m_asRect->takeLocalPosition();
}

void Transform::setLocalRotation(Quaternion rotation) { change().rotation = rotation.normalized(); }
void Transform::setLocalScale(Vector3 scale) { change().scale = scale; }

Vector3 Transform::position() const {
    Vector3 point = pose().position;
    // Each step takes the point from one parent's space into the next: a child at x = 1 below a
    // parent at x = 10 with scale 2 comes out at 10 + 2 * 1 = 12.
    for (const Transform* above = m_parent; above; above = above->m_parent)
        point = above->m_pose.position + above->m_pose.rotation * scaled(above->m_pose.scale, point);
    return point;
}

void Transform::setPosition(Vector3 position) {
    setLocalPosition(m_parent ? m_parent->InverseTransformPoint(position) : position);
}

Quaternion Transform::rotation() const {
    Quaternion rotation = pose().rotation;
    // The parent's turn goes on the left, since it applies after the child's.
    for (const Transform* above = m_parent; above; above = above->m_parent)
        rotation = above->m_pose.rotation * rotation;
    return rotation;
}

void Transform::setRotation(Quaternion rotation) {
    setLocalRotation(m_parent ? m_parent->rotation().inverse() * rotation : rotation);
}

void Transform::SetPositionAndRotation(Vector3 position, Quaternion rotation) {
    setPosition(position);
    setRotation(rotation);
}

Vector3 Transform::lossyScale() const {
    const Matrix4x4 matrix = localToWorldMatrix();
    const Quaternion turn = rotation();
    // The length of an axis in the world is its scale. The sign comes from comparing it with the
    // same axis merely rotated: a scale of -2 on x sends (1, 0, 0) to (-2, 0, 0), which points
    // against the rotated axis and so gives -2.
    const auto along = [&](Vector3 axis) { // below 0 when it is mirrored
        const Vector3 inWorld = matrix.MultiplyVector(axis);
        return std::copysign(inWorld.length(), dot(turn * axis, inWorld));
    };
    return {along(Vector3::right()), along(Vector3::up()), along(Vector3::forward())};
}

Matrix4x4 Transform::localToWorldMatrix() const {
    Matrix4x4 matrix = Matrix4x4::TRS(pose().position, m_pose.rotation, m_pose.scale);
    for (const Transform* above = m_parent; above; above = above->m_parent)
        matrix = Matrix4x4::TRS(above->m_pose.position, above->m_pose.rotation, above->m_pose.scale) * matrix;
    return matrix;
}

bool Transform::hasChanged() const {
    checkAlive();
    // A change further up moves this node in the world as well, so the stamps of the whole chain
    // count.
    for (const Transform* at = this; at; at = at->m_parent)
        if (at->m_changedAt > m_clearedAt) return true;
    return false;
}

void Transform::setHasChanged(bool changed) {
    checkAlive();
    // 0 lies below every stamp, so everything counts as changed. The current count makes all
    // changes so far old, those of the parents included.
    m_clearedAt = changed ? 0 : changes;
}

void Transform::Translate(Vector3 translation, Space space) {
    setPosition(position() + (space == Space::Self ? rotation() * translation : translation));
}

void Transform::Rotate(Vector3 eulerAngles, Space space) {
    const Quaternion turn = Quaternion::Euler(eulerAngles);
    // On the right the turn is about the node's own axes, on the left about those of the world.
    if (space == Space::Self)
        setLocalRotation(localRotation() * turn);
    else
        setRotation(turn * rotation());
}

void Transform::RotateAround(Vector3 point, Vector3 axis, float degrees) {
    const Quaternion turn = Quaternion::AngleAxis(degrees, axis);
    SetPositionAndRotation(point + turn * (position() - point), turn * rotation());
}

void Transform::LookAt(Vector3 target, Vector3 worldUp) {
    const Vector3 direction = target - position();
    // A target at the node's own position gives no direction, and the rotation stays as it is.
    if (dot(direction, direction) > 0) setRotation(Quaternion::LookRotation(direction, worldUp));
}

// ---- Watching

void Transform::addMoveWatcher() {
    checkAlive();
    ++m_watchers;
    m_hasWatchers = true;
    markAbove();
}

void Transform::removeMoveWatcher() {
    // m_hasWatchers stays set here, since nodes below may still be watched; collectMoved() works
    // it out anew.
    if (m_watchers > 0) --m_watchers;
}

void Transform::listAsMoved() {
    // When the list is full, the entries of destroyed transforms go and room is made for twice the
    // rest, so this sweep stays rare.
    if (movedBranches.size() == movedBranches.capacity()) { // it may be that nobody ever takes them
        std::erase_if(movedBranches, [](const Weak<Transform>& entry) { return !entry; });
        movedBranches.reserve(2 * movedBranches.size());
    }
    movedBranches.emplace_back(this);
    m_listed = true;
}

std::vector<Transform*> Transform::takeMoved() {
    std::vector<Transform*> moved;
    for (const Weak<Transform>& entry : movedBranches) {
        // Collecting a branch takes its transforms off the list, so their own entries are skipped
        // later. If a parent and its child are both listed and the child's entry comes first, the
        // climb below finds the parent, and one walk from there covers both.
        if (!entry || !entry->m_listed) continue;
        Transform* topmost = entry.get();
        for (Transform* above = topmost->m_parent; above; above = above->m_parent)
            if (above->m_listed) topmost = above;
        topmost->collectMoved(moved);
    }
    movedBranches.clear();
    return moved;
}

void Transform::collectMoved(std::vector<Transform*>& moved) {
    m_listed = false;
    // Starts from the node's own count and adds what the children report after their turn, so
    // flags left by removed watchers disappear.
    m_hasWatchers = m_watchers > 0;
    if (m_hasWatchers) moved.push_back(this);
    for (const Ref<SceneNode>& node : m_children) {
        Transform& child = *node->m_transform;
        if (child.m_hasWatchers) child.collectMoved(moved);
        m_hasWatchers |= child.m_hasWatchers;
    }
}

// ---- What rectangles and their listeners must learn

void Transform::markAbove() {
    // Flags are only ever added on the way up. The former parents of a moved node may keep theirs,
    // which costs a needless look but misses nothing.
    if (!m_hasListeners && !m_hasWatchers) return;
    for (Transform* above = m_parent; above; above = above->m_parent) {
        above->m_hasListeners |= m_hasListeners;
        above->m_hasWatchers |= m_hasWatchers;
    }
}

void Transform::followParent(Resized& resized) {
    if (m_asRect) m_asRect->follow(resized);
}

void Transform::tellResized(const Resized& resized) {
    for (const SceneNode* node : resized) UIListener::tellNode(*node, &UIListener::onSizeChanged);
}

void Transform::tellChildrenChanged(const SceneNode* parent) {
    if (parent) UIListener::tellNode(*parent, &UIListener::onChildrenChanged);
}

// ---- The tree

void Transform::takeOver(Transform& old) {
    // Links and flags come before the pose, since the assignment at the end runs change(), which
    // goes by them. The children point to their parent directly and must be turned to the new one.
    m_parent = std::exchange(old.m_parent, nullptr);
    m_children = std::exchange(old.m_children, {});
    for (const Ref<SceneNode>& child : m_children) child->m_transform->m_parent = this;
    m_watchers = old.m_watchers;
    m_hasWatchers = old.m_hasWatchers;
    m_hasListeners = old.m_hasListeners;
    *this = old;
}

Transform* Transform::parent() const {
    checkAlive();
    return m_parent;
}

Transform* Transform::root() const {
    const Transform* at = this;
    while (Transform* above = at->parent()) at = above;
    return const_cast<Transform*>(at);
}

bool Transform::IsChildOf(const Transform* ancestor) const {
    checkAlive();
    for (const Transform* at = this; at; at = at->m_parent)
        if (at == ancestor) return true;
    return false;
}

int Transform::childCount() const {
    checkAlive();
    return static_cast<int>(m_children.size());
}

Transform* Transform::GetChild(int index) const {
    if (index < 0 || index >= childCount())
        throw ArgumentOutOfRangeException("index", "there is no such child");
    return m_children[static_cast<std::size_t>(index)]->transform();
}

std::vector<Ref<SceneNode>>* Transform::siblings() const {
    if (m_parent) return &m_parent->m_children;
    return Engine::current().scenes.rootsOf(sceneNode()->m_scene);
}

// Searched from the back, since whole lists are taken apart from there.
void Transform::leaveSiblings() {
    auto* all = siblings();
    if (!all) return;
    const auto found = std::find(all->rbegin(), all->rend(), sceneNode());
    // The base of a reverse iterator lies one past the element it stands for, hence the step back.
    if (found != all->rend()) all->erase(std::prev(found.base()));
}

void Transform::SetParent(Transform* parent, bool worldPositionStays) {
    checkAlive();
    if (isNull(parent)) parent = nullptr;
    if (parent == m_parent) return;
    // Checked before any listener hears of the move, so a refused one goes unannounced.
    if (parent) checkCanGoBelow(*sceneNode(), *parent);

    // Held, so that the node outlasts whatever the listeners do.
    const Ref<SceneNode> node = sceneNode();
    if (m_hasListeners) {
        const SceneNode* to = parent ? parent->sceneNode() : nullptr;
        UIListener::tellBranch(*node, &UIListener::onBeforeParentChanged);
        if (node->destroyed()) return;
        // Fetched again through its node, as a listener may have let another transform take over;
        // the node's own is fetched again below for the same reason.
        parent = to ? to->transform() : nullptr;
        if (parent) checkCanGoBelow(*node, *parent); // a listener may have changed the tree
    }
    node->m_transform->moveBelow(parent, worldPositionStays);
}

void Transform::checkCanGoBelow(const SceneNode& node, const Transform& parent) {
    // IsChildOf() counts the node itself, so this also refuses a node as its own parent.
    if (parent.IsChildOf(node.m_transform))
        throw InvalidOperationException("a node can't be put below itself");
    parent.sceneNode()->checkTakes(&node);
}

void Transform::moveBelow(Transform* parent, bool worldPositionStays) {
    // Read while the old parents still apply.
    const Vector3 worldPosition = position(), worldScale = lossyScale();
    const Quaternion worldRotation = rotation();

    // The old list may hold the last reference, so the node is held until it is in the new one.
    const Ref<SceneNode> node = sceneNode();
    const SceneNode* from = parentNode();
    // Must come before m_parent changes, which is what siblings() finds the list by.
    leaveSiblings();
    m_parent = parent;
    if (auto* to = siblings())
        to->push_back(node);
    else
        releaseLater(node); // a part of a template is now on its own, until somebody holds it
    // Only now, so that the rectangles above the new place are the ones stamped.
    change();
    markAbove();
    Resized resized;
    followParent(resized);

    if (worldPositionStays) {
        SetPositionAndRotation(worldPosition, worldRotation);
        // With a scale of 1, lossyScale() gives what the new parents contribute. A world scale of
        // 6 below a parent of 2 thus becomes 3.
        m_pose.scale = Vector3::one();
        m_pose.scale = divided(worldScale, lossyScale());
    }
    const SceneNode* to = parentNode();
    // A node that becomes a root stays in the scene it was in.
    if (to) node->setScene(to->m_scene);
    node->refresh();

    UIListener::tellBranch(*node, &UIListener::onParentChanged);
    tellResized(resized);
    tellChildrenChanged(from);
    tellChildrenChanged(to);
}

void Transform::DetachChildren() {
    // Goes through a copy, since each SetParent() takes a child out of m_children. The test skips
    // children that a listener has meanwhile moved elsewhere.
    for (const Ref<SceneNode>& child : std::vector(m_children))
        if (child->m_transform->m_parent == this) child->m_transform->SetParent(nullptr, true);
}

Transform* Transform::Find(std::string_view path) const {
    checkAlive();
    // A view without data counts as null, unlike an empty path.
    if (!path.data()) throw ArgumentNullException("path");
    if (path.empty()) return const_cast<Transform*>(this);
    const std::size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (const Ref<SceneNode>& child : m_children) {
        if (child->name().value_or("") != first) continue;
        if (slash == path.npos) return child->transform();
        // Siblings may share a name: if the rest of the path isn't below this one, the next is
        // tried. For "a/" the rest is empty, which gives the child itself.
        if (Transform* found = child->transform()->Find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

int Transform::GetSiblingIndex() const {
    checkAlive();
    const auto* all = siblings();
    if (!all) return 0;
    return static_cast<int>(std::find(all->begin(), all->end(), sceneNode()) - all->begin());
}

void Transform::SetSiblingIndex(int index) {
    auto* all = siblings();
    if (!all) return;
    const Ref<SceneNode> node = sceneNode();
    leaveSiblings();
    // Clamped to the list without the node: of three siblings two remain, so 2 or more puts it
    // last.
    all->insert(all->begin() + std::clamp(index, 0, static_cast<int>(all->size())), node);

    // Gathered before the first notice, so a listener that moves nodes doesn't alter who is told.
    std::vector<const SceneNode*> above;
    if (m_hasListeners)
        for (const Transform* at = m_parent; at; at = at->m_parent) above.push_back(at->sceneNode());
    tellChildrenChanged(parentNode());
    for (const SceneNode* each : above) UIListener::tellNode(*each, &UIListener::onOrderChanged);
}

void Transform::SetAsLastSibling() { SetSiblingIndex(std::numeric_limits<int>::max()); }

} // namespace OmbraEngine
