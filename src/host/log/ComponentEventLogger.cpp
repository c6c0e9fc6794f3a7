/*
 * Writes a warning for each event of its node, with the node's path and id and, if that hook is
 * set, the script trace. Parent and child count are remembered in OnEnable, so that later notices
 * are logged only when they differ.
 */
#include "host/log/ComponentEventLogger.h"

#include "host/log/KZDebug.h"
#include "host/scene/OmbraDebugHelper.h"

#include <fmt/format.h>

constinit TypeInfo ComponentEventLogger::Type{
    describe<ComponentEventLogger, OmbraEngine::ScriptBehaviour>("ComponentEventLogger")};

static std::string pathAndId(const OmbraEngine::SceneNode& node) {
    return fmt::format("{}({})", OmbraDebugHelper::FormatSceneNodePath(node),
                       node.transform()->GetInstanceID());
}

void ComponentEventLogger::OnEnable() {
    m_parent = sceneNode()->parent();
    m_childCount = transform()->children().size();
    log("OnEnable");
}

void ComponentEventLogger::onChildrenChanged() {
    const std::size_t count = transform()->children().size();
    // The new count is stored in the same step as it is compared. A change that leaves the count
    // equal is not logged.
    if (std::exchange(m_childCount, count) != count) log("OnChildrenChanged");
}

void ComponentEventLogger::onParentChanged() {
    const OmbraEngine::SceneNode* parent = sceneNode()->parent();
    // The remembered parent is only compared and never read, so it may point to a node that is
    // gone.
    if (std::exchange(m_parent, parent) != parent)
        log("OnParentChanged: " + (parent ? pathAndId(*parent) : ""));
}

void ComponentEventLogger::log(std::string_view event) const {
    const std::string line = fmt::format("{}: {}", pathAndId(*sceneNode()), event);
    OmbraEngine::Log::warning(KZDebug::addLuaTrace ? KZDebug::addLuaTrace(line) : line);
}
