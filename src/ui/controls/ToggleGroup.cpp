/*
 * Keeps the members as weak references and switches toggles off from a snapshot of those that are
 * on. NotifyToggleOn and SetAllTogglesOff both end in switchOffAllBut, the second with
 * areAllGoingOff set, so that needsOneOn stays false meanwhile.
 */
#include "ui/controls/ToggleGroup.h"

#include "ui/controls/Toggle.h"
#include "util/Restore.h"
#include "util/object/Field.h"

#include <fmt/format.h>

namespace OmbraEngine::UI {

constinit TypeInfo ToggleGroup::Type{describe<ToggleGroup, UIBehaviour>("OmbraEngine.UI.ToggleGroup")};

std::span<const Field> ToggleGroup::fields() {
    static constexpr Field all[]{
        stored<&ToggleGroup::allowAllOff>("allowAllOff"),
    };
    return all;
}

bool ToggleGroup::has(const Toggle* toggle) const {
    const auto& toggles = m_members.toggles;
    return toggle && std::find(toggles.begin(), toggles.end(), toggle) != toggles.end();
}

void ToggleGroup::AddToggle(Toggle* toggle) {
    if (toggle && !has(toggle)) m_members.toggles.emplace_back(toggle);
}

// Erases each entry that equals the toggle; one that isn't a member changes nothing.
void ToggleGroup::RemoveToggle(Toggle* toggle) { std::erase(m_members.toggles, toggle); }

std::vector<Toggle*> ToggleGroup::GetTogglesOn() const {
    std::vector<Toggle*> found;
    for (const Weak<Toggle>& toggle : m_members.toggles)
        if (toggle && toggle->isOn()) found.push_back(toggle.get());
    return found;
}

void ToggleGroup::NotifyToggleOn(Toggle* toggle) {
    if (!has(toggle))
        throw ArgumentException(
            fmt::format("{} is no member of the group {}", toggle ? toggle->ToString() : "null", ToString()));
    switchOffAllBut(toggle);
}

void ToggleGroup::SetAllTogglesOff() {
    const Restore goingOff(m_members.areAllGoingOff, true);
    switchOffAllBut(nullptr);
}

void ToggleGroup::switchOffAllBut(const Toggle* toggle) {
    // The list is a copy, so a listener that adds or removes members can't upset the loop.
    // Membership is tested by address before the toggle is touched.
    for (Toggle* other : GetTogglesOn())
        if (other != toggle && has(other)) other->setIsOn(false); // a listener may have taken it away
}

} // namespace OmbraEngine::UI
