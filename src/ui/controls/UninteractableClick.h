/*
 * Joins a press handler and a click handler through one flag, which the press writes and the click
 * reads and clears.
 */
#pragma once

#include "host/lua/LuaOmbraEventHandler.h"
#include "ui/EventHandlers.h"

// Tells of a click that began while the control on its node wasn't interactable.
class UninteractableClick final : public LuaOmbraEventHandler,
                                  public OmbraEngine::EventSystems::IPointerDownHandler,
                                  public OmbraEngine::EventSystems::IPointerClickHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    OmbraEngineEx::Events::OwnEvent<OmbraEngineEx::Events::CustomOmbraEvent<>> onClick;

    void OnPointerDown(OmbraEngine::EventSystems::PointerEventData&) override;
    // Without a press before it the flag is false, and nothing is told.
    void OnPointerClick(OmbraEngine::EventSystems::PointerEventData&) override;

private:
    struct Press {
        bool wasRefused = false;
    };
    NotCopied<Press> m_press;
};
