#pragma once

#include "engine/SceneNode.h"
#include "ui/UIBehaviour.h"

#include <limits>

namespace OmbraEngine {
class Camera;
}

namespace OmbraEngine::EventSystems {

class BaseRaycaster;
class PointerEventData;

// Something that lies under a pointer; nothing, without a node.
struct RaycastResult {
    static TypeInfo Type;

    Weak<SceneNode> sceneNode;
    Weak<BaseRaycaster> module;
    float distance = 0;
    int index = 0; // among all hits, before they are sorted
    int depth = 0;
    int sortingLayer = 0; // its id
    int sortingOrder = 0;
    Vector2 screenPosition;

    Camera* eventCamera() const;
    bool operator==(const RaycastResult&) const = default;
};

// Tells the event system what lies under a pointer, as long as it is active and enabled.
class BaseRaycaster : public UIBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static const std::vector<Weak<BaseRaycaster>>& all(); // in the order in which they were enabled

    virtual void Raycast(const PointerEventData& pointer, std::vector<RaycastResult>& results) = 0; // appends
    virtual Camera* eventCamera() = 0;

    // Of two raycasters whose cameras don't decide, the hits of the one with the higher ones are in front.
    virtual int sortOrderPriority() { return std::numeric_limits<int>::min(); }
    virtual int renderOrderPriority() { return std::numeric_limits<int>::min(); }

protected:
    void setLive(bool live) override;
};

} // namespace OmbraEngine::EventSystems
