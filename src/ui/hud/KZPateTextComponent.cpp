/*
 * Lends pooled HUDText2 nodes to characters and keeps them over their heads. SetHudTextString2
 * borrows one through AddHudText and passes the item on; LateUpdate then moves it along, and gives
 * it back once its texts are over, unless the character is the host. A waiting node stays active
 * under its root, far out of sight, so the pool must drop those that died with it.
 */
#include "ui/hud/KZPateTextComponent.h"

#include "engine/SceneNode.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/Canvas.h"
#include "host/StopGameCleaner.h"
#include "ui/hud/HUDText2.h"
#include "ui/hud/HUDView.h"
#include "util/math/Stored.h"

using namespace OmbraEngine;

constinit TypeInfo KZPateTextComponent::Type{
    describe<KZPateTextComponent, ScriptBehaviour>("KZPateTextComponent")};

std::span<const Field> KZPateTextComponent::fields() {
    static constexpr Field all[]{
        stored<&KZPateTextComponent::delatPos>("delatPos"),
        stored<&KZPateTextComponent::objRadius>("objRadius"),
        stored<&KZPateTextComponent::isHost>("isHost"),
    };
    return all;
}

Weak<Camera> KZPateTextComponent::gameCamera;
Weak<Transform> KZPateTextComponent::hudRoot;

namespace {

std::vector<Weak<HUDText2>> s_hudTextCacheList; // they wait where they were used, active and out of sight
Weak<SceneNode> s_cacheRoot;

const bool headTextsAreCleared = StopGameCleaner::Register(KZPateTextComponent::ClearStaticState);

void CreateCacheRoot() {
    if (s_cacheRoot) return;
    s_cacheRoot = SceneNode::Create("HudTextCache");
    s_cacheRoot->SetActive(false);
    EngineObject::DontDestroyOnLoad(s_cacheRoot.get());
    HUDText2::CreateCache();
}

// Those in the pool may have died with their root, or hang under an earlier one.
HUDText2& CreateHudText(Transform& root) {
    HUDText2* text = nullptr;
    // The pop runs after every round, so it removes the text that was found as well as the dead
    // ones before it.
    for (; !text && !s_hudTextCacheList.empty(); s_hudTextCacheList.pop_back())
        text = s_hudTextCacheList.back().get();
    // Needs s_cacheRoot, which is why AddHudText calls CreateCacheRoot first.
    if (!text) text = s_cacheRoot->GetComponentInChildren<HUDText2>(true);
    if (!text) text = SceneNode::Create("HUDText2", &root)->AddComponent<HUDText2>();
    text->transform()->SetParent(&root, false);
    text->sceneNode()->setLayer(root.sceneNode()->layer());
    return *text;
}

} // namespace

void KZPateTextComponent::ClearCache() {
    if (s_cacheRoot) {
        for (const Ref<SceneNode>& child : s_cacheRoot->transform()->children()) Destroy(child.get());
        // Detached at once, the destroyed children can't be found by CreateHudText any more.
        s_cacheRoot->transform()->DetachChildren();
    }
    for (const Weak<HUDText2>& text : std::exchange(s_hudTextCacheList, {}))
        if (text) Destroy(text->sceneNode());
}

void KZPateTextComponent::ClearStaticState() {
    Destroy(std::exchange(s_cacheRoot, nullptr).get());
    // Unlike ClearCache, this only forgets the waiting texts and doesn't destroy them.
    s_hudTextCacheList.clear();
    gameCamera = nullptr;
    hudRoot = nullptr;
    maxHeight = 3;
}

void KZPateTextComponent::SetHudTextString2(const HUDTextItem& item) {
    checkAlive();
    if (!hudRoot)
        throw InvalidOperationException("KZPateTextComponent.hudRoot must be set before a text is shown");
    m_state.fixedPos.reset();
    // When hudRoot has changed, the text under the old root goes back to the pool and one is set
    // up under the new root.
    if (m_state.hudText && m_state.hudText->transform()->parent() != hudRoot.get()) ReleaseHudText();
    if (!m_state.hudText) AddHudText();
    m_state.hudText->Add(item);
}

void KZPateTextComponent::HoldOnCurPos() { m_state.fixedPos = transform()->position(); }

void KZPateTextComponent::AddHudText() {
    CreateCacheRoot();
    m_state.hudText = &CreateHudText(*hudRoot);
    SceneNode& node = *m_state.hudText->sceneNode();
    Canvas* canvas = isHost ? node.getOrAddComponent<Canvas>() : node.GetComponent<Canvas>();
    // It stays out of sight until LateUpdate has worked out its place.
    node.transform()->setLocalPosition(HUDView::s_invisiblePos);
    if (canvas) {
        const int order = isHost ? hostSortingOrder : nonhostSortingOrder;
        canvas->setOverrideSorting(order != 0);
        canvas->setSortingOrder(order);
    }
    node.SetActive(true);
}

void KZPateTextComponent::ReleaseHudText() {
    // The member is emptied before Clear, which runs callbacks. One of them may destroy the text,
    // hence the second check below.
    const Weak<HUDText2> text = std::exchange(m_state.hudText, nullptr);
    if (text) text->Clear();
    if (!text) return;
    text->transform()->setLocalPosition(HUDView::s_invisiblePos);
    // At once, since another character may take the node in this very frame.
    DestroyImmediate(text->sceneNode()->GetComponent<Canvas>());
    s_hudTextCacheList.push_back(text);
}

// It can hold a text without ever having been active.
void KZPateTextComponent::sayFarewell() {
    ScriptBehaviour::sayFarewell();
    ReleaseHudText();
}

Vector3 KZPateTextComponent::anchor() const {
    const Vector3 position = transform()->position(),
                  toCamera = gameCamera->transform()->position() - position;
    // Only the horizontal distance counts. With the default limits and a delatPos.y of 2, a camera
    // 5 away allows 5 * 3 / 10 = 1.5, so the height is 1.5; at distance 2 the 0.6 is raised to 1;
    // from 10 on the limit is 3 and the full 2 is used.
    const float distance = Vector2{toCamera.x, toCamera.z}.length();
    const float allowed = distance < maxHeightDistance
                              ? std::max(distance * maxHeight / maxHeightDistance, minHeight)
                              : maxHeight;
    const float height = delatPos.y < minHeight ? minHeight : std::min(delatPos.y, allowed);
    // A held position replaces only the base point; the height still follows from where the
    // character is now.
    return m_state.fixedPos.value_or(position) + Vector3{delatPos.x, height, delatPos.z};
}

void KZPateTextComponent::LateUpdate() {
    if (!m_state.hudText) return;
    // Without this, texts below an inactive node would never expire, and isVisible would stay
    // true.
    m_state.hudText->updateIfHidden();
    if (!m_state.hudText->isVisible()) {
        if (!isHost) ReleaseHudText();
        return;
    }
    // A view also guarantees a gameCamera, which anchor and the projection below use unchecked.
    const HUDView* view =
        HUDView::of(Type, gameCamera.get(), hudRoot ? hudRoot->sceneNode()->GetComponent<Canvas>() : nullptr);
    Transform& node = *m_state.hudText->transform();
    if (!view) return node.setLocalPosition(HUDView::s_invisiblePos);

    const Vector3 head = anchor(), seen = gameCamera->WorldToViewportPoint(head);
    // The viewport runs from 0 to 1, so a head at 1.05 still counts and one at 1.2 doesn't. This
    // is the same margin as the 1.2 in HUDFollowTarget, where the range is -1 to 1.
    const auto isNearView = [](float coordinate) { return coordinate > -0.1f && coordinate < 1.1f; };
    if (!(isNearView(seen.x) && isNearView(seen.y) && seen.z > 0))
        return node.setLocalPosition(HUDView::s_invisiblePos);

    // Keeps the texts equally large on screen at any depth: with a perspective UI camera and a
    // planeDistance of 10, depth 20 gives a scale of 2.
    const float growth = view->growthAt(seen.z);
    node.setLocalScale({growth, growth, 1});
    node.setPosition(view->isSeparate ? view->uiCamera->ViewportToWorldPoint(seen)
                                      : view->correction.MultiplyPoint3x4(head));
}
