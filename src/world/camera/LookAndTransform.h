#pragma once

#include "engine/SceneNode.h"
#include "host/lua/LuaOmbraEventHandler.h"

// Places its node in a frame that stands at a base node and looks at another node, or straight ahead.
class LookAndTransform final : public LuaOmbraEventHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Weak<OmbraEngine::SceneNode> baseObj, lookAtObj;
    bool isLookForward = false; // along the base's own axis, whatever lookAtObj is
    bool isHorizontal = false;
    OmbraEngine::Matrix4x4 transformMatrix; // its pose in that frame

    static constexpr int turnOnly = 1; // with a node to look at, it keeps its position
    int transformChangeType = 0;

    // Once, when a node that it has had is gone or inactive.
    using LookAtInvalidateEvent = OmbraEngineEx::Events::NamedEvent<"LookAndTransform+LookAtInvalidateEvent">;
    OmbraEngineEx::Events::OwnEvent<LookAtInvalidateEvent> onLookAtInvalidate;

    void LateUpdate() override;

private:
    void look();

    struct LastFrame {
        bool valid = false;
    };
    BeginsAnew<LastFrame> m_lastFrame;
};
