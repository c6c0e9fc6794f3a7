/*
 * Reports when a registered animator state becomes current. RegisterState stores the state's hash
 * and path and enables the component; Update compares the current state of each layer with them,
 * fires the event and disables the component once nothing is left to wait for.
 */
#include "animation/AnimatorStateNotifier.h"

#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo AnimatorStateNotifier::Type{
    describe<AnimatorStateNotifier, LuaOmbraEventHandler>("AnimatorStateNotifier")};

std::span<const Field> AnimatorStateNotifier::fields() {
    static constexpr Field all[]{stored<&AnimatorStateNotifier::onStateActivate>("m_onStateActivate")};
    return all;
}

Animator* AnimatorStateNotifier::controlledAnimator() const {
    Animator* animator = sceneNode()->GetComponent<Animator>();
    return animator && animator->controller ? animator : nullptr;
}

bool AnimatorStateNotifier::RegisterState(int layer, std::string_view stateFullPath) {
    Animator* animator = controlledAnimator();
    const std::int32_t hash = Animator::StringToHash(stateFullPath);
    if (!animator || !animator->isActiveAndEnabled() || !animator->HasState(layer, hash)) return false;
    // The layer serves only for the check above: Update accepts the state on any layer.
    // Registering a path again before it fires still gives one event.
    m_registeredStates.try_emplace(hash, stateFullPath);
    setEnabled(true);
    return true;
}

void AnimatorStateNotifier::Update() {
    Animator* animator = controlledAnimator();
    if (!animator) return setEnabled(false);
    // Stays enabled here, so the registrations wait until the animator is ready.
    if (!animator->isInitialized()) return;
    for (int layer = 0; !animator->destroyed() && layer < animator->layerCount(); ++layer) {
        // It is taken out first, since a listener may register it again.
        const auto fired =
            m_registeredStates.extract(animator->GetCurrentAnimatorStateInfo(layer).fullPathHash);
        if (fired && onStateActivate) onStateActivate->Invoke(fired.mapped());
        // A listener may have destroyed this component; the loop condition covers the animator in
        // the same way.
        if (destroyed()) return;
    }
    if (m_registeredStates.empty()) setEnabled(false);
}
