#pragma once

#include "world/drama/WEvent.h"

namespace WDE {

// The events below one node of a drama, which play side by side. They are gathered once: those that are
// enabled then, on active nodes. Without a root there are none.
class CGEventQueue {
public:
    static std::span<const Field> fields();

    bool m_isCreationQueue = false; // its events make the actors

    void InitializeQueue();
    void StartEvents();
    void FreezeEvents() { ResetEvents(WEvent::STATUS::FREEZE); }
    void ResetEvents(WEvent::STATUS status);
    void ReleaseEvents();
    bool IsFinish() const { return WEvent::haveAllFinished(m_events.managed); }
    bool IsCameraControlled() const;

    // For authoring tools.
    void SetDrama(WDrama* drama);
    OmbraEngine::Transform* QueueRoot();             // made below the drama's node when there is none
    void setQueueRoot(OmbraEngine::Transform* root); // null changes nothing
    void FormatRootName(int queueIndex);

private:
    struct Gathered {
        WEvent::Events managed; // those that wait for no other
        WEvent::Events all;
        bool inited = false;
    };

    Weak<WDrama> m_drama;
    Weak<OmbraEngine::Transform> m_queueRoot;
    NotCopied<Gathered> m_events;
};

} // namespace WDE
