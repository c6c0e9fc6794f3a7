#pragma once

#include "engine/Application.h"
#include "engine/FrameLoop.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Resources.h"
#include "engine/Routine.h"
#include "engine/Scene.h"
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
    //   5. late updates, in the order of the updates
    //   6. the canvas pass, then rendering
    //   7. routines that wait for the end of the frame
    //   8. deferred destroys, scenes to unload and to load, unused assets; memory is freed last
    // An exception in any callback is logged, and the frame goes on.
    void Step(float seconds);

    void Pause(bool paused); // heard in the next frame
    void Quit();

    Time time;
    Input input;
    Application application;
    Screen screen;
    SystemInfo systemInfo = SystemInfo::ofThisMachine();
    LayerTable layers;
    SortingLayerTable sortingLayers;
    Signal<> canvasPass; // lays out what is on the screen
    Signal<> rendering;  // sees the finished frame

    Resources resources;
    SceneManager scenes;
    FrameLoop components;
    RoutineRunner routines;

private:
    friend class EngineObject;
    struct Doomed {
        Ref<EngineObject> object;
        double due; // in game time
    };

    void destroyLater(EngineObject& object, float delay);
    void destroyDue();
    template <class Call> void tellAll(Call call);

    std::vector<Doomed> m_doomed;
    std::vector<bool> m_pauses;
    bool m_quits = false;
    bool m_stepping = false;
};

} // namespace OmbraEngine
