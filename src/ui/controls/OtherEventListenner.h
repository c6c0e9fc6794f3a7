#pragma once

#include "engine/ScriptBehaviour.h"

#include <functional>

// Passes the changes of the controls on its node to plain callbacks, which get the node. It looks for the
// controls once, when it wakes.
class OtherEventListenner final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using ValueChangeAction = NotCopied<std::function<void(OmbraEngine::SceneNode* node)>>;
    ValueChangeAction inputvalueChangeAction;
    ValueChangeAction inputeditEndAction;
    ValueChangeAction togglevalueChangeAction;
    ValueChangeAction scrollbarvalueChangeAction;
    ValueChangeAction slidervalueChangeAction;
    ValueChangeAction dropdownvalueChangeAction;
    ValueChangeAction scrollrectvalueChangeAction;

    void Awake() override;

private:
    template <class Control, class Way> void forward(Way Control::*way, const ValueChangeAction& action);
};
