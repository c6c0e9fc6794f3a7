/*
 * Keeps the assistant in use as a bare pointer, which its destructor clears if it is still the one
 * registered.
 */
#include "host/input/InputAssistant.h"

static InputAssistant* usedAssistant = nullptr;

InputAssistant::~InputAssistant() {
    if (usedAssistant == this) usedAssistant = nullptr;
}

void InputAssistant::use(InputAssistant* assistant) { usedAssistant = assistant; }

InputAssistant* InputAssistant::active() {
    return usedAssistant && usedAssistant->IsActive() ? usedAssistant : nullptr;
}
