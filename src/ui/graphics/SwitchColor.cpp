/*
 * Colours the graphic on the same node by a bool, ColorOn for true and ColorOff for false.
 * OnValueChanged is also listed as a message in the type record, under its own name.
 */
#include "ui/graphics/SwitchColor.h"

#include "engine/SceneNode.h"
#include "ui/graphics/Graphic.h"
#include "util/math/Stored.h"
#include "util/object/Message.h"

constexpr Message switchColorMessages[]{message<&SwitchColor::OnValueChanged>("OnValueChanged")};
constinit TypeInfo SwitchColor::Type{
    describe<SwitchColor, OmbraEngine::ScriptBehaviour>("SwitchColor", switchColorMessages)};

std::span<const Field> SwitchColor::fields() {
    static constexpr Field all[]{
        stored<&SwitchColor::ColorOn>("ColorOn"),
        stored<&SwitchColor::ColorOff>("ColorOff"),
    };
    return all;
}

void SwitchColor::OnValueChanged(bool bOn) {
    // A node without a graphic is left as it is.
    if (auto* graphic = sceneNode()->GetComponent<OmbraEngine::UI::Graphic>())
        graphic->setColor(bOn ? ColorOn : ColorOff);
}
