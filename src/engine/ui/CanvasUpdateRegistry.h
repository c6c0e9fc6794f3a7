#pragma once

#include "engine/Transform.h"
#include "util/Signal.h"

namespace OmbraEngine {

class Canvas;
class Engine;

enum class CanvasUpdate { PreLayout, Layout, PostLayout, PreRender, LatePreRender };

// What can ask to be rebuilt in the next canvas pass. It is an Object too, and has a transform().
class ICanvasElement {
public:
    virtual void Rebuild(CanvasUpdate stage) = 0;
    virtual void LayoutComplete() {}
    virtual void GraphicUpdateComplete() {}

    ICanvasElement() = default;
    ICanvasElement(const ICanvasElement&) {} // a clone waits for nothing
    ICanvasElement& operator=(const ICanvasElement&) { return *this; }

protected:
    ~ICanvasElement() = default;

private:
    friend class CanvasUpdateRegistry;
    bool m_waitsForLayout = false, m_waitsForGraphics = false;
};

// The part of the engine that plays the canvas pass:
//   1. root canvases take their rectangles
//   2. layout, stages 0 to 2, outer rectangles before inner ones
//   3. clipping
//   4. graphics, stages 3 and 4
//   5. depths and render orders
// Only what asked for it is visited. A failure is logged, and the pass goes on. What is queued while its own
// queue is worked off waits for the next pass.
class CanvasUpdateRegistry {
public:
    static CanvasUpdateRegistry& instance();
    explicit CanvasUpdateRegistry(Engine& engine);
    ~CanvasUpdateRegistry();

    // Once for the next pass, however often it asks.
    template <class Element> void queueLayout(Element& element) { m_layout.add(element, element); }
    template <class Element> void queueGraphics(Element& element) { m_graphics.add(element, element); }
    static void cancel(ICanvasElement& element); // not needed for one that is destroyed

    bool isRebuildingLayout() const { return m_layout.isWorking; }
    bool isRebuildingGraphics() const { return m_graphics.isWorking; }
    bool isRebuilding() const { return isRebuildingLayout() || isRebuildingGraphics(); }

    // Masks join it while they are enabled. It is sent in every pass: RectTransform::lastMove tells them
    // whether there is anything to do.
    Signal<> clipping;

    void playPass(); // inside of one it does nothing

private:
    friend class Canvas;

    struct Queue {
        struct Entry {
            Ref<Object> owner;
            ICanvasElement* element;
            Transform* (*transformOf)(Object& owner);
            int level = 0; // in the tree
        };
        template <class Element> void add(Element& owner, ICanvasElement& element) {
            if (std::exchange(element.*waits, true)) return;
            entries.push_back({&owner, &element,
                               [](Object& o) -> Transform* { return static_cast<Element&>(o).transform(); }});
        }
        std::vector<Entry> take();
        void rebuild(const std::vector<Entry>& taken, CanvasUpdate first, CanvasUpdate last,
                     void (ICanvasElement::*complete)());

        bool ICanvasElement::*waits;
        std::vector<Entry> entries = {};
        bool isWorking = false;
    };

    void layOut();
    void orderCanvases();

    Engine& m_engine;
    Signal<>::Id m_onPass;
    Queue m_layout{&ICanvasElement::m_waitsForLayout}, m_graphics{&ICanvasElement::m_waitsForGraphics};
    std::vector<Canvas*> m_roots; // those that are active and enabled, the oldest first
    struct Ranked {
        std::uint64_t layer; // above all of them, the overlays
        std::uint64_t order; // and among equal orders, the age
        Canvas* canvas;
    };
    std::vector<Ranked> m_ranked; // kept for its memory
    bool m_ordered = true;
    bool m_playing = false;
};

} // namespace OmbraEngine
