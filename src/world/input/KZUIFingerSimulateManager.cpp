/*
 * Keeps the simulated fingers on a canvas of their own, and in each Update passes their touches to
 * InputEx as one list. Instance finds or makes the manager and its canvas, and has to come before
 * NewFinger. The canvas is destroyed with the last finger, so a caller that wants another finger
 * must ask for Instance again. Manager, canvas and fingers are held weakly, so one that was
 * destroyed elsewhere reads as null.
 */
#include "world/input/KZUIFingerSimulateManager.h"

#include "assets/ResourceManager.h"
#include "engine/ui/Canvas.h"
#include "host/StopGameCleaner.h"
#include "host/input/InputEx.h"
#include "host/lua/EntryPoint.h"
#include "host/scene/LayerDef.h"
#include "ui/graphics/GraphicRaycaster.h"
#include "ui/layout/CanvasScaler.h"

#include <fmt/format.h>

using namespace OmbraEngine;

constinit TypeInfo KZUIFingerSimulateManager::Type{
    describe<KZUIFingerSimulateManager, ScriptBehaviour>("KZUIFingerSimulateManager")};

static Weak<KZUIFingerSimulateManager> fingerManager;

KZUIFingerSimulateManager* KZUIFingerSimulateManager::Instance() {
    // A static local, so the cleaner is registered once however often this is called.
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register(ClearStaticState);
    if (!fingerManager) {
        const EntryPoint* application = EntryPoint::Instance();
        if (isNull(application)) return nullptr;
        fingerManager = application->sceneNode()->getOrAddComponent<KZUIFingerSimulateManager>();
    }
    // Checked at every call, because the canvas may have gone with the last finger while the
    // manager stayed.
    if (!fingerManager->IsCanvasExists()) fingerManager->InitCanvas();
    return fingerManager.get();
}

void KZUIFingerSimulateManager::ClearStaticState() {
    DestroyImmediate(std::exchange(fingerManager, nullptr).get());
}

// A finger that is down would stay there for good.
void KZUIFingerSimulateManager::OnDestroy() {
    if (!m_state.fingers.empty()) InputEx::SetSimuTouches({});
    Destroy(std::exchange(m_state.canvas, nullptr).get());
}

void KZUIFingerSimulateManager::InitCanvas() {
    SceneNode* node = SceneNode::Create("Canvas");
    node->setLayer(OmbraAssist::LayerDef::UI);
    node->AddComponent<Canvas>()->setRenderMode(RenderMode::ScreenSpaceOverlay);
    node->AddComponent<UI::CanvasScaler>();
    // Without a raycaster the pointer would not reach the widgets, and they could be neither
    // dragged nor switched.
    node->AddComponent<UI::GraphicRaycaster>();
    m_state.canvas = node;
}

bool KZUIFingerSimulateManager::NewFinger(float posX, float posY) {
    const auto loaded = AssetUtility::ResourceManager::Instance().LoadResource(widgetPath);
    SceneNode* original = as<SceneNode>(loaded.asset.get());
    if (!original) throw NullReferenceException(fmt::format("there is no template in {}", widgetPath));
    // Tested before the template is copied, so that a failure leaves no stray widget behind.
    if (!IsCanvasExists())
        throw NullReferenceException("the fingers' canvas is gone: get the Instance again");

    auto* finger = as<SceneNode>(Instantiate(original))->AddComponent<KZUIFingerSimulate>();
    finger->manager = this;
    finger->transform()->setParent(m_state.canvas->transform());
    finger->transform()->setPosition({posX, posY, 0});
    m_state.fingers.emplace_back(finger);
    return true;
}

void KZUIFingerSimulateManager::OnDeleteFinger(int fingerId) {
    // Entries whose widget is already gone are skipped, since they have no node to ask for an id.
    const auto found = std::ranges::find_if(
        m_state.fingers, [&](const auto& finger) { return finger && finger->ID() == fingerId; });
    if (found == m_state.fingers.end())
        throw HostException("KeyNotFoundException", fmt::format("there is no finger {}", fingerId));
    // Fetched first, because the erasure invalidates found.
    SceneNode* widget = (*found)->sceneNode();
    m_state.fingers.erase(found);
    DeleteSelfCanvasIfEmpty();
    Destroy(widget);
    // Destroy leaves the node usable for now, so it is switched off to disappear at once.
    widget->SetActive(false);
}

void KZUIFingerSimulateManager::DeleteSelfCanvasIfEmpty() {
    if (!m_state.fingers.empty() || !IsCanvasExists()) return;
    Destroy(std::exchange(m_state.canvas, nullptr).get());
    // Sent right away, so that no touch of the removed finger lingers until the next Update.
    InputEx::SetSimuTouches({});
}

// takeTouch uses up beginnings and ends. A second call in the same frame would replace a Began by
// a Moved.
void KZUIFingerSimulateManager::UpdateSimuTouches() { InputEx::SetSimuTouches(GetTouchInfo()); }

std::vector<SimuTouch> KZUIFingerSimulateManager::GetTouchInfo() {
    // The canvas is looked at only if a finger was dropped here. Otherwise the empty one that
    // Instance has just made would be gone before NewFinger could use it.
    if (std::erase_if(m_state.fingers, [](const auto& finger) { return !finger; }) > 0)
        DeleteSelfCanvasIfEmpty();
    std::vector<SimuTouch> touches;
    for (const auto& finger : m_state.fingers)
        if (const auto touch = finger->takeTouch()) touches.push_back(*touch);
    return touches;
}
