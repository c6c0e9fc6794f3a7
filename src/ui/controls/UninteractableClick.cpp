/*
 * Notes at the press whether the node's Selectable refuses interaction, and raises onClick at the
 * click if it did, even when the control has become interactable since.
 */
#include "ui/controls/UninteractableClick.h"

#include "ui/controls/Selectable.h"

using namespace OmbraEngine::UI;

constinit TypeInfo UninteractableClick::Type{
    describe<UninteractableClick, LuaOmbraEventHandler>("UninteractableClick")};

void UninteractableClick::OnPointerDown(PointerEventData&) {
    const Selectable* control = sceneNode()->GetComponent<Selectable>();
    m_press.wasRefused = control && !control->IsInteractable();
}

void UninteractableClick::OnPointerClick(PointerEventData&) {
    if (std::exchange(m_press.wasRefused, false)) onClick->Invoke();
}
