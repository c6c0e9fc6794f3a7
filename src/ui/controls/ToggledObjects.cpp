#include "ui/controls/ToggledObjects.h"

#include "engine/SceneNode.h"
#include "ui/controls/Toggle.h"
#include "util/Restore.h"
#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo ToggledObjects::Type{
    describe<ToggledObjects, ScriptBehaviour>("OmbraEngine.UI.ToggledObjects")};

std::span<const Field> ToggledObjects::fields() {
    static constexpr Field all[]{
        stored<&ToggledObjects::activate>("activate"),
        stored<&ToggledObjects::deactivate>("deactivate"),
    };
    return all;
}

void ToggledObjects::Start() {
    Toggle* toggle = sceneNode()->GetComponent<Toggle>();
    if (!toggle) throw NullReferenceException(ToString() + " needs a Toggle on its node");
    m_toggling.begin(Ref(toggle->onValueChanged()), this, [this](bool) { refresh(); });
    refresh();
}

// It doesn't run within itself, though it may switch its own node. What is switched may also reach a script,
// and that may destroy the toggle or change it, which takes another round.
void ToggledObjects::refresh() {
    constexpr int mostRounds = 8;
    if (m_state.isRefreshing) return;
    const Ref<Object> held = this;
    const Restore refreshing(m_state.isRefreshing, true);
    const Weak<Toggle> toggle = switchedOn() ? sceneNode()->GetComponent<Toggle>() : nullptr;
    for (int round = 0; toggle && round < mostRounds; ++round) {
        const bool wasOn = toggle->isOn();
        switchNodes(toggle);
        if (toggle && toggle->isOn() == wasOn) return;
    }
}

void ToggledObjects::switchNodes(const Weak<Toggle>& toggle) {
    for (const Weak<SceneNode>& node : activate)
        if (node && toggle) node->SetActive(toggle->isOn());
    for (const Weak<SceneNode>& node : deactivate)
        if (node && toggle) node->SetActive(!toggle->isOn());
}

} // namespace OmbraEngine::UI
