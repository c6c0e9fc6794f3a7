#pragma once

#include "engine/ScriptBehaviour.h"
#include "host/events/Subscription.h"

#include <vector>

namespace OmbraEngine::UI {

// Switches nodes on and off with the toggle on its node, for as long as it is enabled.
class ToggledObjects final : public ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    std::vector<Weak<SceneNode>> activate;   // active while the toggle is on
    std::vector<Weak<SceneNode>> deactivate; // and while it is off

    void OnEnable() override { refresh(); }
    void Start() override;

private:
    void refresh();

    OmbraEngineEx::Events::Subscription m_toggling;
};

} // namespace OmbraEngine::UI
