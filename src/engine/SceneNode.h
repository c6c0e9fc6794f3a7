#pragma once

#include "engine/Scene.h"
#include "engine/Transform.h"

#include <span>

namespace OmbraEngine {

enum class SendMessageOptions { RequireReceiver, DontRequireReceiver };

// The basic object of a scene: a name, a place (its transform), and the components that make it something.
class SceneNode final : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static SceneNode* Create(std::optional<std::string> name = {},
                             Transform* parent = nullptr); // in the active scene
    static Ref<SceneNode>
    CreateTemplate(std::optional<std::string> name = {}); // in no scene: asleep, to be cloned

    // Nodes of loaded scenes, if they are active: by name or path at any depth, or by a path from a root
    // ("/a/b").
    static SceneNode* Find(std::string_view nameOrPath);
    static SceneNode* FindWithTag(std::string_view tag);
    static std::vector<SceneNode*> FindSceneNodesWithTag(std::string_view tag);

    Transform* transform() const;
    SceneNode* parent() const { return transform()->parentNode(); } // null for a root
    Scene scene() const;
    // It was made elsewhere and hung into the branch later, as a rider on his mount. Who ends or lends a
    // branch leaves the guests in it alone.
    bool isGuestOf(const SceneNode& branch) const;

    bool activeSelf() const; // its own switch
    void SetActive(bool active);
    bool activeInHierarchy() const;          // its own and all those above it, in a scene
    bool isDying() const { return m_dying; } // its branch has its last callbacks, and ends with them
    bool isStatic() const;
    void setStatic(bool isStatic);
    bool isPartOfStaticBatch() const;
    void setPartOfStaticBatch(bool isPart);
    int layer() const;
    void setLayer(int layer);
    const std::string& tag() const;
    void setTag(std::string tag);
    bool CompareTag(std::string_view other) const { return tag() == other; }

    // Components. A type also finds what derives from it, and an interface all that offers it. The searches
    // below and above start at the node itself; inactive nodes are passed over unless asked for. Of
    // transforms only a RectTransform can be added: it replaces the plain one, which becomes a shell.
    Component* AddComponent(TypeInfo& type);
    Component* GetComponent(const TypeInfo& type) const;
    Component* GetComponentInChildren(const TypeInfo& type, bool includeInactive = false) const;
    Component* GetComponentInParent(const TypeInfo& type, bool includeInactive = false) const;
    std::vector<Component*> GetComponents(const TypeInfo& type) const;
    std::vector<Component*> GetComponentsInChildren(const TypeInfo& type, bool includeInactive = false) const;
    std::vector<Component*> GetComponentsInParent(const TypeInfo& type, bool includeInactive = false) const;
    const std::vector<Ref<Component>>& components() const { return m_components; }

    // The same for a class or an interface, which needs no TypeInfo here.
    template <class T> T* AddComponent() { return static_cast<T*>(AddComponent(T::Type)); }
    template <class T> T* getOrAddComponent() {
        T* present = GetComponent<T>();
        return present ? present : AddComponent<T>();
    }
    template <class T> T* GetComponent() const {
        checkAlive();
        for (const Ref<Component>& component : m_components)
            if (T* found = as<T>(component.get())) return found;
        return nullptr;
    }
    template <class T> T* GetComponentInChildren(bool includeInactive = false) const {
        for (const SceneNode* node : branch(includeInactive))
            if (T* found = node->GetComponent<T>()) return found;
        return nullptr;
    }
    template <class T> T* GetComponentInParent(bool includeInactive = false) const {
        for (const SceneNode* node = this; node; node = node->parent())
            if (T* found = includeInactive || node->activeInHierarchy() ? node->GetComponent<T>() : nullptr)
                return found;
        return nullptr;
    }
    template <class T> std::vector<T*> GetComponents() const {
        std::vector<T*> found;
        collect(found);
        return found;
    }
    template <class T> std::vector<T*> GetComponentsInChildren(bool includeInactive = false) const {
        std::vector<T*> found;
        for (const SceneNode* node : branch(includeInactive)) node->collect(found);
        return found;
    }
    template <class T> std::vector<T*> GetComponentsInParent(bool includeInactive = false) const {
        std::vector<T*> found;
        for (const SceneNode* node = this; node; node = node->parent())
            if (includeInactive || node->activeInHierarchy()) node->collect(found);
        return found;
    }

    // Calls the method of that name on every script component that has one.
    void SendMessage(std::string_view method, Object* value = nullptr,
                     SendMessageOptions options = SendMessageOptions::RequireReceiver);

    // This node and all below it, each before its children.
    std::vector<SceneNode*> branch(bool includeInactive = true) const;

    // For whoever lends the clones of a template again and again. `wokenClone` is one that has woken outside
    // of any scene, and an inactive clone that has been in use can be made like it once more: then it also
    // loses its routines, and the components that it has got since. False if it lacks a part.
    Ref<SceneNode> wokenClone() const;
    bool becomeLike(const SceneNode& wokenClone);

    ~SceneNode() override;
    SceneNode(const SceneNode&) = delete;
    SceneNode& operator=(const SceneNode& other); // what a clone takes over, without components and children

protected:
    bool loadedAndActive() const override { return activeInHierarchy(); }
    void die() override; // with its branch

private:
    friend class Component;
    friend class EngineObject;
    friend class SceneManager;
    friend class Transform;
    struct Cloning;

    SceneNode() = default;
    static SceneNode* findActive(SceneNode& node, std::string_view path);
    template <class T> void collect(std::vector<T*>& found) const {
        checkAlive();
        for (const Ref<Component>& component : m_components)
            if (T* one = as<T>(component.get())) found.push_back(one);
    }
    void add(Ref<Component> component);
    void getRectangle();
    void bornBelow(Transform* parent);
    void setScene(Scene scene); // with its branch
    void refresh();             // after a change of its own switch, its parent or its scene
    void checkOpen() const;     // nothing is added to a node that is being destroyed
    void checkTakes(const SceneNode* branch = nullptr) const; // as a child; null: a new node

    std::vector<Ref<Component>> m_components; // the transform is the first
    Transform* m_transform = nullptr;
    Weak<SceneNode> m_madeBelow; // its first parent
    Scene m_scene;
    std::string m_tag = "Untagged";
    int m_layer = 0;
    bool m_static = false;
    bool m_batched = false;
    bool m_active = true;
    bool m_activeInHierarchy = false;
    bool m_dying = false;
};

} // namespace OmbraEngine
