/*
 * Lends players to whoever asks for an effect, and keeps the stock behind them: a cache for each
 * template path, spare caches, idle players and the running cost. A request checks the budget,
 * stops less important effects if it must, finds or starts the cache, and links a player to it
 * through Touch(). store() shelves a player for reuse or destroys it, and Update() empties caches
 * that have long been unused. Stopping an effect runs callbacks that may come back into the pool,
 * so loops that trigger them work on copies of the lists.
 */
#include "effects/FxCacheMan.h"

#include "effects/EffectLife.h"
#include "effects/FxCache.h"
#include "effects/FxLOD.h"
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "host/StopGameCleaner.h"
#include "host/lua/HostObjects.h"

using namespace OmbraEngine;

constinit TypeInfo FxCacheMan::Type{describe<FxCacheMan, ScriptBehaviour>("FxCacheMan")};

namespace {

constexpr int usualLodLevel = 10, usualMidLodLevel = 5;
constexpr float usualCacheTime = 30;
constexpr int framesBetweenHousekeeping = 60;

// Weak, so that a pool destroyed along with its scene reads as none, and Instance() makes another.
Weak<FxCacheMan> thePool;
int theLodLevel = usualLodLevel;
// The value itself doesn't matter: initialising it registers the cleanup before the game runs.
const bool poolIsRegistered = StopGameCleaner::Register(FxCacheMan::ClearStaticState);

// The result is a copy, so callers may loop over it while the lists change. Entries whose player
// is gone are skipped.
std::vector<FxOne*> livePlayers(const std::vector<Weak<FxOne>>& list) {
    std::vector<FxOne*> players;
    for (const Weak<FxOne>& player : list)
        if (player) players.push_back(player.get());
    return players;
}

} // namespace

bool FxCacheMan::EnabledCulling = true;
int FxCacheMan::HighLodLevel = usualLodLevel;
int FxCacheMan::MidLodLevel = usualMidLodLevel;
float FxCacheMan::CacheTime = usualCacheTime;

FxCacheMan& FxCacheMan::Instance() {
    if (!thePool) thePool = SceneNode::Create("FxCacheMan")->AddComponent<FxCacheMan>();
    return *thePool;
}

void FxCacheMan::ClearStaticState() {
    if (!thePool) return;
    DestroyImmediate(thePool->sceneNode());
    thePool = nullptr;
    theLodLevel = HighLodLevel = usualLodLevel;
    MidLodLevel = usualMidLodLevel;
    EnabledCulling = true;
    CacheTime = usualCacheTime;
}

int FxCacheMan::lodLevel() { return EnabledCulling ? theLodLevel : INT32_MAX; }

void FxCacheMan::setLodLevel(int level) {
    // The level is stored even while culling is off, though lodLevel() doesn't show it then. Only
    // a real change has the costs counted anew, which makes the pool if there is none.
    if (level >= 0 && std::exchange(theLodLevel, level) != level) Instance().CalcCurrentCost();
}

void FxCacheMan::Awake() {
    // Called only for their side effect, which is to create both shelves.
    idlePlayers();
    cacheShelf();
}

Transform& FxCacheMan::shelf(Weak<SceneNode>& node, const char* name) {
    // Also true when the node has been destroyed since, so a lost shelf is replaced on its next
    // use.
    if (!node) {
        node = SceneNode::Create(name, transform());
        node->SetActive(false);
    }
    return *node->transform();
}

// The players that hang elsewhere go too: nothing would end them any more.
void FxCacheMan::sayFarewell() {
    ScriptBehaviour::sayFarewell();
    for (FxOne* player : runningPlayers())
        if (!player->destroyed()) DestroyImmediate(player->sceneNode());
}

// ---- Requests

FxOne* FxCacheMan::RequestFx(std::string_view path, int priority) {
    bool isResourceInCache;
    return RequestFxEx(path, priority, isResourceInCache);
}

FxOne* FxCacheMan::RequestFxEx(std::string_view askedFor, int priority, bool& isResourceInCache,
                               const SceneNode* place) {
    checkAlive();
    isResourceInCache = false;
    if (sceneNode()->isDying()) return nullptr; // a callback of its own end asks
    // With the default 30 effects of cost 18 the budget is 540, and a cost of exactly 540 already
    // counts as full. A negative priority skips the check.
    const bool isFull = priority >= 0 && EnabledCulling && overshoot() >= 0;
    // When no normal effect is left to stop, the lowest priority falls back to the request's own,
    // which refuses it below. With effects of priority 2 and 5 running, a request with 2 is
    // refused, and one with 3 stops those with 2.
    const int lowest = isFull ? lowestPriority().value_or(priority) : priority;
    if (isFull && lowest >= priority) return nullptr;
    if (!askedFor.data()) throw ArgumentNullException("path");
    // An own copy, since the callbacks that makeRoom() runs may change the text that the caller's
    // view points to.
    const std::string path(askedFor);
    if (isFull) makeRoom(lowest);
    if (hasLeft()) return nullptr;

    // Adds an empty entry for a new path. That and an entry whose cache has been destroyed are
    // treated alike: both start a load.
    Weak<FxCache>& cache = m_stock.caches[path];
    isResourceInCache = bool(cache);
    if (!cache) cache = &startCache(path);

    FxOne& player = GetFxOneFromCache(place);
    player.priority = priority;
    // The player isn't in a list and has no pool yet, so destroying its node is enough. The cache
    // stays under its path and gives the same answer to further requests until it expires.
    if (!cache->Touch(player)) {
        Destroy(player.sceneNode());
        return nullptr;
    }
    player.m_life.pool = this;
    (player.Stable() ? m_stock.stableFxs : m_stock.fxs).emplace_back(&player);
    return &player;
}

std::optional<int> FxCacheMan::lowestPriority() const {
    std::optional<int> lowest;
    for (const Weak<FxOne>& player : m_stock.fxs)
        if (player && (!lowest || player->priority < *lowest)) lowest = player->priority;
    return lowest;
}

// The oldest go first. Their callbacks may end others, and be handed these again for new effects.
void FxCacheMan::makeRoom(int victimsPriority) {
    // Remembers the life as well as the player, so one that ended and was handed out again during
    // the loop isn't stopped in its new role.
    std::vector<EffectLife> victims;
    for (FxOne* player : GetFxList())
        if (player->priority == victimsPriority) victims.emplace_back(*player);
    // The total must fall below the budget, not just reach it. If it is 20 over and the victims
    // cost 18 each, the first leaves 2 and the second -16, so two are stopped and the rest play
    // on.
    double missing = overshoot();
    for (const EffectLife& victim : victims) {
        FxOne* player = victim.player();
        if (!player || player->m_life.pool != this) continue;
        missing -= player->GetCost();
        // Taken off the lists first, so that callbacks run by Stop() no longer find it there.
        delist(*player);
        player->Stop();
        if (missing < 0) break;
    }
}

// ---- Players

FxOne& FxCacheMan::GetFxOneFromCache(const SceneNode* place) {
    const auto& idle = idlePlayers().children();
    // A player above the place where the effect will hang would become its own ancestor, so such a
    // one is passed over. Without a place, or with a destroyed one, the first idle player will do.
    const auto found = std::ranges::find_if(idle, [&](const Ref<SceneNode>& one) {
        return !place || place->destroyed() || !place->transform()->IsChildOf(one->transform());
    });
    SceneNode& node = found == idle.end() ? *SceneNode::Create({}, transform()) : **found;
    node.transform()->SetParent(transform(), false);
    // The previous borrower may have moved, relabelled or renamed the node, so each of these goes
    // back to its default.
    FxCache::ResetTransform(*node.transform());
    node.setLayer(0);
    node.setTag("Untagged");
    node.setName("fx");
    return *node.getOrAddComponent<FxOne>();
}

void FxCacheMan::GiveBack(FxOne& player) { player.endLife(this); }

// Scripts that still hold the player must not reach the effect that it plays next. Neither may a component
// that one has added while the others went, nor an earlier Destroy of the node: such a player serves nobody
// else.
void FxCacheMan::store(FxOne& player) {
    SceneNode& node = *player.sceneNode();
    if (node.isDying()) return;
    const bool hasGuests = node.components().size() > 2; // beside the transform and the player
    if (hasGuests || sceneNode()->isDying() || Engine::current().isDoomed(node)) return Destroy(&node);
    LuaInterface::LuaStatic::RemoveObjRefByObject(&player);
    LuaInterface::LuaStatic::RemoveObjRefByObject(&node);
    node.setName("fx_del");
    node.SetActive(false);
    node.transform()->SetParent(&idlePlayers(), false);
}

void FxCacheMan::RemoveFx(FxOne& player) {
    Destroy(player.sceneNode());
    // Destroy() takes effect only at the end of the frame. Until then the mark tells that the
    // player is gone, and its timed end is cancelled so that it can't fire in between.
    player.m_life.isRemoved = true;
    player.CancelDelayLifeEnd();
    player.settle();
}

void FxCacheMan::delist(FxOne& player) {
    player.refund();
    player.m_life.pool = nullptr;
    // Searches both lists instead of asking Stable(), since the priority may have changed after
    // the player was listed.
    if (std::erase(m_stock.fxs, &player) == 0) std::erase(m_stock.stableFxs, &player);
}

std::vector<FxOne*> FxCacheMan::GetFxList() const { return livePlayers(m_stock.fxs); }
std::vector<FxOne*> FxCacheMan::GetStableFxList() const { return livePlayers(m_stock.stableFxs); }

std::vector<FxOne*> FxCacheMan::runningPlayers() const {
    std::vector<FxOne*> players = GetFxList();
    std::ranges::copy(GetStableFxList(), std::back_inserter(players));
    return players;
}

// Takes back all the old charges before it makes new ones. Setting the total to zero in between
// drops whatever remains that no listed player accounts for.
float FxCacheMan::CalcCurrentCost() {
    const std::vector<FxOne*> players = runningPlayers();
    for (FxOne* player : players) player->refund();
    m_stock.cost = 0;
    for (FxOne* player : players) player->charge();
    return currentFxCost();
}

// ---- Caches

FxCache& FxCacheMan::makeCache() {
    SceneNode& node = *SceneNode::Create("unused", &cacheShelf());
    // Inactive before the component is added, so that template instances cloned below this node
    // don't wake there.
    node.SetActive(false);
    FxCache& cache = *node.AddComponent<FxCache>();
    cache.m_pool = this;
    return cache;
}

FxCache& FxCacheMan::startCache(const std::string& path) {
    FxCache* cache = nullptr;
    // The step after each pass also removes the cache just found, so it can't be handed out twice.
    // Entries whose cache is gone are dropped on the way.
    for (auto& unused = m_stock.unusedCaches; !cache && !unused.empty(); unused.pop_back())
        cache = unused.back().get();
    if (!cache) cache = &makeCache();
    cache->setName(path);
    cache->InitWithPrefab(path);
    return *cache;
}

void FxCacheMan::CreateUnusedFxCache(int count) {
    for (int i = 0; i < count; ++i) m_stock.unusedCaches.emplace_back(&makeCache());
    // Adds a full set whatever is idle already; Update() destroys the surplus later.
    for (int i = 0; i < maxUnusedFxCount; ++i) {
        SceneNode& node = *SceneNode::Create("fx_del", &idlePlayers());
        node.SetActive(false);
        node.AddComponent<FxOne>();
    }
}

void FxCacheMan::ClearCacheExceedingCacheTime(float cacheTime) {
    const double now = Engine::current().time.time;
    std::vector<FxCache*> expired;
    // Expired caches leave the map before any of them is emptied. SetDestroy() may end waiting
    // players, and their callbacks may request effects and so change the map. With a cache time of
    // 30, a cache last released at 100 goes at the first check from 130 on, provided that nobody
    // uses it.
    std::erase_if(m_stock.caches, [&](const auto& entry) {
        FxCache* cache = entry.second.get();
        if (!cache) return true;
        const bool expires = cache->usedCount() == 0 && now - cache->lastReleaseTime >= cacheTime;
        if (expires) expired.push_back(cache);
        return expires;
    });
    for (FxCache* cache : expired) {
        // Emptying an earlier one may have destroyed this one.
        if (cache->destroyed()) continue;
        cache->setName("unused");
        cache->SetDestroy();
        m_stock.unusedCaches.emplace_back(cache);
    }
}

// Idle players are destroyed at once: until the end of the frame somebody might be handed one.
void FxCacheMan::Update() {
    if (Engine::current().time.frameCount % framesBetweenHousekeeping != 0) return;
    ClearCacheExceedingCacheTime(CacheTime);
    // Counted once before the loop: 45 idle players with a maximum of 40 lose the first five. A
    // negative maximum counts as zero.
    for (int surplus = idlePlayers().childCount() - std::max(maxUnusedFxCount, 0); surplus > 0; --surplus)
        DestroyImmediate(idlePlayers().GetChild(0)->sceneNode());
}

void FxCacheMan::onNewInstance(SceneNode& instance) {
    if (FxLOD* parts = instance.GetComponent<FxLOD>()) m_stock.newInstances.emplace_back(parts);
}

// A new instance has its own late updates only from the next frame on, but lies on the ground at once.
void FxCacheMan::LateUpdate() {
    // The list is emptied before the loop, so instances that arrive during it wait for the next
    // pass.
    for (const Weak<FxLOD>& parts : std::exchange(m_stock.newInstances, {}))
        if (parts && parts->isActiveAndEnabled()) parts->LateUpdate();
}
