/*
 * Keeps the named states in one table, which Import fills while it is empty. Pointers from Get end
 * with the table's clearing, so they mustn't be kept beyond it.
 */
#include "net/extras/State.h"

#include "host/StopGameCleaner.h"

namespace KORV {

static State::Map namedStates;

void State::Import(Map states) {
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register([] { namedStates.clear(); });
    if (namedStates.empty()) namedStates = std::move(states);
}

State* State::Get(std::string name) {
    for (char& letter : name)
        if (letter >= 'a' && letter <= 'z') letter -= 'a' - 'A';
    const auto found = namedStates.find(name);
    return found == namedStates.end() ? nullptr : &found->second;
}

} // namespace KORV
