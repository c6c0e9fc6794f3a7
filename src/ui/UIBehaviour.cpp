/*
 * Removes the functions that scripts have registered on a widget, after the base class's own
 * farewell.
 */
#include "ui/UIBehaviour.h"

namespace OmbraEngine::EventSystems {

constinit TypeInfo UIBehaviour::Type{
    describe<UIBehaviour, ScriptBehaviour, ILuaOmbraEventHandler>("OmbraEngine.EventSystems.UIBehaviour")};

void UIBehaviour::sayFarewell() {
    ScriptBehaviour::sayFarewell();
    removeLuaListeners();
}

} // namespace OmbraEngine::EventSystems
