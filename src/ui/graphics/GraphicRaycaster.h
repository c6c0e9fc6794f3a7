#pragma once

#include "engine/ui/Canvas.h"
#include "ui/BaseRaycaster.h"

namespace OmbraEngine {
struct Ray;
} // namespace OmbraEngine

namespace OmbraEngine::UI {

// Finds the graphics of the canvas on its node that lie under a pointer, the foremost first. Those of a
// nested canvas need a raycaster of their own.
class GraphicRaycaster final : public EventSystems::BaseRaycaster {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum class BlockingObjects { None, TwoD, ThreeD, All }; // there are no colliders of two dimensions

    bool ignoreReversedGraphics = true;
    BlockingObjects blockingObjects = BlockingObjects::None; // what hides the graphics behind it
    int blockingMask = -1;                                   // and on which layers

    bool hasGraphics() const;
    void Raycast(const EventSystems::PointerEventData& pointer,
                 std::vector<EventSystems::RaycastResult>& results) override;
    Camera* eventCamera() override; // once found it is kept for as long as it exists; throws without a canvas
    int sortOrderPriority() override;
    int renderOrderPriority() override;

private:
    Canvas* canvas() const { return sceneNode()->GetComponent<Canvas>(); }
    Canvas* overlayCanvas() const;
    float hitLimit(const Camera& camera, const Ray& ray) const;

    NotCopied<Weak<Camera>> m_eventCamera;
};

} // namespace OmbraEngine::UI
