/*
 * Copies the placement of listener nodes into the running studio, each into the slot of its
 * number. Enabling and disabling also keep a count per number, from which isPresent answers even
 * when no studio runs.
 */
#include "audio/StudioListener.h"

#include "audio/RuntimeManager.h"
#include "engine/Transform.h"
#include "util/object/Field.h"

namespace FMODOmbra {

constinit TypeInfo StudioListener::Type{
    describe<StudioListener, ScriptBehaviour>("FMODOmbra.StudioListener")};

namespace {

std::array<int, Studio::System::listenerCount> takers{}; // kept here, since the runtime comes and goes

} // namespace

std::span<const Field> StudioListener::fields() {
    static constexpr Field all[]{
        stored<&StudioListener::setListenerNumber>("ListenerNumber"),
    };
    return all;
}

void StudioListener::setListenerNumber(int number) {
    if (number < 0 || number >= Studio::System::listenerCount)
        throw ArgumentOutOfRangeException("ListenerNumber", "a listener has a number from 0 to 7");
    m_number = number;
}

// A number outside the array makes at() throw.
bool StudioListener::isPresent(int number) { return takers.at(number) > 0; }

void StudioListener::OnEnable() {
    // Remembered so that OnDisable lowers the same count that was raised here, even if the number
    // has been set anew meanwhile.
    m_taken = m_number;
    ++takers[m_taken];
    Update();
}

void StudioListener::OnDisable() { --takers[m_taken]; }

void StudioListener::Update() {
    // A listener alone doesn't start the runtime.
    if (Studio::System* studio = RuntimeManager::studioIfRunning())
        studio->listeners[m_number] = attributesOf(*transform());
}

} // namespace FMODOmbra
