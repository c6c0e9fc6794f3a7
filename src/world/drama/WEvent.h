#pragma once

#include "engine/SceneNode.h"
#include "world/paths/WEventBase.h"

namespace WDE {

class WDrama;

// One thing that happens in a drama. It starts when its node is active and its delay has passed, and the
// events below its node start when it has finished.
//
// Whatever calls the scripts may come back to an event that has finished, has been reset, or is destroyed.
class WEvent : public WEventBase {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum class STATUS {
        FREEZE,  // waits for its queue or its parent, and switches its node off meanwhile
        NOSTART, // counts its delay
        RUNNING,
        FINISH
    };
    using Events = std::vector<Weak<WEvent>>; // one that was destroyed counts as finished

    float mDelayTime = 0;

    virtual std::string_view GetEventType() const = 0;
    virtual bool takesCamera() const { return false; }
    virtual bool waitsForPlayer() const { return false; }

    WDrama* drama() const; // the nearest above its node, unless it was given one; may be null
    void SetDrama(WDrama* drama);

    STATUS Status() const { return m_run.status; }
    void setStatus(STATUS status) { m_run.status = status; }
    bool isRunning() const { return Status() == STATUS::RUNNING; }
    virtual bool IsFinish() const { return Status() == STATUS::FINISH; }
    bool IsAllFinish() const; // and so have all below it
    int GetAllChildCount() const;

    void Finish() { OnFinish(); }
    virtual void Reset(); // forgets all that a run has left behind
    virtual void ReleaseResource() { setStatus(STATUS::FINISH); }

    static void thaw(Events events); // those that are frozen begin to count
    static bool haveAllFinished(const Events& events);

    void Start() override;
    void Update() override;

protected:
    virtual void Preload() {}
    virtual void OnStartImmediate() {} // before its first frame
    virtual void OnStart();
    virtual void OnUpdate() {} // in each frame while it runs, the first included
    virtual void OnFinish();
    void letGo() override { setStatus(STATUS::FINISH); }

    float timeSinceStart() const { return m_run.totalTime - mDelayTime; }

    // For the kinds that wait for the active events on and below a node. These join its drama.
    void waitFor(const OmbraEngine::SceneNode& node);
    void finishWithAwaited(); // if there are any, and all have finished

private:
    struct Run {
        STATUS status = STATUS::NOSTART;
        float totalTime = 0;
        Weak<WDrama> drama;
        Events children;
        std::optional<Events> awaited;
    };

    // Whether any of them or of the events below is so. Several can share those below: each is asked once.
    template <class Is> static bool anyOfAll(const Events& events, Is is);
    bool leadsTo(const WEvent* other) const; // it is that event, or that one waits for it

    NotCopied<Run> m_run;
};

} // namespace WDE
