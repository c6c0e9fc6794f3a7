#pragma once

#include "world/drama/CGLuaEvent.h"

// Scales the node that the scripts give it, evenly over its own time.
class CGLuaEventScale final : public CGLuaEvent {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    CGLuaEventScale();
    void Scale(OmbraEngine::SceneNode* go, float scale, float ignoredTime); // null changes nothing
    void Reset() override;

protected:
    void PushDataToLua(lua_State* L) override; // without an id the scripts don't hear of it
    void OnUpdate() override;

private:
    struct Scaling {
        Weak<OmbraEngine::SceneNode> node;
        OmbraEngine::Vector3 from, to;
    };
    NotCopied<Scaling> m_scaling;
};
