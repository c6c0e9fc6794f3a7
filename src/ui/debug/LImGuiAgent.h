#pragma once

#include "engine/ScriptBehaviour.h"
#include "host/events/Subscription.h"

class ImGuiAgent;

// Lets the scripts draw into the agent on its node, by two global functions.
class LImGuiAgent final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static constexpr const char* FUNC_ON_GUI = "ImGui_OnGUI";           // without it neither is called
    static constexpr const char* FUNC_UPDATE_INFO = "ImGui_UpdateInfo"; // gets the size of the viewport

    ImGuiAgent* imGuiAgent() const;

    void OnEnable() override;
    void OnDisable() override { m_onRender.end(); }

private:
    OmbraEngineEx::Events::Subscription m_onRender;
};
