/*
 * An entry of a scroll view that holds a view object only while it is shown. It registers with its
 * ScrollRectController when enabled and leaves it in sayFarewell(). Showing borrows a view for the
 * template and places it under the entry; hiding gives it back, and a LayoutElement then keeps its
 * room in the layout.
 */
#include "ui/root/ScrollLayoutElement.h"

#include "engine/SceneNode.h"
#include "engine/ui/RectTransformUtility.h"
#include "host/lua/Callback.h"
#include "ui/layout/LayoutElement.h"
#include "ui/root/ScrollRectController.h"
#include "util/Restore.h"
#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo ScrollLayoutElement::Type{
    describe<ScrollLayoutElement, ScriptBehaviour>("OmbraEngine.UI.ScrollLayoutElement")};

std::span<const Field> ScrollLayoutElement::fields() {
    static constexpr Field all[]{
        stored<&ScrollLayoutElement::m_template>("m_template"),
        stored<&ScrollLayoutElement::m_scrollRectController>("m_scrollRectController"),
    };
    return all;
}

// In the other's space, since a window may just be opening from a scale of 0. The other's edges are drawn in
// a little, or rounding would decide whether neighbours overlap.
bool ScrollLayoutElement::IsRectTransformOverlaps(const RectTransform& other) const {
    // For another rectangle that spans 0 to 100, the area tested is 0.002 to 99.998, so an entry
    // that begins at 99.999 doesn't count as overlapping.
    constexpr Vector2 margin{2e-3f, 2e-3f};
    const Rect area = other.rect();
    return RectTransformUtility::areaIn(other, *rectTransform())
        .overlaps(Rect::fromMinMax(area.min() + margin, area.max() - margin));
}

// For the steps that can't go on without one. The others test the reference themselves and do
// nothing when it is null.
ScrollRectController& ScrollLayoutElement::controller() const {
    if (!m_scrollRectController) throw NullReferenceException(ToString() + " has no ScrollRectController");
    return *m_scrollRectController;
}

void ScrollLayoutElement::OnEnable() {
    if (m_scrollRectController) m_scrollRectController->RegisterScrollElement(*this);
}

void ScrollLayoutElement::sayFarewell() {
    ScriptBehaviour::sayFarewell();
    if (m_scrollRectController) m_scrollRectController->UnresigterScrollElement(*this);
    LuaOmbraEventHandlerImpl::RemoveAllHandlersInChildren(*sceneNode());
    // Drops the callbacks, and with them whatever they hold on to.
    m_callbacks = Callbacks();
}

void ScrollLayoutElement::SetVisible(bool isShown) {
    if (m_scrollRectController) m_scrollRectController->SetScrollElementVisibility(*this, isShown);
}

void ScrollLayoutElement::ShowLayoutElement() {
    if (!m_viewObject)
        if (SceneNode* view = controller().RequestViewInstance(m_template.get())) takeView(*view);
    // Called even if the view was there already or the controller had none to give.
    callBackUnlessUnset(m_callbacks.onShow);
}

void ScrollLayoutElement::takeView(SceneNode& view) {
    m_viewObject = &view;
    Transform& place = *view.transform();
    place.SetParent(transform(), false);
    // The view may come from another parent, so what is left of its old position and scale is
    // wiped. Its pivot and size are kept.
    place.setLocalPosition({});
    place.setLocalScale(Vector3::one());
    if (RectTransform* rectangle = place.asRect())
        rectangle->setPlacement(
            {.pivot = rectangle->pivot(), .anchoredPosition = {}, .sizeDelta = rectangle->sizeDelta()});
    // While the view is there, the slot must not add its remembered size to the layout.
    if (LayoutElement* slot = sceneNode()->GetComponent<LayoutElement>()) slot->setEnabled(false);
    // Last, so that scripts which run on activation find the view in place.
    view.SetActive(true);
}

void ScrollLayoutElement::HideLayoutElement() {
    // The flag stops a callback that hides the same entry again, which would otherwise call itself
    // without end.
    if (!m_viewObject || m_callbacks.isHiding) return;
    {
        const Restore hiding(m_callbacks.isHiding, true); // the callback may well give the entry back
        callBackUnlessUnset(m_callbacks.onHide);
    }
    // The callback may have destroyed the entry. It may also have taken the view away, which is
    // why the view is fetched only after this.
    if (destroyed()) return;
    LayoutElement* slot = sceneNode()->GetComponent<LayoutElement>();
    if (SceneNode* view = m_viewObject.get()) {
        // The entry takes over the size of its view before that leaves: a view of 300 by 80 leaves
        // a slot that prefers 300 by 80, so the entries after it don't jump.
        if (const RectTransform* rectangle = view->transform()->asRect(); rectangle && slot) {
            slot->setPreferredWidth(rectangle->sizeDelta().x);
            slot->setPreferredHeight(rectangle->sizeDelta().y);
        }
        controller().CacheViewInstance(*view, m_template.get());
        m_viewObject = nullptr;
    }
    // Checked once more, as giving the view back can run code that destroys the slot.
    if (!isNull(slot)) slot->setEnabled(true);
}

} // namespace OmbraEngine::UI
