/*
 * Turns a change in one rectangle into a layout pass over the tree around it. A mark climbs to the
 * outermost group of an unbroken chain and queues one rebuilder for it; when the canvas pass
 * reaches the layout stage, that rebuilder hands its target to the immediate rebuild. This gathers
 * the participants in one walk and then runs the four steps over the lists. The ids queued and the
 * rectangles under way are shared by all rebuilders, so a repeated mark or a nested rebuild of the
 * same rectangle ends early.
 */
#include "ui/layout/LayoutRebuilder.h"

#include "engine/Engine.h"
#include "ui/layout/ILayout.h"
#include "ui/layout/LayoutUtility.h"

#include <algorithm>
#include <span>
#include <unordered_set>

namespace OmbraEngine::UI {

constinit TypeInfo LayoutRebuilder::Type{describe<LayoutRebuilder, Object>("OmbraEngine.UI.LayoutRebuilder")};

namespace {

using LayoutUtility::has;
using LayoutUtility::partOf;

struct Rebuilds {
    // An id stays here from the mark until the layout stage of its rebuilder, which holds further
    // marks back in between.
    std::unordered_set<std::int32_t> queued; // the ids of the rectangles
    // Used as a stack, since a step may start the rebuild of another rectangle before this one has
    // ended.
    std::vector<const RectTransform*> underWay;

    bool has(const RectTransform* rectangle) const { return std::ranges::count(underWay, rectangle) > 0; }
};

// The components that play one part in a rebuild, in the order of their turns.
template <class Part> class Turns {
public:
    void add(Component& component) {
        if (Part* part = partOf<Part>(component)) m_turns.emplace_back(&component, part);
    }
    void take(void (Part::*step)()) const {
        for (const auto& [component, part] : m_turns)
            if (component->isActiveAndEnabled()) (part->*step)(); // one of them may switch others off
    }

private:
    std::vector<std::pair<const Component*, Part*>> m_turns;
};

// The tree is walked once for all four steps. What joins it meanwhile asks for a rebuild of its own.
struct Participants {
    Turns<ILayoutElement> elements;       // children before their parent
    Turns<ILayoutController> controllers; // parents first, and on each node the groups last

    void gather(const SceneNode& node) {
        const auto components = std::span(node.components()).subspan(1); // without the transform
        // Below a node without an active controller nothing is gathered, but the node's own
        // elements still count for its parent.
        if (has<ILayoutController>(node)) {
            // Two rounds: a controller that sets the node's own size has done so before a group
            // divides that size among the children.
            for (const bool groups : {false, true})
                for (const Ref<Component>& component : components)
                    if (bool(partOf<ILayoutGroup>(*component)) == groups) controllers.add(*component);
            LayoutUtility::forEachChild(node, [&](const SceneNode& child, RectTransform&) { gather(child); });
        }
        // Added after the descent, which is what puts the children's elements before these.
        for (const Ref<Component>& component : components) elements.add(*component);
    }
};

// The parent, if that has a group.
RectTransform* groupAbove(const RectTransform& rectangle) {
    RectTransform* parent = rectangle.parentRect();
    return parent && has<ILayoutGroup>(*parent->sceneNode()) ? parent : nullptr;
}

} // namespace

void LayoutRebuilder::MarkForRebuild(RectTransform* rectangle) {
    if (isNull(rectangle)) return;
    // With a text in a row in a column, a mark on the text ends at the column, as the new size may
    // shift everything in it.
    RectTransform* root = rectangle;
    while (RectTransform* group = groupAbove(*root)) root = group;
    // No group above and no controller of its own: nobody would set a size.
    if (root == rectangle && !has<ILayoutController>(*root->sceneNode())) return;
    if (enginePart<Rebuilds>().queued.insert(root->GetInstanceID()).second)
        CanvasUpdateRegistry::instance().queueLayout(*make<LayoutRebuilder>(*root));
}

void LayoutRebuilder::RebuildImmediately(RectTransform* rectangle) {
    Rebuilds& rebuilds = enginePart<Rebuilds>();
    if (isNull(rectangle) || rebuilds.has(rectangle)) return;
    rebuilds.underWay.push_back(rectangle);
    // Takes the entry off on every way out, an exception included; otherwise the rectangle would
    // count as under way from then on and its later rebuilds would be refused.
    struct End {
        Rebuilds& rebuilds;
        ~End() { rebuilds.underWay.pop_back(); }
    } end{rebuilds};

    Participants all;
    all.gather(*rectangle->sceneNode());
    all.elements.take(&ILayoutElement::CalculateLayoutInputHorizontal);
    all.controllers.take(&ILayoutController::SetLayoutHorizontal);
    // Heights are asked for after the widths are set, since the height of a wrapped text depends
    // on its width.
    all.elements.take(&ILayoutElement::CalculateLayoutInputVertical);
    all.controllers.take(&ILayoutController::SetLayoutVertical);
}

bool LayoutRebuilder::isUnderWay(const RectTransform& rectangle) {
    const Rebuilds& rebuilds = enginePart<Rebuilds>();
    // Spares the climb, with its search for groups, whenever no layout is running.
    if (rebuilds.underWay.empty()) return false;
    for (const RectTransform* at = &rectangle; at; at = groupAbove(*at))
        if (rebuilds.has(at)) return true;
    return false;
}

void LayoutRebuilder::Rebuild(CanvasUpdate stage) {
    if (stage != CanvasUpdate::Layout) return;
    // Erased before the rebuild, so that a mark made during it is queued again. The stored id
    // serves even when the target is gone.
    enginePart<Rebuilds>().queued.erase(m_id);
    RebuildImmediately(m_target.get());
}

bool LayoutRebuilder::Equals(const Object* other) const {
    // Two rebuilders are equal when they have the same target id. The type is compared first, as
    // another object may have the same hash code.
    return other && other->type().is(Type) && other->GetHashCode() == m_id;
}

std::string LayoutRebuilder::ToString() const {
    return "the layout of " + (m_target ? m_target->ToString() : "null");
}

} // namespace OmbraEngine::UI
