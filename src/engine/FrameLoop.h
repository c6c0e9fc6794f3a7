#pragma once

#include "engine/ScriptBehaviour.h"

namespace OmbraEngine {

// The script components that take part in the frames, and their calls in each of them.
class FrameLoop {
public:
    void add(ScriptBehaviour& component); // when it goes live; its first call is Start, in the next frame
    void remove(ScriptBehaviour& component);

    void callStarts(); // of all new components, those included that come up meanwhile
    void callUpdates();
    void callLateUpdates();

private:
    // Components to call, in the order added. One that leaves makes a hole, so that nothing moves during a
    // walk.
    struct CallList {
        std::vector<ScriptBehaviour*> components;
        std::size_t holes = 0;
        void close(std::size_t phase);
    };
    using Phase = std::array<CallList, 3>; // by FrameOrder

    CallList& listOf(const ScriptBehaviour& component, std::size_t phase);
    template <class Call> void run(std::size_t phase, Call call);

    std::array<Phase, 2> m_phases; // updates, late updates
    CallList m_new;                // those that wait for their Start
};

} // namespace OmbraEngine
