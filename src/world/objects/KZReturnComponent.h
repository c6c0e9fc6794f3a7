#pragma once

#include "engine/SceneNode.h"
#include "engine/ScriptBehaviour.h"

// Says which button stands for "back" in a window, and presses it.
class KZReturnComponent final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum class TargetType { Self = 1, Child, Other }; // the last one: in a panel below the root of the UI

    TargetType nType = TargetType::Self;
    Weak<OmbraEngine::SceneNode> TargetObj;
    std::optional<std::string> TargetPanelName = "", TargetObjName = ""; // at any depth; or "." or ".."
    std::int32_t nPriority = 0;                                          // for the scripts

    void FindTargetObj(); // unless it has one
    void InvokeClick();

    void Start() override { FindTargetObj(); }
};
