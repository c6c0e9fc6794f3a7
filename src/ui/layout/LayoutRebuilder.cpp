#include "ui/layout/LayoutRebuilder.h"

#include "engine/Engine.h"
#include "ui/layout/ILayout.h"
#include "ui/layout/LayoutUtility.h"

#include <algorithm>
#include <unordered_set>

namespace OmbraEngine::UI {

constinit TypeInfo LayoutRebuilder::Type{describe<LayoutRebuilder, Object>("OmbraEngine.UI.LayoutRebuilder")};

namespace {

using LayoutUtility::forEach;
using LayoutUtility::forEachChild;
using LayoutUtility::has;

struct Rebuilds {
    std::unordered_set<std::int32_t> queued; // the ids of the rectangles
    std::vector<const RectTransform*> underWay;

    bool has(const RectTransform* rectangle) const { return std::ranges::count(underWay, rectangle) > 0; }
};

void measure(const SceneNode& node, void (ILayoutElement::*calculate)()) {
    if (!node.transform()->children().empty() && (has<ILayoutElement>(node) || has<ILayoutGroup>(node)))
        forEachChild(node, [&](const SceneNode& child) { measure(child, calculate); });
    forEach<ILayoutElement>(node, [&](ILayoutElement& element) { (element.*calculate)(); });
}

void arrange(const SceneNode& node, void (ILayoutController::*set)()) {
    bool isControlled = false;
    forEach<ILayoutController>(node, [&](ILayoutController& controller) {
        isControlled = true;
        if (!dynamic_cast<ILayoutGroup*>(&controller)) (controller.*set)();
    });
    if (!isControlled) return;
    forEach<ILayoutGroup>(node, [&](ILayoutGroup& group) { (group.*set)(); });
    forEachChild(node, [&](const SceneNode& child) { arrange(child, set); });
}

} // namespace

RectTransform* LayoutRebuilder::groupAbove(const RectTransform& rectangle) {
    RectTransform* parent = rectangle.parentRect();
    return parent && has<ILayoutGroup>(*parent->sceneNode()) ? parent : nullptr;
}

void LayoutRebuilder::MarkForRebuild(RectTransform* rectangle) {
    if (isNull(rectangle)) return;
    RectTransform* root = rectangle;
    while (RectTransform* group = groupAbove(*root)) root = group;
    if (root == rectangle && !has<ILayoutController>(*root->sceneNode())) return;
    if (enginePart<Rebuilds>().queued.insert(root->GetInstanceID()).second)
        CanvasUpdateRegistry::instance().queueLayout(*make<LayoutRebuilder>(*root));
}

void LayoutRebuilder::RebuildImmediately(RectTransform* rectangle) {
    Rebuilds& rebuilds = enginePart<Rebuilds>();
    if (isNull(rectangle) || rebuilds.has(rectangle)) return;
    rebuilds.underWay.push_back(rectangle);
    struct End {
        Rebuilds& rebuilds;
        ~End() { rebuilds.underWay.pop_back(); }
    } end{rebuilds};

    const SceneNode& node = *rectangle->sceneNode();
    measure(node, &ILayoutElement::CalculateLayoutInputHorizontal);
    arrange(node, &ILayoutController::SetLayoutHorizontal);
    if (node.destroyed()) return;
    measure(node, &ILayoutElement::CalculateLayoutInputVertical);
    arrange(node, &ILayoutController::SetLayoutVertical);
}

bool LayoutRebuilder::isUnderWay(const RectTransform& rectangle) {
    const Rebuilds& rebuilds = enginePart<Rebuilds>();
    if (rebuilds.underWay.empty()) return false;
    for (const RectTransform* at = &rectangle; at; at = groupAbove(*at))
        if (rebuilds.has(at)) return true;
    return false;
}

void LayoutRebuilder::Rebuild(CanvasUpdate stage) {
    if (stage != CanvasUpdate::Layout) return;
    enginePart<Rebuilds>().queued.erase(m_id);
    RebuildImmediately(m_target.get());
}

bool LayoutRebuilder::Equals(const Object* other) const {
    return other && other->type().is(Type) && other->GetHashCode() == m_id;
}

std::string LayoutRebuilder::ToString() const {
    return "the layout of " + (m_target ? m_target->ToString() : "null");
}

} // namespace OmbraEngine::UI
