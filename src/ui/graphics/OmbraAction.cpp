/*
 * Defines the type record that an OmbraAction returns from type().
 */
#include "ui/graphics/OmbraAction.h"

namespace OmbraEngine::UI {

constinit TypeInfo OmbraAction::Type{describe<OmbraAction, Object>("OmbraEngine.UI.OmbraAction")};

} // namespace OmbraEngine::UI
