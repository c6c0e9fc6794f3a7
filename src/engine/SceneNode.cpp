/*
 * Builds, searches, clones and destroys the tree of nodes. A node owns its components, with the
 * transform in front, and the transform's m_children own the nodes below. A new node or clone is
 * put together asleep and given a parent and a scene; then refresh works out which nodes are
 * active and tells their components. Cloning pairs originals with copies, both for fresh clones
 * and for used ones that becomeLike resets. die runs the last callbacks before it takes a branch
 * apart, and releaseLater keeps what is let go for whoever may still be calling it.
 */
#include "engine/SceneNode.h"

#include "engine/Engine.h"
#include "engine/RectTransform.h"
#include "engine/UIListener.h"
#include "util/object/Field.h"
#include "util/object/Message.h"
#include "util/object/ReleaseLater.h"

#include <algorithm>

namespace OmbraEngine {

constexpr Message nodeMessages[]{message<&SceneNode::SetActive>("SetActive")};
constinit TypeInfo SceneNode::Type{describe<SceneNode, EngineObject>("OmbraEngine.SceneNode", nodeMessages)};

std::span<const Field> SceneNode::fields() {
    static constexpr Field all[]{
        stored<&SceneNode::SetActive>("active"),
        stored<&SceneNode::m_static>("isStatic"),
        stored<&SceneNode::setLayer>("layer"),
        stored<&SceneNode::m_tag>("tag"),
    };
    return all;
}

SceneNode* SceneNode::Create(std::optional<std::string> name, Transform* parent) {
    if (parent) parent->sceneNode()->checkTakes();
    const Ref<SceneNode> node = CreateTemplate(std::move(name));
    node->bornBelow(parent);
    // A node without a parent goes to the active scene. Parent, scene and place among the siblings
    // are set before refresh, whose callbacks may look at them. The list of siblings holds the
    // node once the local reference ends.
    node->m_scene = parent ? parent->sceneNode()->m_scene : Engine::current().scenes.GetActiveScene();
    if (auto* siblings = node->m_transform->siblings()) siblings->push_back(node);
    node->refresh(); // whoever listens for children hears of it when it gets a rectangle
    return node.get();
}

// The transform goes in first: getRectangle counts on it in the front slot, and add needs
// m_transform when a listener comes. Without a valid scene, refresh leaves a template inactive.
Ref<SceneNode> SceneNode::CreateTemplate(std::optional<std::string> name) {
    Ref<SceneNode> node(new SceneNode);
    node->setName(std::move(name));
    node->add(make<Transform>());
    return node;
}

// Only a template ends without having been destroyed. Somebody may still hold parts of it, or be calling one.
SceneNode::~SceneNode() {
    if (destroyed() || !m_transform) return;
    for (const Ref<SceneNode>& child : m_transform->m_children) {
        releaseLater(child);
        // A child that is still held elsewhere would otherwise point at a transform that may be
        // gone.
        child->m_transform->m_parent = nullptr;
    }
    for (const Ref<Component>& component : m_components) {
        releaseLater(component);
        component->becomeShell();
    }
}

// Copies the settings but not the place in the tree: scene, parent, m_madeBelow and
// m_activeInHierarchy stay as they are. m_active changes here without callbacks; in clone, refresh
// follows up on it.
SceneNode& SceneNode::operator=(const SceneNode& other) {
    EngineObject::operator=(other);
    m_tag = other.m_tag;
    m_layer = other.m_layer;
    m_static = other.m_static;
    m_active = other.m_active;
    return *this;
}

// ---- Finding

// Walks down all namesakes: the first one that is active and has the rest of the path wins.
SceneNode* SceneNode::findActive(SceneNode& node, std::string_view path) {
    // For "a/b" slash is 1: this node must be called "a", and its children are tried with "b".
    // Without a slash, substr(0, npos) is the whole path and this node is the result. An inactive
    // node ends the search here, as nothing below it is active.
    const std::size_t slash = path.find('/');
    if (!node.m_activeInHierarchy || node.name().value_or("") != path.substr(0, slash)) return nullptr;
    if (slash == path.npos) return &node;
    for (const Ref<SceneNode>& child : node.m_transform->m_children)
        if (SceneNode* found = findActive(*child, path.substr(slash + 1))) return found;
    return nullptr;
}

SceneNode* SceneNode::Find(std::string_view nameOrPath) {
    const bool fromRoot = nameOrPath.starts_with('/');
    if (fromRoot) nameOrPath.remove_prefix(1);
    if (nameOrPath.empty()) return nullptr; // not the first node without a name
    // "/a/b" starts at the roots alone, whereas "a/b" tries the active nodes of each branch as its
    // first step and so also finds x/a/b. The survivors are searched last.
    for (SceneNode* root : Engine::current().scenes.allRoots()) {
        if (fromRoot) {
            if (SceneNode* found = findActive(*root, nameOrPath)) return found;
            continue;
        }
        for (SceneNode* node : root->branch(false))
            if (SceneNode* found = findActive(*node, nameOrPath)) return found;
    }
    return nullptr;
}

std::vector<SceneNode*> SceneNode::FindSceneNodesWithTag(std::string_view tag) {
    std::vector<SceneNode*> found;
    for (SceneNode* root : Engine::current().scenes.allRoots())
        for (SceneNode* node : root->branch(false))
            if (node->m_tag == tag) found.push_back(node);
    return found;
}

SceneNode* SceneNode::FindWithTag(std::string_view tag) {
    const std::vector<SceneNode*> found = FindSceneNodesWithTag(tag);
    return found.empty() ? nullptr : found.front();
}

// Parents come before their children, an order that die reverses. An inactive node cuts off its
// whole branch, since nothing below it can be active. The result is a copy, so the caller may
// rearrange the tree while walking through it.
std::vector<SceneNode*> SceneNode::branch(bool includeInactive) const {
    checkAlive();
    std::vector<SceneNode*> nodes;
    const auto walk = [&](const auto& self, const SceneNode& node) -> void {
        if (!includeInactive && !node.m_activeInHierarchy) return;
        nodes.push_back(const_cast<SceneNode*>(&node));
        for (const Ref<SceneNode>& child : node.m_transform->m_children) self(self, *child);
    };
    walk(walk, *this);
    return nodes;
}

// ---- Properties

Transform* SceneNode::transform() const {
    checkAlive();
    return m_transform;
}

void SceneNode::bornBelow(Transform* parent) {
    m_transform->m_parent = parent;
    m_madeBelow = parent ? parent->sceneNode() : nullptr;
}

// Follows m_madeBelow, which tells where a node was made, rather than its present parent. A node
// made elsewhere and moved into the branch later is a guest; one made inside it, at whatever
// level, isn't.
bool SceneNode::isGuestOf(const SceneNode& branch) const {
    const SceneNode* node = this;
    while (node && node != &branch) node = node->m_madeBelow.get();
    return !node;
}

Scene SceneNode::scene() const {
    checkAlive();
    return m_scene;
}

bool SceneNode::activeSelf() const {
    checkAlive();
    return m_active;
}

bool SceneNode::activeInHierarchy() const {
    checkAlive();
    return m_activeInHierarchy;
}

void SceneNode::SetActive(bool active) {
    checkAlive();
    if (std::exchange(m_active, active) == active) return;
    // Taken before refresh, whose callbacks may move the node. Without a rectangle, null is passed
    // on.
    const SceneNode* above = m_transform->asRect() ? parent() : nullptr;
    refresh();
    Transform::tellChildrenChanged(above);
}

bool SceneNode::isStatic() const {
    checkAlive();
    return m_static;
}

void SceneNode::setStatic(bool isStatic) {
    checkAlive();
    m_static = isStatic;
}

bool SceneNode::isPartOfStaticBatch() const {
    checkAlive();
    return m_batched;
}

void SceneNode::setPartOfStaticBatch(bool isPart) {
    checkAlive();
    m_batched = isPart;
}

int SceneNode::layer() const {
    checkAlive();
    return m_layer;
}

void SceneNode::setLayer(int layer) {
    checkAlive();
    if (layer < 0 || layer > 31)
        throw ArgumentOutOfRangeException("layer", "a layer is a number from 0 to 31");
    m_layer = layer;
}

const std::string& SceneNode::tag() const {
    checkAlive();
    return m_tag;
}

void SceneNode::setTag(std::string tag) {
    checkAlive();
    m_tag = std::move(tag);
}

void SceneNode::setScene(Scene scene) {
    if (m_scene == scene) return;
    for (SceneNode* node : branch()) node->m_scene = scene;
}

// First every flag, then the callbacks: none of them sees a branch that is half switched.
void SceneNode::refresh() {
    std::vector<Component*> changed;
    const auto walk = [&](const auto& self, SceneNode& node) -> void {
        const Transform* above = node.m_transform->m_parent;
        const bool active =
            node.m_active && (above ? above->sceneNode()->m_activeInHierarchy : node.m_scene.IsValid());
        // An unchanged flag ends the walk, because the flags below depend on it. Under an inactive
        // parent, SetActive(true) thus stops at once and no component is told.
        if (active == node.m_activeInHierarchy) return;
        node.m_activeInHierarchy = active;
        for (const Ref<Component>& component : node.m_components) changed.push_back(component.get());
        for (const Ref<SceneNode>& child : node.m_transform->m_children) self(self, *child);
    };
    walk(walk, *this);
    for (Component* component : changed) component->refresh();
}

// ---- Components

void SceneNode::add(Ref<Component> component) {
    // Refreshing is left to the caller: AddComponent does so right after, while CreateTemplate and
    // shellOf leave the part asleep. A listener needs m_transform, so the transform has to be
    // added before it.
    component->m_node = this;
    if (auto* transform = as<Transform>(component.get()))
        m_transform = transform;
    else if ((component->m_listener = dynamic_cast<UIListener*>(component.get()))) {
        m_transform->m_hasListeners = true;
        m_transform->markAbove();
    }
    m_components.push_back(std::move(component));
}

void SceneNode::getRectangle() {
    if (m_transform->asRect()) return;
    const Ref<RectTransform> rectangle = make<RectTransform>();
    Transform& old = *m_transform;
    rectangle->m_node = this;
    rectangle->takeOver(old);
    // Somebody may still hold the old transform or be calling it, so it is released later and
    // marked destroyed. The new one takes the front slot, which keeps the transform first.
    releaseLater(&old);
    old.m_node = nullptr;
    old.markDestroyed();
    m_components.front() = rectangle;
    m_transform = rectangle.get();

    // A node that was placed stays there. One that wasn't lies in the middle of its parent.
    const Vector3 local = rectangle->localPosition();
    // Only x and y count as having been placed: (3, 0, 0) takes this step, (0, 0, 7) doesn't.
    if (local.x != 0 || local.y != 0) rectangle->takeLocalPosition();
    Transform::Resized resized{this};
    rectangle->follow(resized);
    for (const Ref<SceneNode>& child : rectangle->m_children) child->m_transform->followParent(resized);
    rectangle->refresh();

    const SceneNode* above = parent();
    Transform::tellResized(resized);
    Transform::tellChildrenChanged(above);
}

void SceneNode::checkOpen() const {
    checkAlive();
    if (m_dying) throw InvalidOperationException("nothing can be added to a node that is being destroyed");
}

// Whatever walks through a branch calls itself for each level, and the stack has an end.
void SceneNode::checkTakes(const SceneNode* branch) const {
    checkOpen();
    const auto levelsOf = [](const auto& self, const SceneNode& node) -> int {
        int below = 0;
        for (const Ref<SceneNode>& child : node.m_transform->m_children)
            below = std::max(below, self(self, *child));
        return below + 1;
    };
    // The height of what comes is added to the depth of this node. A branch of 2 levels under a
    // node with 2 ancestors makes 2 + 3 = 5; a single new node counts as 1. Exactly 1000 is
    // allowed, so a node on level 1000 takes nothing more.
    int levels = branch ? levelsOf(levelsOf, *branch) : 1;
    for (const Transform* at = m_transform; at; at = at->m_parent) ++levels;
    if (levels > 1000) throw InvalidOperationException("the tree of nodes would be deeper than 1000 levels");
}

Component* SceneNode::AddComponent(TypeInfo& type) {
    checkOpen();
    // A node has one transform: asking for a rectangle converts it instead of adding a second, and
    // other kinds of transform are refused below.
    if (&type == &RectTransform::Type) {
        getRectangle();
        return m_transform;
    }
    if (!type.is(Component::Type) || type.is(Transform::Type) || !type.create)
        throw ArgumentException(std::string(type.fullName) + " can't be added to a node");
    // It takes an instance to answer needsRectangle, so the component is made first. Until add,
    // this reference holds it, and it goes with the reference if checkOpen throws.
    const Ref<Component> component = static_cast<Component*>(type.create().get());
    if (component->needsRectangle()) {
        getRectangle();
        checkOpen(); // listeners have heard of it
    }
    add(component);
    component->refresh();
    return component.get();
}

std::vector<Component*> SceneNode::GetComponents(const TypeInfo& type) const {
    checkAlive();
    std::vector<Component*> found;
    for (const Ref<Component>& component : m_components)
        if (component->type().is(type)) found.push_back(component.get());
    return found;
}

Component* SceneNode::GetComponent(const TypeInfo& type) const {
    checkAlive();
    for (const Ref<Component>& component : m_components)
        if (component->type().is(type)) return component.get();
    return nullptr;
}

std::vector<Component*> SceneNode::GetComponentsInChildren(const TypeInfo& type, bool includeInactive) const {
    std::vector<Component*> found;
    for (const SceneNode* node : branch(includeInactive))
        for (const Ref<Component>& component : node->m_components)
            if (component->type().is(type)) found.push_back(component.get());
    return found;
}

Component* SceneNode::GetComponentInChildren(const TypeInfo& type, bool includeInactive) const {
    for (const SceneNode* node : branch(includeInactive))
        if (Component* component = node->GetComponent(type)) return component;
    return nullptr;
}

std::vector<Component*> SceneNode::GetComponentsInParent(const TypeInfo& type, bool includeInactive) const {
    std::vector<Component*> found;
    for (const Transform* at = transform(); at; at = at->parent()) {
        // Goes on instead of stopping: an inactive node may have active ones above it.
        if (!includeInactive && !at->sceneNode()->m_activeInHierarchy) continue;
        for (const Ref<Component>& component : at->sceneNode()->m_components)
            if (component->type().is(type)) found.push_back(component.get());
    }
    return found;
}

Component* SceneNode::GetComponentInParent(const TypeInfo& type, bool includeInactive) const {
    const std::vector<Component*> found = GetComponentsInParent(type, includeInactive);
    return found.empty() ? nullptr : found.front();
}

void SceneNode::SendMessage(std::string_view method, Object* value, SendMessageOptions options) {
    bool received = false;
    // Works on a copy of the list, as a handler may add or remove components. For an inactive node
    // the list is cleared instead of returning, so that a required receiver is still reported as
    // lacking.
    std::vector<Component*> receivers = GetComponents(ScriptBehaviour::Type);
    if (!m_activeInHierarchy) receivers.clear();
    for (Component* component : receivers) {
        const Message* message = component->type().message(method);
        if (!message || component->destroyed()) continue;
        received = true;
        // A handler without parameters is called with none, and the value is dropped.
        message->call(*component, {&value, message->parameters.empty() ? 0u : 1u});
    }
    if (!received && options == SendMessageOptions::RequireReceiver)
        Log::error("SendMessage " + std::string(method) + " has no receiver on " + ToString());
}

// ---- Cloning

namespace {
// An object of the same class, to copy the fields into.
Ref<Object> emptyLike(const Object& original) {
    const TypeInfo& type = original.type();
    if (!type.create || !type.copy)
        throw InvalidOperationException(std::string(type.fullName) + " can't be cloned");
    return type.create();
}
} // namespace

// Pairs originals with copies, then copies the fields. The pairs are complete before the first
// field is copied, so a reference to another part of the branch can lead to its copy, even to one
// made later. Callers keep this in a block that ends before Awake, refresh or DestroyImmediate
// run, so that what those set off isn't mixed up with these pairs.
struct SceneNode::Cloning {
    CloneScope scope;
    std::vector<std::pair<Object*, const Object*>> copies;
    std::vector<Ref<Component>> guests; // that a clone has got since

    void add(Object& copy, const Object& original) {
        scope.add(original, copy);
        copies.emplace_back(&copy, &original);
    }

    // Builds the same tree of classes, with their fields still to be copied. Components are added
    // in the original order, so the transform is first again and the indices line up. Nothing
    // wakes, as refresh isn't called.
    Ref<SceneNode> shellOf(const SceneNode& original) {
        Ref<SceneNode> node(new SceneNode);
        add(*node, original);
        for (const Ref<Component>& component : original.m_components) {
            node->add(static_cast<Component*>(emptyLike(*component).get()));
            add(*node->m_components.back(), *component);
        }
        for (const Ref<SceneNode>& child : original.m_transform->m_children) {
            node->m_transform->m_children.push_back(shellOf(*child));
            SceneNode& below = *node->m_transform->m_children.back();
            below.bornBelow(node->m_transform);
            below.m_transform->markAbove();
        }
        return node;
    }

    // Finds out which part of a clone that has been in use is which. Nodes that hang on it by now, as those
    // of another effect do, are passed over. A node that has never been active may lack the components that
    // come with waking.
    bool match(SceneNode& copy, const SceneNode& original) {
        const auto &parts = copy.m_components, &known = original.m_components;
        // With 3 known parts and 5 present, parts 3 and 4 are guests. Fewer than known are
        // accepted if the transform isn't awake; the missing ones are then registered without a
        // copy.
        if (parts.size() < known.size() && copy.m_transform->m_awake) return false;
        for (std::size_t i = known.size(); i < parts.size(); ++i) guests.push_back(parts[i]);
        add(copy, original);
        for (std::size_t i = 0; i < known.size(); ++i) {
            if (i >= parts.size())
                scope.addWithoutCopy(*known[i]);
            else if (&parts[i]->type() == &known[i]->type())
                add(*parts[i], *known[i]);
            else
                return false;
        }
        const auto& children = copy.m_transform->m_children;
        // next moves forward only, so the children must appear in the original order, though
        // others may stand between them. Original a, a, b against a, x, a, b pairs up 0, 2 and 3.
        // When this ends in false, no node has been changed: just the pairs were collected.
        auto next = children.begin();
        for (const Ref<SceneNode>& child : original.m_transform->m_children) {
            const auto isIt = [&](const Ref<SceneNode>& node) {
                return node->name() == child->name() && !node->isGuestOf(copy);
            };
            next = std::find_if(next, children.end(), isIt);
            if (next == children.end() || !match(**next, *child)) return false;
            ++next;
        }
        return true;
    }

    void copyFields() {
        for (const auto& [copy, original] : copies) original->type().copy(*copy, *original);
    }

    // Routines started during the previous use would otherwise go on with fields that have just
    // been reset.
    void stopRoutines() {
        for (const auto& [copy, original] : copies)
            if (auto* script = as<ScriptBehaviour>(copy)) script->StopAllRoutines();
    }
};

Ref<SceneNode> SceneNode::wokenClone() const {
    Ref<SceneNode> clone;
    {
        Cloning cloning;
        clone = cloning.shellOf(*this);
        cloning.copyFields();
    }
    // Awake is called on inactive nodes too, and m_awake is set first, so the part counts as awake
    // whatever Awake sets off. The clone gets no scene and isn't refreshed. Components that Awake
    // adds are part of it from then on, which is why match can expect them.
    const auto wake = [](const auto& self, SceneNode& node) -> void { // by index: it may add parts
        for (std::size_t i = 0; i < node.m_components.size(); ++i) {
            Component& component = *node.m_components[i];
            component.m_awake = true;
            guarded(component.type().fullName, [&] { component.Awake(); });
        }
        for (std::size_t i = 0; i < node.m_transform->m_children.size(); ++i)
            self(self, *node.m_transform->m_children[i]);
    };
    wake(wake, *clone);
    return clone;
}

// When a guest goes, a script may hear of it and change or destroy whatever it likes. So the rest comes
// after.
bool SceneNode::becomeLike(const SceneNode& wokenClone) {
    // Without guests one pass is enough. Otherwise the first pass destroys them and the second
    // matches afresh, as their last callbacks may have changed the tree. Guests found in the
    // second pass go too, but the answer is then false, as it is for a node that is destroyed or
    // active.
    for (int i = 0; i < 2 && !destroyed() && !m_activeInHierarchy; ++i) {
        std::vector<Ref<Component>> guests;
        {
            Cloning cloning;
            if (!cloning.match(*this, wokenClone)) return false;
            if (cloning.guests.empty()) return cloning.copyFields(), cloning.stopRoutines(), true;
            guests.swap(cloning.guests);
        }
        for (const Ref<Component>& guest : guests) DestroyImmediate(guest.get());
    }
    return false;
}

EngineObject* EngineObject::clone(EngineObject* original, Transform* parent, const Place& place) {
    if (isNull(original)) throw ArgumentNullException("original");
    const SceneNode* source = nodeOf(original);
    if (parent) parent->sceneNode()->checkTakes(source);
    if (!source) { // an asset
        const Ref<Object> copy = emptyLike(*original);
        original->type().copy(*copy, *original);
        releaseLater(copy); // until the caller holds it
        return static_cast<EngineObject*>(copy.get());
    }

    Ref<SceneNode> node;
    EngineObject* result;
    {
        SceneNode::Cloning cloning;
        node = cloning.shellOf(*source);
        cloning.copyFields();
        // Cloning a component clones its whole node, and the caller gets the copy of what was
        // passed in. This has to be asked while the pairs exist, so inside the block.
        result = static_cast<EngineObject*>(CloneScope::copyOf(original));
    }
    node->bornBelow(parent);
    node->setScene(parent ? parent->sceneNode()->scene() : Engine::current().scenes.GetActiveScene());
    node->m_transform->markAbove();
    // Gathered but not passed on to listeners: the clone is still asleep.
    Transform::Resized asleep;
    node->m_transform->followParent(asleep);
    // Placed before it joins the siblings and before refresh, so the first callbacks find the
    // clone where it belongs.
    if (place) place(*node->m_transform, *source->m_transform);
    if (auto* siblings = node->m_transform->siblings()) siblings->push_back(node);
    releaseLater(node.get());
    const SceneNode* above = node->parent();
    node->refresh();
    Transform::tellChildrenChanged(above);
    return result;
}

// ---- Destroying

// First the last callbacks, children before their parent; then everything turns into shells.
void SceneNode::die() {
    // A callback that destroys this node again ends up here.
    if (m_dying) return;
    std::vector<SceneNode*> dying = branch();
    // The whole branch is marked before the first callback, so checkOpen refuses additions
    // throughout. With a and c below r, and b below a, the order r, a, b, c is turned into c, b,
    // a, r.
    for (SceneNode* node : dying) node->m_dying = true;
    std::reverse(dying.begin(), dying.end());
    for (SceneNode* node : dying)
        for (std::size_t i = 0; i < node->m_components.size(); ++i) node->m_components[i]->sayFarewell();

    // A callback may have moved some of them elsewhere, or destroyed them along with a node above.
    std::erase_if(dying, [](const SceneNode* node) { return node->destroyed(); });
    const SceneNode* bereft = destroyed() ? nullptr : parent();
    for (SceneNode* node : dying) {
        releaseLater(node);
        // A node whose parent dies too is dropped when the parent's m_children are cleared below.
        // The top of the branch has to leave its siblings here, and so does a node that a callback
        // has moved under a parent that stays.
        const Transform* above = node->m_transform->m_parent;
        if (!above || !above->m_node->m_dying) node->m_transform->leaveSiblings();
    }
    for (SceneNode* node : dying) {
        for (const Ref<Component>& component : node->m_components) {
            releaseLater(component);
            component->becomeShell();
        }
        node->m_transform->m_parent = nullptr;
        node->m_transform->m_children.clear();
        node->m_components.clear();
        node->m_activeInHierarchy = false;
        node->markDestroyed();
    }
    Transform::tellChildrenChanged(bereft);
}

} // namespace OmbraEngine
