/*
 * Sorts canvases into roots and nested ones, passes settings down from the canvases above, and
 * numbers the renderers below a root in drawing order. Roots are listed in the update registry,
 * whose m_ordered flag says whether the list is still in order. Changes to the tree or to settings
 * mostly just clear that flag or the root's isNumbered. The work is done when numberDepths is next
 * called, and it returns at once if nothing was cleared.
 */
#include "engine/ui/Canvas.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/graphics/BuiltInAssets.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/CanvasRenderer.h"
#include "engine/ui/CanvasUpdateRegistry.h"
#include "util/object/Field.h"

namespace OmbraEngine {

constinit TypeInfo Canvas::Type{describe<Canvas, Behaviour>("OmbraEngine.Canvas")};

std::span<const Field> Canvas::fields() {
    static constexpr Field all[]{
        stored<&Canvas::m_renderMode>("renderMode"),
        stored<&Canvas::m_worldCamera>("worldCamera"),
        stored<&Canvas::m_scaleFactor>("scaleFactor"),
        stored<&Canvas::m_planeDistance>("planeDistance"),
        stored<&Canvas::m_referencePixelsPerUnit>("referencePixelsPerUnit"),
        stored<&Canvas::m_targetDisplay>("targetDisplay"),
        stored<&Canvas::overridePixelPerfect>("overridePixelPerfect"),
        stored<&Canvas::m_pixelPerfect>("pixelPerfect"),
        stored<&Canvas::m_overrideSorting>("overrideSorting"),
        stored<&Canvas::m_sortingOrder>("sortingOrder"),
        stored<&Canvas::m_sortingLayer>("sortingLayerID"),
        stored<&Canvas::sortingGridNormalizedSize>("sortingGridNormalizedSize"),
        stored<&Canvas::normalizedSortingGridSize>("normalizedSortingGridSize"),
        stored<&Canvas::additionalShaderChannels>("additionalShaderChannels"),
    };
    return all;
}

void Canvas::ForceUpdateCanvases() { CanvasUpdateRegistry::instance().playPass(); }

Material* Canvas::GetDefaultCanvasMaterial() {
    return enginePart<BuiltInAssets>().material(BuiltInAssets::Use::Interface);
}

// ---- Among the other canvases

Canvas* Canvas::on(const SceneNode& node) {
    // A canvas that has left is passed over, so the search goes on with the nodes above it.
    for (const Ref<Component>& component : node.components())
        if (&component->type() == &Type && !static_cast<Canvas&>(*component).hasLeft())
            return static_cast<Canvas*>(component.get());
    return nullptr;
}

Canvas* Canvas::nearest(const SceneNode* node) {
    // A null node gives null, so a canvas at the top of the tree can ask for the one above it.
    for (; node; node = node->parent())
        if (Canvas* canvas = on(*node)) return canvas;
    return nullptr;
}

// Its OnEnable may be yet to come, when a whole branch is switched on.
Canvas* Canvas::of(const SceneNode& node) {
    Canvas* canvas = nearest(&node);
    while (canvas && !(canvas->enabled() && canvas->loadedAndActive())) canvas = canvas->outer();
    return canvas;
}

// Disabled canvases count too: switching off an outer canvas doesn't turn a nested one into a
// root.
Canvas* Canvas::outer() const { return nearest(sceneNode()->parent()); }

// Climbs until there is no canvas above. One that stands alone is its own root, so the result is
// not null.
Canvas* Canvas::rootCanvas() const {
    const Canvas* root = this;
    while (const Canvas* above = root->outer()) root = above;
    return const_cast<Canvas*>(root);
}

void Canvas::OnEnable() { UIListener::tellBranch(*sceneNode(), &UIListener::onCanvasChanged); }

void Canvas::OnDisable() {
    // Settles its own place first, so that the branch finds the list of roots up to date when it
    // is told.
    findPlace();
    UIListener::tellBranch(*sceneNode(), &UIListener::onCanvasChanged);
}

void Canvas::OnDestroy() {
    renumber();
    if (!enabled()) UIListener::tellBranch(*sceneNode(), &UIListener::onCanvasChanged); // it hid them
}

// Called after a change of parent or of a canvas, and when this one is disabled. It marks the root
// it has now. For a move, onBeforeParentChanged has marked the old one beforehand.
void Canvas::findPlace() {
    CanvasUpdateRegistry& registry = CanvasUpdateRegistry::instance();
    const bool isRoot = isActiveAndEnabled() && isRootCanvas();
    // The list is touched on a change alone, so repeated calls neither add a root twice nor spoil
    // the order.
    if (std::exchange(m_state.isListedAsRoot, isRoot) != isRoot) {
        if (isRoot)
            registry.m_roots.push_back(this);
        else
            std::erase(registry.m_roots, this);
        registry.m_ordered = false;
    }
    renumber();
    takeRectangle();
}

// ---- Settings

void Canvas::setRenderMode(RenderMode mode) {
    // Sets this canvas's own value, while the getter answers with the root's. On a nested canvas
    // it shows once that becomes a root.
    m_renderMode = mode;
    renumber();
    takeRectangle();
}

Camera* Canvas::worldCamera() const { return rootCanvas()->m_worldCamera.get(); }

void Canvas::setWorldCamera(Camera* camera) {
    m_worldCamera = camera;
    renumber();
    takeRectangle();
}

void Canvas::setScaleFactor(float factor) {
    const bool changes = std::exchange(m_scaleFactor, factor) != factor;
    // The rectangle comes before the listeners, so they meet it as the new factor leaves it. They
    // are told on a real change alone.
    takeRectangle();
    if (changes && !destroyed()) UIListener::tellBranch(*sceneNode(), &UIListener::onCanvasScaleChanged);
}

void Canvas::setPlaneDistance(float distance) {
    m_planeDistance = distance;
    takeRectangle();
}

void Canvas::setReferencePixelsPerUnit(float pixels) { m_referencePixelsPerUnit = pixels; }

bool Canvas::pixelPerfect() const {
    // Climbs to the first canvas that overrides, or to the root, whose own value holds whether it
    // overrides or not.
    const Canvas* above = overridePixelPerfect ? nullptr : outer();
    return above ? above->pixelPerfect() : m_pixelPerfect;
}

// ---- Sorting

const Canvas& Canvas::sortingCanvas() const {
    // Goes up in the same way. Sorting order, layer and render order are all read from the canvas
    // found, so they come from one place.
    const Canvas* above = m_overrideSorting ? nullptr : outer();
    return above ? above->sortingCanvas() : *this;
}

void Canvas::setOverrideSorting(bool overrides) {
    // Told as a change of canvas, which leads to findPlace and a new numbering, because the root's
    // list of sorting canvases depends on this flag.
    if (std::exchange(m_overrideSorting, overrides) != overrides)
        UIListener::tellBranch(*sceneNode(), &UIListener::onCanvasChanged);
}

void Canvas::setSortingOrder(int order) {
    // The depths stay valid, since the numbering doesn't look at the order. The same goes for the
    // layer below.
    if (std::exchange(m_sortingOrder, order) != order) CanvasUpdateRegistry::instance().m_ordered = false;
}

void Canvas::setSortingLayerID(int id) {
    if (std::exchange(m_sortingLayer, id) != id) CanvasUpdateRegistry::instance().m_ordered = false;
}

std::string Canvas::sortingLayerName() const { return SortingLayer::IDToName(sortingLayerID()); }
void Canvas::setSortingLayerName(std::string_view name) { setSortingLayerID(SortingLayer::NameToID(name)); }
int Canvas::cachedSortingLayerValue() const { return SortingLayer::GetLayerValueFromID(sortingLayerID()); }

bool Canvas::numberDepths() {
    // Meant for a root, because renumber clears the flag there. It is set before the walk, and the
    // next call returns false until something clears it.
    if (std::exchange(m_state.isNumbered, true)) return false;
    m_sortingCanvases.clear();
    int depth = 0;
    number(*sceneNode(), true, depth);
    return true;
}

// Walks the branch from the top down. The depth is shared by the whole walk, while isShown is a
// copy, so a disabled canvas hides its own branch and not its siblings.
void Canvas::number(const SceneNode& node, bool isShown, int& depth) {
    // Renderers below an inactive node are not reached and keep the depth they had.
    if (!node.activeInHierarchy()) return;
    if (Canvas* canvas = on(node)) {
        isShown = isShown && canvas->enabled();
        // The walk meets outer canvases first, so this list has the root ahead of those nested in
        // it.
        if (isShown && (canvas == this || canvas->m_overrideSorting)) m_sortingCanvases.emplace_back(canvas);
    }
    // A node's renderer is numbered before its children, which puts them in front. A shown parent,
    // a hidden child and a shown child get 0, -1 and 1: hidden ones use up no number.
    for (const Ref<Component>& component : node.components())
        if (&component->type() == &CanvasRenderer::Type)
            static_cast<CanvasRenderer&>(*component).m_drawn.depth = isShown ? depth++ : -1;
    for (const Ref<SceneNode>& child : node.transform()->children()) number(*child, isShown, depth);
}

} // namespace OmbraEngine
