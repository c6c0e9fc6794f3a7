/*
 * Keeps floating texts in two lists: Create moves an entry from mUnused to mList, or builds one if
 * none is left, Update animates those in mList, and free moves them back. Callbacks are only
 * queued while a list is being changed, and tellDisappeared runs them afterwards. The font, the
 * default curves and the label counter are an engine part that all instances share until
 * ClearStaticState replaces it.
 */
#include "ui/hud/HUDText2.h"

#include "assets/ResourceManager.h"
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "host/StopGameCleaner.h"
#include "ui/text/Shadow.h"
#include "ui/text/Text.h"

using namespace OmbraEngine;

constinit TypeInfo HUDText2::Type{describe<HUDText2, ScriptBehaviour>("HUDText2")};

namespace {

// What all floating texts share: a part of the engine.
struct FloatingTexts {
    // The curves are read at the age in seconds, not at a share of liftTime: by default a text is
    // opaque at 0.5 and gone at 1, however long it lives.
    Ref<AnimationCurve> defAlphaCurve = make<AnimationCurve>(std::vector<Keyframe>{{0.5f, 1}, {1, 0}});
    Ref<AnimationCurve> defScaleCurve = make<AnimationCurve>(std::vector<Keyframe>{{0, 0.1f}, {0.25f, 1}});
    Ref<Font> mTrueTypeFont;
    unsigned counter = 0; // names the labels
    Weak<SceneNode> sCacheRoot;
};

const bool textsAreCleared = StopGameCleaner::Register(HUDText2::ClearStaticState);

// Scripts can reach the labels, and destroy them.
bool isBroken(const HUDText2::Entry& entry) { return !entry.label || !entry.shadow || !entry.canvasRenderer; }

} // namespace

void HUDText2::CreateFont(std::string_view path) {
    AssetUtility::ResourceManager::Instance().AsyncLoadResourceManuallyAndCleanUp(
        path, {}, [](std::int32_t, EngineObject* asset) {
            // The part is looked up when the font arrives, not when it is requested. A failed load
            // keeps the font there was.
            if (asset) enginePart<FloatingTexts>().mTrueTypeFont = as<Font>(asset);
        });
}

void HUDText2::CreateCache() {
    Weak<SceneNode>& root = enginePart<FloatingTexts>().sCacheRoot;
    if (root) return;
    root = SceneNode::Create("HudTextEntryCache");
    root->SetActive(false);
    DontDestroyOnLoad(root.get());
}

void HUDText2::ClearStaticState() {
    // Putting a fresh part in place also drops the font, restarts the counter and restores the
    // default curves.
    Destroy(std::exchange(enginePart<FloatingTexts>(), {}).sCacheRoot.get());
}

HUDText2::Entry HUDText2::CreateEntry() {
    SceneNode* node = SceneNode::Create(std::to_string(enginePart<FloatingTexts>().counter++), transform());
    Entry entry;
    entry.label = node->AddComponent<UI::Text>();
    entry.label->setAlignment(TextAnchor::MiddleCenter);
    entry.label->setSupportRichText(false);
    entry.label->raycastTarget = false;
    entry.label->setHorizontalOverflow(HorizontalWrapMode::Overflow);
    entry.shadow = node->AddComponent<UI::Shadow>();
    entry.canvasRenderer = entry.label->canvasRenderer();
    return entry;
}

void HUDText2::Add(const HUDTextItem& item) {
    if (!enabled()) return;
    // Below an inactive node nothing has run Update, so this frees what has expired and lets
    // Create use it again.
    updateIfHidden();
    Create(item);
}

HUDText2::Entry& HUDText2::Create(const HUDTextItem& item) {
    while (!mUnused.empty() && isBroken(mUnused.back())) mUnused.pop_back();
    if (mUnused.empty()) mUnused.push_back(CreateEntry());
    // Splicing moves the list node itself, so the entry keeps its address. The reference returned
    // here and the search in Delete depend on that.
    mList.splice(mList.end(), mUnused, std::prev(mUnused.end()));

    const FloatingTexts& shared = enginePart<FloatingTexts>();
    Entry& entry = mList.back();
    entry.bornTime = Engine::current().time.unscaledTime;
    entry.liftTime = item.liftTime;
    entry.initOffset = item.offset;
    entry.moveSpeed = item.moveSpeed;
    entry.useGravity = item.useGravity;
    entry.canOverlapped = item.canOverlapped;
    entry.alphaCurve = item.alphaCurve ? item.alphaCurve : shared.defAlphaCurve;
    entry.scaleCurve = item.scaleCurve ? item.scaleCurve : shared.defScaleCurve;

    UI::Text& label = *entry.label;
    label.sceneNode()->SetActive(true);
    label.setFont(shared.mTrueTypeFont ? shared.mTrueTypeFont.get() : nullptr);
    label.setFontSize(item.fontSize);
    label.setColor(item.color);
    label.transform()->setLocalScale({}); // nothing shows before its first update
    label.setText(item.text.value_or(""));

    UI::Shadow& shadow = *entry.shadow;
    // A label that is used again still has the shadow of its last text, so this is set both ways.
    shadow.setEnabled(item.useShadow);
    if (item.useShadow) {
        shadow.setEffectColor(item.shadowColor);
        shadow.setEffectDistance(item.shadowDistance);
        shadow.setUseGraphicAlpha(item.shadowUseGraphicAlpha);
    }
    return entry;
}

void HUDText2::Delete(const Entry& entry) {
    // Entries are told apart by address, so a copy of one is not found and frees nothing.
    const auto found = std::ranges::find(mList, &entry, [](const Entry& each) { return &each; });
    if (found != mList.end()) free(found);
    tellDisappeared();
}

void HUDText2::Clear() {
    while (!mList.empty()) free(mList.begin());
    tellDisappeared();
}

void HUDText2::free(Entries::iterator entry) {
    // The iterator stays valid after the splice, now pointing into mUnused. The label isn't
    // deactivated, only made transparent.
    mUnused.splice(mUnused.end(), mList, entry);
    if (entry->canvasRenderer) entry->canvasRenderer->color.a = 0;
    // The callback is taken out, so that the entry's next text can't inherit it. The position is
    // read now, because the label may already show another text when the callback runs.
    if (OnEntryDisappear callback = std::exchange(entry->onDisappear, {}))
        m_toBeTold.push_back(
            std::bind_front(callback, entry->label ? entry->label->transform()->localPosition() : Vector3{}));
}

void HUDText2::tellDisappeared() {
    // The queue is moved to a local vector first, since a callback may add or clear texts and so
    // queue more during the loop.
    for (const auto& tell : std::vector(std::move(m_toBeTold))) guarded("OnEntryDisappear", tell);
}

// From the newest to the oldest, since the newer ones push the older ones up.
void HUDText2::Update() {
    const double now = Engine::current().time.unscaledTime;
    float height = 0;
    for (auto after = mList.end(); after != mList.begin();) {
        // `after` stays on the entry behind the current one, so it remains valid when free takes
        // the current one out of the list, and the next round goes on with the older neighbour.
        const auto entry = std::prev(after);
        const float age = static_cast<float>(now - entry->bornTime);
        if (age > entry->liftTime || isBroken(*entry)) {
            free(entry);
            continue;
        }
        after = entry;

        UI::Text& label = *entry->label;
        Vector3 place = entry->initOffset + entry->moveSpeed.xy().withZ(0) * age;
        // With a moveSpeed.y of 50 a text is back at its starting height after half a second: 25
        // up, and 100 * 0.25 = 25 down.
        if (entry->useGravity) place.y -= 100 * age * age;
        if (!entry->canOverlapped) {
            place.y += height;
            // At font size 20 each stacked text lifts the older ones by 30, so three of them stand
            // at 0, 30 and 60.
            height += std::nearbyint(float(label.fontSize()) * 1.5f);
        }
        const float size = std::fmax(entry->scaleCurve->Evaluate(age), 0.001f);
        Transform& node = *label.transform();
        node.setLocalPosition(place);
        node.setLocalScale({size, size, 1});
        entry->canvasRenderer->color.a = entry->alphaCurve->Evaluate(age);
        // Takes back what OnDisable did. The check is needed because updateIfHidden also comes
        // here while the node is inactive.
        if (!label.enabled() && isActiveAndEnabled()) label.setEnabled(true);
    }
    tellDisappeared();
}

void HUDText2::updateIfHidden() {
    if (enabled() && !isActiveAndEnabled()) Update();
}

void HUDText2::OnDisable() {
    // The loop uses label and shadow unchecked, so entries that have lost them must go first.
    mList.remove_if(isBroken);
    for (const Entry& entry : mList) {
        entry.label->setEnabled(false);
        entry.shadow->setEnabled(false);
    }
}
