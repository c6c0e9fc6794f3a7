#pragma once

#include "engine/EngineObject.h"

namespace OmbraEngine {

class RectTransform;
class UIListener;

// What is attached to a scene node and makes it something. Its life: Awake once, as soon as the node is
// active for the first time (inside AddComponent when it already is); then OnEnable and OnDisable in turns,
// as the component and its node are switched on and off; OnDestroy at the end, if there was an Awake.
class Component : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    SceneNode* sceneNode() const; // both throw on a component that belongs to no node
    Transform* transform() const;
    RectTransform* rectTransform() const;                    // null while the node has a plain transform
    const std::optional<std::string>& name() const override; // the node's
    void setName(std::optional<std::string> name) override;

    bool isActiveAndEnabled() const { return m_live; }

    virtual void Awake() {}
    virtual void OnEnable() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

    Component() = default;
    Component(const Component&) = default;
    Component& operator=(const Component& other) {
        EngineObject::operator=(other);
        return *this;
    }

protected:
    virtual bool needsRectangle() const { return false; } // then its node gets a RectTransform
    virtual bool switchedOn() const { return true; }
    virtual void setLive(bool live); // calls OnEnable or OnDisable
    void refresh();                  // brings it into the state that its node and its own switch ask for
    bool loadedAndActive() const override;
    virtual void sayFarewell(); // the last callbacks
    virtual void letGo() {}     // of its assets, as a shell: a script that holds one keeps nothing in use
    bool hasLeft() const { return m_gone; }

private:
    friend class EngineObject;
    friend class SceneNode;
    friend class UIListener;

    void die() final;
    void becomeShell(); // by itself, or with its node

    SceneNode* m_node = nullptr;
    UIListener* m_listener = nullptr; // itself, if it is one
    bool m_awake = false;
    bool m_live = false;
    bool m_gone = false; // has its last callbacks, or had them
};

// A component that can be switched off.
class Behaviour : public Component {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    bool enabled() const;
    void setEnabled(bool enabled);

protected:
    bool switchedOn() const override { return m_enabled; }

private:
    bool m_enabled = true;
};

} // namespace OmbraEngine
