#include "ui/controls/ToggledObjects.h"

#include "engine/SceneNode.h"
#include "ui/controls/Toggle.h"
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

// What is switched may reach a script, and that may change the toggle or destroy it.
void ToggledObjects::refresh() {
    const Weak<Toggle> toggle = switchedOn() ? sceneNode()->GetComponent<Toggle>() : nullptr;
    for (const Weak<SceneNode>& node : activate)
        if (node && toggle) node->SetActive(toggle->isOn());
    for (const Weak<SceneNode>& node : deactivate)
        if (node && toggle) node->SetActive(!toggle->isOn());
}

} // namespace OmbraEngine::UI
