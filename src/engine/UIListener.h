#pragma once

namespace OmbraEngine {

class Component;
class SceneNode;

// What a component of the user interface hears about its surroundings. It derives from this, and overrides
// what concerns it. Only those that are active and enabled are told: whoever remembers something of its
// surroundings looks again in OnEnable.
class UIListener {
public:
    virtual void onSizeChanged() {}         // its rectangle has another size or pivot
    virtual void onBeforeParentChanged() {} // its node, or one above it, is about to get another parent
    virtual void onParentChanged() {}       // and has got it
    virtual void onChildrenChanged() {}     // a child with a rectangle came, went, was switched or reordered
    virtual void onOrderChanged() {}  // somewhere below, a listener has another place among its siblings
    virtual void onCanvasChanged() {} // a canvas on or above its node came, went, or overrides the sorting
    virtual void onCanvasScaleChanged() {} // its root canvas has another number of pixels for each unit
    virtual void onCanvasGroupChanged() {} // a canvas group on or above its node came, went or changed
    virtual void onAnimated() {}           // an animation wrote to its fields
    virtual void onAnimationEnabled() {}   // the Animation on its node can play from now on

    // Telling them: tellNode(node, &UIListener::onSizeChanged). What one of them throws is logged.
    using Notice = void (UIListener::*)();
    static void tell(Component& component, Notice notice); // nothing, if it is no listener
    static void tellNode(const SceneNode& node, Notice notice);
    static void tellBranch(const SceneNode& node, Notice notice); // each node before its children

protected:
    ~UIListener() = default;
};

} // namespace OmbraEngine
