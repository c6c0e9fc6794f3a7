#pragma once

#include "ui/UIBehaviour.h"

namespace OmbraEngine::UI {

class Toggle;

// Keeps at most one of its toggles on. They are its members while they are enabled.
class ToggleGroup final : public EventSystems::UIBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    bool allowAllOff = false;

    void AddToggle(Toggle* toggle);
    void RemoveToggle(Toggle* toggle);
    bool IsAnyToggleOn() const { return !GetTogglesOn().empty(); }
    std::vector<Toggle*> GetTogglesOn() const;

    void NotifyToggleOn(Toggle* toggle); // switches the others off; throws unless it is a member
    void SetAllTogglesOff();             // even where that isn't allowed

private:
    friend class Toggle;

    bool needsOneOn() const { return !allowAllOff && !m_members.areAllGoingOff && !IsAnyToggleOn(); }
    bool has(const Toggle* toggle) const;
    void switchOffAllBut(const Toggle* toggle);

    struct Members {
        std::vector<Weak<Toggle>> toggles;
        bool areAllGoingOff = false;
    };
    NotCopied<Members> m_members;
};

} // namespace OmbraEngine::UI
