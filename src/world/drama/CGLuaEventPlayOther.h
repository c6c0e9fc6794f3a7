#pragma once

#include "world/drama/CGLuaEvent.h"

// Waits for the events on and below a node that the scripts name, and until they have named one.
class CGLuaEventPlayOther final : public CGLuaEvent {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    CGLuaEventPlayOther();
    void SetEvent(const OmbraEngine::SceneNode& go) { waitFor(go); }

protected:
    void OnUpdate() override { finishWithAwaited(); }
};
