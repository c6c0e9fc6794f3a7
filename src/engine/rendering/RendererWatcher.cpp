/*
 * Lists a watcher with the current pass when it first goes live. std::exchange sets the mark as it
 * reads it, so going off and on again adds no second entry while the mark stands.
 */
#include "engine/rendering/RendererWatcher.h"

#include "engine/rendering/RenderPass.h"

namespace OmbraEngine {

void RendererWatcher::setLive(bool live) {
    if (live && !std::exchange(m_state.listed, true)) RenderPass::current().m_watchers.emplace_back(this);
    ScriptBehaviour::setLive(live);
}

} // namespace OmbraEngine
