/*
 * Calls Start, Update and LateUpdate on script components, from lists of bare pointers. A
 * component waits in m_new until callStarts, which then files it under the phases and the order
 * that its type's traits name. It remembers its index in each list, or -1, so leaving only blanks
 * an entry. Walks skip the blanks, and close() removes them before a walk.
 */
#include "engine/FrameLoop.h"

#include "engine/Log.h"

namespace OmbraEngine {

FrameLoop::CallList& FrameLoop::listOf(const ScriptBehaviour& component, std::size_t phase) {
    // m_started picks the list, so it may change only while the component is in none; otherwise
    // remove() would blank an entry in the wrong one.
    return component.m_started ? m_phases[phase][component.type().traits >> ScriptBehaviour::OrderShift]
                               : m_new;
}

void FrameLoop::add(ScriptBehaviour& component) {
    for (std::size_t phase = 0; phase < m_phases.size(); ++phase) {
        // A new component uses slot 0 for its index in m_new. Once started, a type with only the
        // late bit gets slot 1 alone.
        const bool takesPart =
            component.m_started ? component.type().traits & (ScriptBehaviour::Updates << phase) : phase == 0;
        // Adding twice does nothing.
        if (!takesPart || component.m_slots[phase] >= 0) continue;
        auto& components = listOf(component, phase).components;
        component.m_slots[phase] = static_cast<std::int32_t>(components.size());
        components.push_back(&component);
    }
}

void FrameLoop::remove(ScriptBehaviour& component) {
    for (std::size_t phase = 0; phase < m_phases.size(); ++phase) {
        const std::int32_t slot = std::exchange(component.m_slots[phase], -1);
        if (slot < 0) continue;
        CallList& list = listOf(component, phase);
        list.components[static_cast<std::size_t>(slot)] = nullptr;
        ++list.holes;
    }
}

void FrameLoop::callStarts() {
    for (std::size_t i = 0; i < m_new.components.size(); ++i) {
        ScriptBehaviour* component = m_new.components[i];
        if (!component) continue;
        // Leaves m_new before the flag changes, which also frees slot 0 for add().
        remove(*component);
        component->m_started = true;
        guarded(component->type().fullName, [&] { component->Start(); });
        // Start may have switched it off. If it was switched off and on again there, it is listed
        // already and add() passes over it.
        if (component->isActiveAndEnabled()) add(*component);
    }
    m_new.components.clear();
}

void FrameLoop::CallList::close(std::size_t phase) {
    // A, blank, B, blank, C becomes A, B, C with slots 0, 1, 2; the order stays.
    std::size_t kept = 0;
    for (ScriptBehaviour* component : components) {
        if (!component) continue;
        component->m_slots[phase] = static_cast<std::int32_t>(kept);
        components[kept++] = component;
    }
    components.resize(kept);
    holes = 0;
}

// Takes no references: what dies during a frame stays in memory until its end.
template <class Call> void FrameLoop::run(std::size_t phase, Call call) {
    for (CallList& list : m_phases[phase]) {
        // Closes above a quarter: with 8 entries, 2 holes stay and 3 are closed. Only here, since
        // indices must hold during the walk.
        if (list.holes * 4 > list.components.size()) list.close(phase);
        std::size_t i = 0;
        const std::size_t count = list.components.size(); // those added meanwhile begin in the next frame
        while (i < count) {
            try {
                for (; i < count; ++i)
                    if (ScriptBehaviour* component = list.components[i]) call(*component);
            } catch (const std::exception& failure) {
                // Steps past the one that threw, and the outer loop resumes after it. The entry is
                // null if the component was removed during its own call.
                const ScriptBehaviour* component = list.components[i++];
                Log::exception(failure,
                               component ? component->type().fullName : "in a component that is gone");
            }
        }
    }
}

void FrameLoop::callUpdates() {
    run(0, [](ScriptBehaviour& component) { component.Update(); });
}

void FrameLoop::callLateUpdates() {
    run(1, [](ScriptBehaviour& component) { component.LateUpdate(); });
}

} // namespace OmbraEngine
