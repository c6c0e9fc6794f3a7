/*
 * Collects canvas elements that want a rebuild and works them off in one pass, which the
 * constructor hooks into the engine's canvasPass. Both queues work alike: take() empties the queue
 * and clears the flags, then rebuild() leads the taken elements through their stages. Layout is
 * sorted by depth in the tree first, while graphics keep the order in which they were queued.
 * Last, the canvases of all roots get their render orders, if anything has upset them.
 */
#include "engine/ui/CanvasUpdateRegistry.h"

#include "engine/Engine.h"
#include "engine/ui/Canvas.h"
#include "util/Restore.h"

#include <algorithm>
#include <climits>

namespace OmbraEngine {

namespace {

constexpr std::string_view inPass = "in the canvas pass";

} // namespace

CanvasUpdateRegistry& CanvasUpdateRegistry::instance() { return enginePart<CanvasUpdateRegistry>(); }

CanvasUpdateRegistry::CanvasUpdateRegistry(Engine& engine)
    : m_engine(engine), m_onPass(engine.canvasPass.add([this] { playPass(); })) {}

CanvasUpdateRegistry::~CanvasUpdateRegistry() { m_engine.canvasPass.remove(m_onPass); }

void CanvasUpdateRegistry::cancel(ICanvasElement& element) {
    // The entries stay in their queues, and take() drops them for want of the flag. An element
    // that is queued again before the pass has two entries, of which the first uses up the flag,
    // so it is still rebuilt once.
    element.m_waitsForLayout = element.m_waitsForGraphics = false;
}

void CanvasUpdateRegistry::playPass() {
    if (m_playing) return;
    const Restore playing(m_playing, true);

    for (std::size_t i = 0; i < m_roots.size(); ++i) // a listener may switch canvases on and off
        guarded(inPass, [&] { m_roots[i]->takeRectangle(); });
    layOut();
    clipping.each([](auto& clip) { guarded(inPass, clip); });
    m_graphics.rebuild(m_graphics.take(), CanvasUpdate::PreRender, CanvasUpdate::LatePreRender,
                       &ICanvasElement::GraphicUpdateComplete);
    orderCanvases();
}

void CanvasUpdateRegistry::layOut() {
    std::vector<Queue::Entry> taken = m_layout.take();
    if (taken.empty()) return;
    // The level counts the transforms from the element up to the root: 1 for the root itself, 2
    // for its children. The stable sort keeps equal levels in the order in which they asked.
    for (Queue::Entry& entry : taken)
        for (const Transform* at = entry.transformOf(*entry.owner); at; at = at->parent()) ++entry.level;
    std::ranges::stable_sort(taken, {}, &Queue::Entry::level);
    m_layout.rebuild(taken, CanvasUpdate::PreLayout, CanvasUpdate::PostLayout,
                     &ICanvasElement::LayoutComplete);
}

std::vector<CanvasUpdateRegistry::Queue::Entry> CanvasUpdateRegistry::Queue::take() {
    std::vector<Entry> taken;
    taken.reserve(entries.size());
    for (Entry& entry : std::exchange(entries, {}))
        if (std::exchange(entry.element->*waits, false) && entry.owner) taken.push_back(std::move(entry));
    return taken;
}

void CanvasUpdateRegistry::Queue::rebuild(const std::vector<Entry>& taken, CanvasUpdate first,
                                          CanvasUpdate last, void (ICanvasElement::*complete)()) {
    const Restore working(isWorking, true);
    // All elements finish a stage before the next one starts. The owner is tested before each
    // call, since an earlier Rebuild may have destroyed it.
    for (int stage = int(first); stage <= int(last); ++stage)
        for (const Entry& entry : taken)
            if (entry.owner) guarded(inPass, [&] { entry.element->Rebuild(CanvasUpdate(stage)); });
    for (const Entry& entry : taken)
        if (entry.owner) guarded(inPass, [&] { (entry.element->*complete)(); });
}

// Those that the screen shows directly come last. Among equals the older root is behind, and in one root the
// canvas that comes first in the tree.
void CanvasUpdateRegistry::orderCanvases() {
    for (Canvas* root : m_roots)
        if (root->numberDepths()) m_ordered = false;
    if (std::exchange(m_ordered, true)) return;

    const auto pair = [](int high, int low) { // as one number that sorts as they do
        // Subtracting INT_MIN moves the range to start at 0, so that negative numbers sort first:
        // -1 becomes 2147483647 and 0 becomes 2147483648. The high number decides, and the low one
        // only among equals.
        return std::uint64_t(std::int64_t{high} - INT_MIN) << 32 | std::uint64_t(std::int64_t{low} - INT_MIN);
    };
    m_ranked.clear();
    for (const Canvas* root : m_roots) {
        const bool isOverlay = root->isOverlay();
        for (const Weak<Canvas>& entry : root->m_sortingCanvases)
            if (Canvas* canvas = entry.get())
                m_ranked.push_back({pair(isOverlay, canvas->cachedSortingLayerValue()),
                                    pair(canvas->sortingOrder(), int(m_ranked.size())), canvas});
    }
    std::ranges::sort(m_ranked, {},
                      [](const Ranked& ranked) { return std::pair(ranked.layer, ranked.order); });
    for (int order = 0; const Ranked& ranked : m_ranked) ranked.canvas->m_state.renderOrder = order++;
}

} // namespace OmbraEngine
