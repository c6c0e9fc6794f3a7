#pragma once

#include "world/drama/WEvent.h"

namespace WDE {

// Waits for the events on and below another node.
class WEventPlayOther final : public WEvent {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Weak<OmbraEngine::SceneNode> eventObj;

    std::string_view GetEventType() const override { return "WEventPlayOther"; }

protected:
    void OnStart() override;
    void OnUpdate() override { finishWithAwaited(); }
};

} // namespace WDE
