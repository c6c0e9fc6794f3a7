#include "effects/FxCache.h"

#include "effects/EffectLife.h"
#include "effects/FxCacheMan.h"
#include "effects/FxDuration.h"
#include "engine/Engine.h"

using namespace OmbraEngine;
using AssetUtility::ResourceManager;

constinit TypeInfo FxCache::Type{describe<FxCache, ScriptBehaviour>("FxCache")};

FxCacheMan* FxCache::pool() const { return m_pool.get(); }

void FxCache::ResetTransform(Transform& transform) {
    transform.setLocalPosition({});
    transform.setLocalRotation(Quaternion::identity());
    transform.setLocalScale(Vector3::one());
}

// ---- The template

void FxCache::InitWithPrefab(const std::string& path) {
    dropLoad();
    m_name = path;
    m_load.isPending = true;
    const auto answer = [cache = Weak(this), number = m_load.number](std::int32_t, EngineObject* asset) {
        if (cache && cache->m_load.number == number) cache->onLoaded(asset);
    };
    ResourceManager& manager = ResourceManager::Instance();
    m_load.resource = {&manager, manager.AsyncLoadResourceManuallyAndCleanUp(path, {}, answer)};
}

void FxCache::onLoaded(EngineObject* asset) {
    m_load.isPending = false;
    m_load.asset = as<SceneNode>(asset);
    if (const auto* limit = m_load.asset ? m_load.asset->GetComponent<FxDuration>() : nullptr)
        mDuration = limit->duration;
    while (FxOne* player = nextWaiting())
        guarded(m_name, [&] { FixFxOneDuration(*player) ? player->PlayDo() : player->LifeEnd(); });
}

// One at a time, since the callbacks of each may end the others, or start another load here.
FxOne* FxCache::nextWaiting() {
    std::vector<Weak<FxOne>>& waiting = m_load.waiting;
    FxOne* player = nullptr;
    for (; !player && !m_load.isPending && !waiting.empty(); waiting.erase(waiting.begin()))
        player = waiting.front().get();
    return player;
}

void FxCache::dropLoad() {
    ++m_load.number;
    m_load.isPending = false;
    m_load.asset = nullptr;
    DestroyImmediate(std::exchange(m_load.wokenAsset, nullptr).get());
    m_load.resource.release();
    m_name.clear();
    mDuration = -1;
    lastReleaseTime = 0;
}

void FxCache::SetDestroy() {
    const std::vector<Ref<SceneNode>> instances = transform()->children();
    dropLoad();
    while (FxOne* player = nextWaiting()) player->LifeEnd();
    for (const Ref<SceneNode>& instance : instances) DestroyImmediate(instance.get());
}

void FxCache::sayFarewell() {
    ScriptBehaviour::sayFarewell();
    dropLoad();
}

// ---- Its players

bool FxCache::Touch(FxOne& player) {
    if (!m_load.isPending && !m_load.asset) return false;
    player.OnTouch(this);
    player.mName = m_name;
    player.resId = player.m_template.id = m_load.resource.id;
    countUser(player);
    return true;
}

void FxCache::countUser(FxOne& player) {
    if (player.m_life.lender == this) return;
    if (player.m_life.lender) player.m_life.lender->OnFxLifeEndHandler(player);
    player.m_life.lender = this;
    ++m_load.usedCount;
}

void FxCache::OnFxLifeEndHandler(FxOne& player) {
    player.m_life.lender = nullptr;
    --m_load.usedCount;
    lastReleaseTime = Engine::current().time.time;
    std::erase(m_load.waiting, &player);
}

void FxCache::FxEventHandler(FxOne& player, FXEVENT_ENUM event) {
    event == FXEVENT_ENUM::PLAY ? OnPlay(player) : OnStop(player);
}

void FxCache::OnPlay(FxOne& player) {
    if (!player.mFx) {
        countUser(player); // a script may have linked it by hand
        if (m_load.isPending) {
            if (std::ranges::count(m_load.waiting, &player, &Weak<FxOne>::get) == 0)
                m_load.waiting.emplace_back(&player);
            return;
        }
        SceneNode* instance = instanceFor(player);
        if (!instance) return player.LifeEnd();
        const EffectLife life(player);
        player.takeInstance(*instance);
        if (!life.player()) return;
    }
    FixFxOneDuration(player) ? player.OnBeginPlay() : player.LifeEnd();
}

// A new one is cloned below this node too, so that it wakes only when its player knows of it. One that is
// about to be destroyed serves nobody any more, and none serves a player that hangs on it.
SceneNode* FxCache::instanceFor(const FxOne& player) {
    for (const Ref<SceneNode>& instance : transform()->children())
        if (!Engine::current().isDoomed(*instance) && !player.transform()->IsChildOf(instance->transform()))
            return instance.get();
    if (!m_load.asset) return nullptr;
    auto* instance = static_cast<SceneNode*>(Instantiate(m_load.asset.get(), transform(), false));
    if (m_pool) m_pool->onNewInstance(*instance);
    return instance;
}

// Whatever its borrower has done to it, the next one finds it as it has once woken.
bool FxCache::renew(SceneNode& instance) {
    if (!m_load.asset || Engine::current().isDoomed(instance, /*withGuests=*/false)) return false;
    if (!m_load.wokenAsset) m_load.wokenAsset = m_load.asset->wokenClone();
    return instance.becomeLike(*m_load.wokenAsset);
}

void FxCache::OnStop(FxOne& player) {
    std::erase(m_load.waiting, &player);
    SceneNode* instance = player.giveUpInstance();
    if (!instance || instance->isDying()) return;
    const bool canServeAgain = renew(*instance); // a script may hear of it, and destroy them
    if (instance->destroyed()) return;
    instance->SetActive(false);
    if (!canServeAgain) { // a guest, such as a rider, gets the cache time to leave it
        const std::vector<SceneNode*> nodes = instance->branch();
        const bool hasGuests =
            std::ranges::any_of(nodes, [&](SceneNode* node) { return node->isGuestOf(*instance); });
        Destroy(instance, hasGuests ? FxCacheMan::CacheTime : 0);
    }
    if (!destroyed() && !sceneNode()->isDying()) instance->transform()->SetParent(transform(), false);
}

// ---- Durations

float FxCache::CombineDuration(float a, float b) { return a < 0 ? b : b < 0 ? a : std::min(a, b); }

bool FxCache::FixFxOneDuration(FxOne& player) {
    player.mDuration = CombineDuration(player.mDuration, mDuration);
    if (player.mDuration < 0) return true;
    const auto left = float(player.mDuration - (Engine::current().time.time - player.GetStartTime()));
    if (!player.IsPlaying() || !(left > 0)) return false;
    player.DelayLifeEnd(left);
    return true;
}
