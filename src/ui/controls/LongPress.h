#pragma once

#include "host/lua/LuaOmbraEventHandler.h"
#include "ui/EventHandlers.h"

// Tells a click from a long press, in game time.
class LongPress final : public LuaOmbraEventHandler,
                        public OmbraEngine::EventSystems::IPointerDownHandler,
                        public OmbraEngine::EventSystems::IPointerUpHandler,
                        public OmbraEngine::EventSystems::IPointerExitHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using LongPressEvent = OmbraEngineEx::Events::NamedEvent<"LongPress+LongPressEvent">;
    using ClickEvent = OmbraEngineEx::Events::NamedEvent<"LongPress+ClickEvent">;
    float delay = 0.2f;                                      // the longest click
    OmbraEngineEx::Events::OwnEvent<LongPressEvent> onPress; // once it is over, unless the pointer has left
    OmbraEngineEx::Events::OwnEvent<ClickEvent> onClick;     // at a release before that

    using Pointer = OmbraEngine::EventSystems::PointerEventData;
    void OnPointerDown(Pointer&) override;
    void OnPointerUp(Pointer&) override;
    void OnPointerExit(Pointer&) override { m_press.isArmed = false; }

    void Start() override;
    void OnDisable() override { m_press.isArmed = false; }
    void Update() override;

private:
    bool isLong() const;

    struct Press {
        bool isArmed = false;
        double time = 0;
    };
    NotCopied<Press> m_press;
};
