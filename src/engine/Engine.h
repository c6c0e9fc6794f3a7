#pragma once

#include "engine/Application.h"
#include "engine/FrameLoop.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Resources.h"
#include "engine/Routine.h"
#include "engine/Scene.h"
#include "engine/Screen.h"
#include "engine/SortingLayer.h"
#include "engine/SystemInfo.h"
#include "engine/Time.h"

namespace OmbraEngine {

// The engine itself: it owns the scenes and plays them, a frame at each Step. There is one at a time.
class Engine {
public:
    explicit Engine(const Clock& clock = Clock::system());
    ~Engine();
    static Engine& current();

    // Plays one whole frame, in this order:
    //   1. time, input and waiting log entries; the pause and quit callbacks that were asked for
    //   2. Start of all new components
    //   3. updates: the classes marked first, all others, those marked last
    //   4. routines that are due, in the order started
    //   5. the animation pass, then the sound pass
    //   6. late updates, in the order of the updates
    //   7. the canvas pass, the camera pass, and those who want to see the finished frame
    //   8. routines that wait for the end of the frame
    //   9. deferred destroys, scenes to unload and to load, unused assets; memory is freed last
    // An exception in any callback is logged, and the frame goes on.
    void Step(float seconds);

    void Pause(bool paused); // heard in the next frame
    void Quit();             // likewise
    void CancelQuit();       // before that frame

    // A service such as physics: there is one of each class, made when it is first asked for, from the engine
    // if it has such a constructor. What it does in the frame hangs on one of the passes. Parts end after the
    // scenes and the assets, the youngest first.
    template <class Part> Part& part() {
        static const std::size_t slot = newSlot();
        if (slot >= m_slots.size() || !m_slots[slot]) {
            if constexpr (std::is_constructible_v<Part, Engine&>)
                adopt(slot, std::make_shared<Part>(*this));
            else
                adopt(slot, std::make_shared<Part>());
        }
        return *static_cast<Part*>(m_slots[slot]);
    }

    Time time;
    Input input;
    Application application;
    Screen screen;
    SystemInfo systemInfo = SystemInfo::ofThisMachine();
    LayerTable layers;
    SortingLayerTable sortingLayers;

    Signal<> animationPass;
    Signal<> soundPass;
    Signal<> canvasPass; // lays out what is on the screen
    Signal<> cameraPass;
    Signal<> rendering; // sees the finished frame

    Resources resources;
    SceneManager scenes;
    FrameLoop components;
    RoutineRunner routines;

    // Destroy was called for the node or something in its branch, and its time hasn't come. A guest there
    // counts if he is doomed himself, unless guests are left out; what is doomed on him never does.
    bool isDoomed(const SceneNode& branch, bool withGuests = true) const;

private:
    friend class EngineObject;
    struct Doomed {
        Ref<EngineObject> object;
        double due; // in game time
    };

    static std::size_t newSlot();
    void adopt(std::size_t slot, std::shared_ptr<void> part);
    void endParts();
    void destroyLater(EngineObject& object, float delay);
    void destroyDue();
    template <class Call> void tellAll(Call call);

    std::vector<void*> m_slots;                                         // the parts by their classes
    std::vector<std::pair<std::size_t, std::shared_ptr<void>>> m_parts; // and by their age
    std::vector<Doomed> m_doomed;
    std::vector<bool> m_pauses;
    bool m_quits = false;
    bool m_stepping = false;
};

// That part of the running engine.
template <class Part> Part& enginePart() { return Engine::current().part<Part>(); }

} // namespace OmbraEngine
