/*
 * Defines the type record that BaseInput reports through type().
 */
#include "ui/BaseInput.h"

namespace OmbraEngine::EventSystems {

constinit TypeInfo BaseInput::Type{describe<BaseInput, UIBehaviour>("OmbraEngine.EventSystems.BaseInput")};

} // namespace OmbraEngine::EventSystems
