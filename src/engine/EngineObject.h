#pragma once

#include "util/math/Math.h"
#include "util/object/TypeInfo.h"
#include "util/object/Weak.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace OmbraEngine {

class SceneNode;
class Transform;

// The root of scene nodes, components and assets: a name, an id, and a life that ends when it is destroyed.
// What is left then is a shell that equals null; asking it for anything throws.
class EngineObject : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum HideFlags {
        HideInHierarchy = 1,
        HideInInspector = 2,
        DontSaveInEditor = 4,
        NotEditable = 8,
        DontSaveInBuild = 16,
        DontUnloadUnusedAsset = 32,
        DontSave = 52,
        HideAndDontSave = 61
    };

    virtual const std::optional<std::string>& name() const;
    virtual void setName(std::optional<std::string> name);
    int hideFlags() const;
    void setHideFlags(int flags);
    std::int32_t GetInstanceID() const { return m_id; } // unique among all objects of the process
    std::string ToString() const override;              // "name (type)"
    bool Equals(const Object* other) const override {   // null and all that was destroyed are one
        return other == this || (destroyed() && isNull(other));
    }

    // Destroys the object, a node with its whole branch: at the end of the frame (of the first one after
    // `delay` seconds of game time), or at once. Until then it can be used and found. Null does nothing. A
    // loaded asset, which others may use, is destroyed only when the caller says so.
    static void Destroy(EngineObject* object, float delay = 0);
    static void DestroyImmediate(EngineObject* object, bool allowDestroyingAssets = false);

    static void DontDestroyOnLoad(EngineObject* object); // its root survives when scenes are unloaded

    // Clones an object; a node, or the node of a component, with its whole branch. References inside the
    // branch lead to the clone. Under a parent the clone keeps the original's world pose, or has its local
    // one there.
    static EngineObject* Instantiate(EngineObject* original);
    static EngineObject* Instantiate(EngineObject* original, Vector3 position, Quaternion rotation);
    static EngineObject* Instantiate(EngineObject* original, Transform* parent, bool instantiateInWorldSpace);

    // What is loaded and active; the last one also gives what is inactive, templates and assets.
    static EngineObject* FindObjectOfType(const TypeInfo* type);
    static std::vector<EngineObject*> FindObjectsOfType(const TypeInfo* type);
    static std::vector<EngineObject*> FindObjectsOfTypeAll(const TypeInfo* type);

    virtual void OnLoaded() {} // saved data has filled its fields, and those of all that came with it

    EngineObject();
    EngineObject(const EngineObject& other);
    EngineObject& operator=(const EngineObject& other);
    ~EngineObject() override;

protected:
    void checkAlive() const {
        if (destroyed()) throwDestroyed();
    }
    virtual bool loadedAndActive() const { return !destroyed(); }
    virtual void die() { markDestroyed(); } // tells those concerned, and turns into a shell

private:
    friend class Resources;

    static SceneNode* nodeOf(EngineObject* object); // itself, or a component's; null for an asset
    using Place = std::function<void(Transform& copy, const Transform& original)>;
    static EngineObject* clone(EngineObject* original, Transform* parent, const Place& place);
    [[noreturn]] void throwDestroyed() const;

    std::int32_t m_id;
    int m_hideFlags = 0;
    bool m_isAsset = false;
    std::optional<std::string> m_name;
};

} // namespace OmbraEngine
