#pragma once

#include "engine/ScriptBehaviour.h"
#include "host/events/Subscription.h"

#include <vector>

namespace OmbraEngine::UI {

class Toggle;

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
    void switchNodes(const Weak<Toggle>& toggle);

    struct State {
        bool isRefreshing = false;
    };
    NotCopied<State> m_state;
    OmbraEngineEx::Events::Subscription m_toggling;
};

} // namespace OmbraEngine::UI
