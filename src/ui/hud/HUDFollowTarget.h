#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/Transform.h"

namespace OmbraEngine {
class Camera;
class Canvas;
} // namespace OmbraEngine

// Keeps its node, an element on a canvas, over something in the world: smaller when that is far, in front
// when it is near, and hidden when it is out of view.
class HUDFollowTarget final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static Weak<OmbraEngine::Camera> gameCamera;
    static inline float normalSizeDistance, maxSize, minSize; // of those with perspective
    static inline bool enableSortingOrder;                    // the element's canvas is sorted by depth
    static inline bool deactivateWhenInvisible;   // `visible` switches the node, not the component
    static inline float cullDistance, cullZDepth; // only kept for the scripts
    static void ClearStaticState();

    // A follower that starts without one is disabled.
    OmbraEngine::Transform* target() const { return m_target.get(); }
    void setTarget(OmbraEngine::Transform* target);
    OmbraEngine::Vector3 offset; // in the world
    float scale = 1;
    bool perspective = true;

    bool visible() const;
    void setVisible(bool visible);

    static int DepthToSortingOrder(float depth);

    void Start() override;
    void LateUpdate() override;

private:
    OmbraEngine::Canvas* rootCanvas();
    float sizeAt(float depth) const;
    void hide();

    Weak<OmbraEngine::Transform> m_target;
    bool m_hadTarget = false; // tells a destroyed one from none
    bool m_visible = true;
    struct Canvases {
        Weak<OmbraEngine::Canvas> own, root;
    };
    NotCopied<Canvases> m_canvases;
};
