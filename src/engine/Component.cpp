/*
 * Drives a component's callbacks from three flags: awake, live and gone. Switching a behaviour
 * leads to refresh, which compares the wanted state with the present one and calls back only on a
 * difference. Destruction runs the last callbacks while the node is still attached, then turns the
 * component into an empty shell.
 */
#include "engine/Component.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"
#include "util/object/Field.h"
#include "util/object/Message.h"
#include "util/object/ReleaseLater.h"

#include <algorithm>

namespace OmbraEngine {

constinit TypeInfo Component::Type{describe<Component, EngineObject>("OmbraEngine.Component")};

constexpr Message behaviourMessages[]{message<&Behaviour::setEnabled>("set_enabled")};
constinit TypeInfo Behaviour::Type{
    describe<Behaviour, Component>("OmbraEngine.Behaviour", behaviourMessages)};

std::span<const Field> Behaviour::fields() {
    static constexpr Field all[]{
        stored<&Behaviour::setEnabled>("enabled"),
    };
    return all;
}

SceneNode* Component::sceneNode() const {
    checkAlive();
    return m_node ? m_node : throw NullReferenceException("the component belongs to no node");
}

Transform* Component::transform() const { return sceneNode()->transform(); }
RectTransform* Component::rectTransform() const { return transform()->asRect(); }
const std::optional<std::string>& Component::name() const { return sceneNode()->name(); }
void Component::setName(std::optional<std::string> name) { sceneNode()->setName(std::move(name)); }
bool Component::loadedAndActive() const { return m_node && m_node->m_activeInHierarchy; }

void Component::refresh() {
    if (!m_node || m_gone) return;
    if (m_node->m_activeInHierarchy && !m_awake) {
        // Set before the callback, so that a refresh from within Awake does not wake it twice.
        m_awake = true;
        guarded(type().fullName, [&] { Awake(); });
    }
    // Worked out only after Awake, which may itself have switched the component off or destroyed
    // it.
    const bool live = loadedAndActive() && switchedOn() && !m_gone;
    if (live != m_live) setLive(live);
}

void Component::setLive(bool live) {
    m_live = live;
    guarded(type().fullName, [&] { live ? OnEnable() : OnDisable(); });
}

void Component::sayFarewell() {
    // Set first: from here on refresh does nothing, so a last callback can't bring the component
    // back to life.
    m_gone = true;
    if (m_live) setLive(false);
    if (std::exchange(m_awake, false)) guarded(type().fullName, [&] { OnDestroy(); });
}

void Component::die() {
    // Destroying it again, even from its own OnDestroy, ends here.
    if (m_gone) return;
    sayFarewell();
    releaseLater(this);
    // This must come before becomeShell, which clears m_node.
    if (m_node) std::erase(m_node->m_components, this);
    becomeShell();
}

void Component::becomeShell() {
    m_node = nullptr;
    markDestroyed();
    letGo();
}

bool Behaviour::enabled() const {
    checkAlive();
    return m_enabled;
}

void Behaviour::setEnabled(bool enabled) {
    checkAlive();
    m_enabled = enabled;
    refresh();
}

} // namespace OmbraEngine
