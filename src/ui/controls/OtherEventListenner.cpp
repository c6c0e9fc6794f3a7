/*
 * Passes the change events of the controls on its own node to actions that other code can set.
 * Awake looks for the kinds of control one after the other and adds a listener where it finds one,
 * so a control added later isn't heard.
 */
#include "ui/controls/OtherEventListenner.h"

#include "ui/controls/DropDown.h"
#include "ui/controls/InputField.h"
#include "ui/controls/ScrollBar.h"
#include "ui/controls/ScrollRect.h"
#include "ui/controls/Slider.h"
#include "ui/controls/Toggle.h"

using namespace OmbraEngine::UI;

constinit TypeInfo OtherEventListenner::Type{
    describe<OtherEventListenner, ScriptBehaviour>("OtherEventListenner")};

// The way to the event is a field or a getter.
template <class Control, class Way>
void OtherEventListenner::forward(Way Control::*way, const ValueChangeAction& action) {
    Control* control = sceneNode()->GetComponent<Control>();
    if (!control) return;
    // The listener refers to the action member itself instead of a copy. An action set or replaced
    // after Awake is therefore the one that runs, and an empty one is passed over.
    if (const auto& event = std::invoke(way, control))
        event->AddListener(this, [this, &action](const auto&) {
            if (action) action(sceneNode());
        });
}

void OtherEventListenner::Awake() {
    forward(&InputField::onValueChanged, inputvalueChangeAction);
    forward(&InputField::onEndEdit, inputeditEndAction);
    forward(&Toggle::onValueChanged, togglevalueChangeAction);
    forward(&ScrollBar::onValueChanged, scrollbarvalueChangeAction);
    forward(&Slider::onValueChanged, slidervalueChangeAction);
    forward(&DropDown::onValueChanged, dropdownvalueChangeAction);
    forward(&ScrollRect::onValueChanged, scrollrectvalueChangeAction);
}
