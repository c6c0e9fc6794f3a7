/*
 * Keeps the current GUI's list of components in step with which ones are live.
 */
#include "engine/gui/GUIBehaviour.h"

#include "engine/gui/GUI.h"

namespace OmbraEngine {

void GUIBehaviour::setLive(bool live) {
    LiveList<GUIBehaviour>& all = GUI::current().m_components;
    live ? all.add(*this) : all.remove(*this);
    ScriptBehaviour::setLive(live);
}

} // namespace OmbraEngine
