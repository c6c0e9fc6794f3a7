/*
 * Draws a UI element through the canvas renderer on its node. Changes set dirty flags and queue
 * the graphic in CanvasUpdateRegistry; Rebuild later turns the flags into a mesh, from
 * OnPopulateMesh and the mesh modifiers, and into a material and a texture. The dirty setters
 * ignore an inactive graphic, which is why OnEnable marks everything. The class also enters itself
 * in GraphicRegistry under its canvas, answers raycasts and runs colour fades.
 */
#include "ui/graphics/Graphic.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/graphics/Texture2D.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/RectTransformUtility.h"
#include "ui/graphics/ColorTween.h"
#include "ui/graphics/GraphicRegistry.h"
#include "ui/graphics/HexColor.h"
#include "ui/graphics/Modifiers.h"
#include "ui/graphics/VertexHelper.h"
#include "ui/layout/LayoutRebuilder.h"
#include "util/math/Stored.h"

#include <algorithm>

namespace OmbraEngine::UI {

constinit TypeInfo Graphic::Type{describe<Graphic, EventSystems::UIBehaviour>("OmbraEngine.UI.Graphic")};

std::span<const Field> Graphic::fields() {
    static constexpr Field all[]{
        stored<&Graphic::m_material>("m_Material"),
        stored<&Graphic::m_color>("m_Color"),
        stored<&Graphic::raycastTarget>("m_RaycastTarget"),
    };
    return all;
}

namespace {

struct SharedTexture : Ref<Texture> {}; // none until the first graphic is enabled

} // namespace

// ---- In its canvas

Canvas* Graphic::canvas() const { return Canvas::of(*sceneNode()); }

// Looks the renderer up, or adds one, when the stored reference is empty, so callers need no setup
// of their own.
CanvasRenderer* Graphic::canvasRenderer() const {
    if (!m_state.renderer) m_state.renderer = sceneNode()->getOrAddComponent<CanvasRenderer>();
    return m_state.renderer.get();
}

// Gets the current canvas when the graphic is enabled or has a new parent, and null when it is
// disabled.
void Graphic::enlist(const Canvas* canvas) { GraphicRegistry::instance().move(*this, canvas); }

void Graphic::OnEnable() {
    if (Ref<Texture>& shared = enginePart<SharedTexture>(); !shared) shared = Texture2D::blackTexture();
    canvasRenderer();
    enlist(canvas());
    SetAllDirty();
}

void Graphic::OnDisable() {
    enlist(nullptr);
    CanvasUpdateRegistry::cancel(*this);
    // Reads the stored reference instead of calling canvasRenderer(), which could add a new
    // component during the switch-off.
    if (CanvasRenderer* renderer = m_state.renderer.get()) {
        renderer->mesh = Ref<Mesh>();
        renderer->material = nullptr;
        renderer->texture = nullptr;
    }
    LayoutRebuilder::MarkForRebuild(rectTransform());
}

void Graphic::onSizeChanged() {
    SetVerticesDirty();
    // A size set by a layout pass that is under way must not ask for another pass; the vertices
    // depend on the size in either case.
    if (isActiveAndEnabled() && !LayoutRebuilder::isUnderWay(*rectTransform())) SetLayoutDirty();
}

// Marks the layout while the old parent is still in place; onParentChanged marks it again under
// the new one.
void Graphic::onBeforeParentChanged() { LayoutRebuilder::MarkForRebuild(rectTransform()); }

void Graphic::onParentChanged() {
    enlist(canvas());
    SetAllDirty();
}

void Graphic::resizeTo(Vector2 size) {
    RectTransform::Placement placement = rectTransform()->placement();
    // With both anchors at one point the rectangle no longer stretches with its parent, and
    // sizeDelta is its size.
    placement.anchorMax = placement.anchorMin;
    placement.sizeDelta = size;
    rectTransform()->setPlacement(placement);
}

// Null tells the callers to leave their values unadjusted: without a canvas, in world space, or at
// a scale factor of 0.
const Canvas* Graphic::pixelPerfectCanvas() const {
    const Canvas* on = canvas();
    const bool snaps =
        on && on->pixelPerfect() && on->renderMode() != RenderMode::WorldSpace && on->scaleFactor() != 0;
    return snaps ? on : nullptr;
}

Vector2 Graphic::PixelAdjustPoint(Vector2 point) const {
    const Canvas* on = pixelPerfectCanvas();
    return on ? RectTransformUtility::PixelAdjustPoint(point, *transform(), *on) : point;
}

Rect Graphic::GetPixelAdjustedRect() const {
    const Canvas* on = pixelPerfectCanvas();
    return on ? RectTransformUtility::PixelAdjustRect(*rectTransform(), *on) : rectTransform()->rect();
}

// Walks from the node towards the root and fails as soon as an enabled filter rejects the point. A
// canvas that overrides the sorting ends the walk once its node has been dealt with. A group that
// ignores its parents turns off the groups further up, while other filters there still count.
bool Graphic::Raycast(Vector2 screenPoint, Camera* eventCamera) const {
    if (!isActiveAndEnabled()) return false;
    bool groupsCount = true;
    for (const SceneNode* node = sceneNode(); node; node = node->parent()) {
        bool isLast = false, isLastForGroups = false;
        for (Component* component : node->GetComponents<Component>()) {
            if (!component->isActiveAndEnabled()) continue;
            if (const auto* canvas = as<Canvas>(component)) isLast |= canvas->overrideSorting();
            if (const auto* group = as<CanvasGroup>(component)) {
                // Skips the filter test below as well, so this group has no say.
                if (!groupsCount) continue;
                isLastForGroups |= group->ignoreParentGroups();
            }
            auto* filter = as<IRaycastFilter>(component);
            if (filter && !filter->TestRaycastLocation(screenPoint, eventCamera)) return false;
        }
        // A filter's code may have switched this graphic off.
        if (!isActiveAndEnabled()) return false;
        if (isLast) break;
        // Applied after the whole node, so that the order of the components on it does not matter.
        groupsCount &= !isLastForGroups;
    }
    return true;
}

// ---- Colours and materials

void Graphic::ChangeColorHex(std::optional<std::string_view> code) {
    // Stored before the code is looked at, so the old colour is kept even when a null code throws.
    m_state.resortedColor = color();
    if (!code) throw NullReferenceException("the colour code is null");
    setColor(colorFromHex(*code));
}

void Graphic::CrossFadeColor(Color target, float duration, bool ignoreTimeScale, bool useAlpha, bool useRGB) {
    if (!useAlpha && !useRGB) return;
    CanvasRenderer* renderer = canvasRenderer();
    // Stopped before the comparison below: a running fade would otherwise move on from a colour
    // that already equals the target.
    if (m_state.tween) StopRoutine(std::exchange(m_state.tween, 0));
    if (renderer->color == target) return;
    const ColorTween tween{renderer->color, target, duration, ignoreTimeScale, useAlpha, useRGB};
    // Without a duration, or on an inactive node, the target is applied at once with progress 1.
    if (duration > 0 && sceneNode()->activeInHierarchy())
        m_state.tween = StartRoutine(ColorTween::play(tween, renderer));
    else
        tween.apply(renderer->color, 1);
}

void Graphic::CrossFadeAlpha(float alpha, float duration, bool ignoreTimeScale) {
    // The black never shows, because useRGB is false and just the alpha is taken.
    CrossFadeColor(Color::black().withAlpha(alpha), duration, ignoreTimeScale, true, false);
}

Material* Graphic::defaultGraphicMaterial() { return Canvas::GetDefaultCanvasMaterial(); }

void Graphic::setMaterial(Material* material) {
    if (std::exchange(m_material, material) != material) SetMaterialDirty();
}

Material* Graphic::materialForRendering() const {
    Material* result = material();
    // The modifiers form a chain: each gets the material that the one before it returned.
    for (IMaterialModifier* modifier : sceneNode()->GetComponents<IMaterialModifier>())
        result = modifier->GetModifiedMaterial(result);
    return result;
}

Texture* Graphic::mainTexture() const { return enginePart<SharedTexture>().get(); }

Texture* Graphic::textureOfMaterial() const {
    Texture* texture = material()->mainTexture();
    // The qualified name picks the version of this class even where a derived one overrides
    // mainTexture, so an override can call this method without ending up in itself.
    return texture ? texture : Graphic::mainTexture();
}

// ---- Rebuilding

void Graphic::SetAllDirty() {
    SetLayoutDirty();
    SetVerticesDirty();
    SetMaterialDirty();
}

void Graphic::SetLayoutDirty() {
    if (!isActiveAndEnabled()) return;
    LayoutRebuilder::MarkForRebuild(rectTransform());
    tellCallbacks(Dirt::Layout);
}

void Graphic::SetVerticesDirty() {
    if (!isActiveAndEnabled()) return;
    m_state.verticesDirty = true;
    queueIfDirty();
    tellCallbacks(Dirt::Vertices);
}

void Graphic::SetMaterialDirty() {
    if (!isActiveAndEnabled()) return;
    m_state.materialDirty = true;
    queueIfDirty();
    tellCallbacks(Dirt::Material);
}

void Graphic::queueIfDirty() {
    if (isActiveAndEnabled() && (m_state.verticesDirty || m_state.materialDirty))
        CanvasUpdateRegistry::instance().queueGraphics(*this);
}

void Graphic::addCallback(Dirt kind, OmbraAction* action) {
    if (action) m_state.callbacks.emplace_back(kind, action);
}

void Graphic::removeCallback(Dirt kind, OmbraAction* action) {
    auto& callbacks = m_state.callbacks;
    // Erases one match, so an action that was added twice has to be removed twice.
    const auto found = std::ranges::find(callbacks, std::pair(kind, Ref(action)));
    if (found != callbacks.end()) callbacks.erase(found);
}

void Graphic::tellCallbacks(Dirt kind) {
    // Goes through a copy, as a callback may add or remove others. The count skips those removed
    // in the meantime; those added are first told next time.
    for (const auto& callback : std::vector(m_state.callbacks))
        if (callback.first == kind && std::ranges::count(m_state.callbacks, callback))
            callback.second->Invoke();
}

// The flags go first: what becomes dirty during the build is built again in the next pass.
void Graphic::Rebuild(CanvasUpdate stage) {
    // Leaves before the flags are cleared, so a culled graphic stays dirty until a later rebuild.
    if (stage != CanvasUpdate::PreRender || !isActiveAndEnabled() || canvasRenderer()->cull) return;
    if (std::exchange(m_state.verticesDirty, false)) UpdateGeometry();
    // Asked again, because code run by UpdateGeometry may have switched the graphic off.
    if (isActiveAndEnabled() && std::exchange(m_state.materialDirty, false)) UpdateMaterial();
}

void Graphic::OnPopulateMesh(VertexHelper& mesh) {
    mesh.addRectangle(GetPixelAdjustedRect(), color().toColor32());
}

void Graphic::UpdateGeometry() {
    if (const Ref<Mesh>& old = canvasRenderer()->mesh) old->Clear(); // after a failure nothing is drawn
    const Ref<VertexHelper> mesh = make<VertexHelper>();
    // A negative width or height leaves the mesh empty, but the modifiers still run on it.
    if (const Vector2 size = rectTransform()->size(); size.x >= 0 && size.y >= 0) OnPopulateMesh(*mesh);
    // Uses an index and reads the size anew in each round, since a modifier may change the list of
    // components or destroy the graphic.
    for (std::size_t i = 0; !destroyed() && i < sceneNode()->components().size(); ++i) {
        Component* component = sceneNode()->components()[i].get();
        auto* effect = as<IMeshModifier>(component);
        if (effect && component->isActiveAndEnabled()) effect->ModifyMesh(*mesh);
    }
    // If a modifier has disabled the graphic, OnDisable has already dropped the mesh, and filling
    // one here would bring it back.
    if (!isActiveAndEnabled()) return;
    Ref<Mesh>& drawn = canvasRenderer()->mesh;
    if (!drawn) drawn = make<Mesh>();
    mesh->FillMesh(*drawn);
}

void Graphic::UpdateMaterial() {
    CanvasRenderer* renderer = canvasRenderer();
    renderer->material = materialForRendering();
    renderer->texture = mainTexture();
}

} // namespace OmbraEngine::UI
