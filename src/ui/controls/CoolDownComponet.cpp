/*
 * Reads one cool-down on every update and copies it to the fill of an image and the colour of a
 * graphic. Until timeManager is set, a refresh changes nothing.
 */
#include "ui/controls/CoolDownComponet.h"

#include "engine/SceneNode.h"
#include "host/KZTimeManager.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo CoolDownComponet::Type{describe<CoolDownComponet, ScriptBehaviour>("CoolDownComponet")};

std::span<const Field> CoolDownComponet::fields() {
    static constexpr Field all[]{
        stored<&CoolDownComponet::IsForward>("_isForward"),
        stored<&CoolDownComponet::CDIndex>("CDIndex"),
        stored<&CoolDownComponet::GrayGraphic>("GrayGraphic"),
    };
    return all;
}

void CoolDownComponet::Reload() {
    m_image = sceneNode()->GetComponent<UI::Image>();
    Refresh();
}

void CoolDownComponet::Refresh() {
    if (!timeManager) return;
    const CoolDownItem* slot = timeManager().GetCoolDownData(CDIndex);
    const bool isCooling = slot && slot->CurTime > 0;
    if (m_image) {
        m_image->setImageType(UI::Image::ImageType::Filled);
        m_image->setFillMethod(UI::Image::FillMethod::Radial360);
        // With CurTime 3 and MaxTime 12 the share is 0.25, so a forward image is filled to 0.25
        // and the other kind to 0.75.
        const float left = isCooling ? slot->CurTime / slot->MaxTime : 0;
        // Without a slot the fill keeps its last amount, while the graphic below turns white.
        if (slot) m_image->setFillAmount(IsForward ? left : 1 - left);
    }
    constexpr float gray = 110 / 255.0f;
    if (GrayGraphic) GrayGraphic->setColor(isCooling ? Color{gray, gray, gray, 1} : Color::white());
}
