#include "effects/FxOne.h"

#include "effects/EndsWithEffect.h"
#include "effects/FxCache.h"
#include "effects/FxCacheMan.h"
#include "effects/FxLOD.h"
#include "effects/FxLinkingEffect.h"
#include "effects/PlaysEffect.h"
#include "engine/Engine.h"
#include "engine/physics/Collider.h"
#include "host/lua/Callback.h"
#include "host/scene/KZOmbraHelper.h"
#include "util/Restore.h"
#include "util/object/Message.h"

using namespace OmbraEngine;

namespace {

constexpr Message playerMessages[]{message<&FxOne::Stop>("Stop")};

// They are taken out first: a handler may be handed the same player again, and add one for its next life.
template <class... Args> auto takeHandlers(Signal<Args...>& signal) {
    std::vector<typename Signal<Args...>::Callback> handlers;
    signal.each([&](auto& handler) { handlers.push_back(std::move(handler)); });
    signal.clear();
    return handlers;
}

void tellOfEnd(FxOne::EndHandlers& signal, FxOne& player, bool isDestroy) {
    for (const auto& handler : takeHandlers(signal))
        guarded("at the end of an effect", [&] { handler(player, isDestroy); });
}

// The components of an instance, but for those of its guests, such as a rider or another effect.
template <class Wanted> std::vector<Component*> partsOf(SceneNode& instance, const Wanted& wanted) {
    std::vector<Component*> found;
    for (const SceneNode* node : instance.branch()) {
        if (node->isGuestOf(instance)) continue;
        for (const Ref<Component>& component : node->components())
            if (wanted(component->type())) found.push_back(component.get());
    }
    return found;
}

Routine endAfter(Weak<FxOne> player, float delay) {
    co_await seconds(delay);
    if (player) player->LifeEnd();
}

} // namespace

constinit TypeInfo FxOne::Type{
    describe<FxOne, ScriptBehaviour, ILuaOmbraEventHandler>("FxOne", playerMessages)};
constinit TypeInfo EndsWithEffect::Type{describeInterface<EndsWithEffect>("EndsWithEffect")};
constinit TypeInfo PlaysEffect::Type{describeInterface<PlaysEffect>("PlaysEffect")};

// ---- Playing

void FxOne::Play(float duration) { Play2(duration, FxCacheMan::lodLevel(), FxPlayFlags::None); }

void FxOne::Play2(float duration, int lodLevel, FxPlayFlags flags) {
    checkAlive();
    if (isEnding()) return;
    const bool startsAnew = IsPlaying();
    if (startsAnew) {
        if (!Stable() || !endPlay(/*startsAnew=*/true)) return;
        if (hasMoved() && m_life.layerAround == sceneNode()->layer()) sceneNode()->setLayer(m_life.ownLayer);
        forgetPlay();
    }
    CancelDelayLifeEnd();
    m_life.place = transform()->parent();
    m_life.isPlaying = true;
    m_life.startTime = Engine::current().time.time;
    mDuration = duration;
    m_life.lodLevel = lodLevel;
    m_life.playFlags = flags;
    if (startsAnew && mFx && !retakeInstance()) return;
    PlayDo();
}

// Many a script plays an effect first, and takes it from the pool's node to its place after that.
bool FxOne::isPlaced() const { return !m_life.pool || m_life.place != m_life.pool->transform(); }
bool FxOne::hasMoved() const { return isPlaced() && m_life.place != transform()->parent(); }
void FxOne::onParentChanged() {
    if (!isPlaced()) m_life.place = transform()->parent();
}

void FxOne::PlayWithCallback(float duration, int lodLevel, FxPlayFlags flags, LuaRegistryRef onBeginPlay) {
    const std::uint32_t life = lives();
    Play2(duration, lodLevel, flags);
    if (lives() != life || isEnding()) return;
    ClearAllOnBeginCallbackForLua();
    CallLuaAfterBeginPlay(std::move(onBeginPlay));
    if (lives() == life && mFx) callAll(m_life.luaOnBeginPlay);
}

void FxOne::PlayDo() {
    checkAlive();
    if (isEnding()) return;
    const std::uint32_t life = lives();
    if (m_life.cache) m_life.cache->FxEventHandler(*this, FXEVENT_ENUM::PLAY);
    if (lives() == life) sceneNode()->SetActive(true);
    if (lives() == life) TurnEnable(true);
}

void FxOne::OnBeginPlay() {
    const std::uint32_t life = lives();
    m_life.hasRealBegin = true;
    for (const auto& handler : takeHandlers(m_life.onBeginPlay))
        if (lives() == life) guarded("at the begin of an effect", [&] { handler(*sceneNode()); });
    if (lives() == life) callAll(m_life.luaOnBeginPlay);
}

void FxOne::StopPlay() {
    if (FxLOD* parts = lod()) parts->Stop();
}

void FxOne::TurnEnable(bool enable) {
    m_life.lastEnabled = enable;
    if (FxLOD* parts = lod())
        parts->TurnEnable(enable, m_life.lodLevel >= 0 ? m_life.lodLevel : FxCacheMan::lodLevel(),
                          transform()->lossyScale().x, m_life.playFlags);
}

void FxOne::setFxScale(float scale) {
    if (std::exchange(m_life.fxScale, scale) != scale) SetFxScale(scale);
}

void FxOne::SetFxScale(float scale) {
    transform()->setLocalScale(Vector3::one() * scale);
    TurnEnable(m_life.lastEnabled);
}

FxOne::Template& FxOne::Template::operator=(const Template& other) {
    auto& manager = AssetUtility::ResourceManager::Instance();
    own.release();
    if (other.id != 0) own = {&manager, manager.DuplicateResourceManually(other.id)};
    id = own.id;
    return *this;
}

bool FxOne::isLent() const { return bool(m_life.pool); }

void FxOne::OnTouch(FxCache* cache) { m_life.cache = cache; }

// ---- The instance

FxLOD* FxOne::lod() const { return mFx ? mFx->GetComponent<FxLOD>() : nullptr; }

float FxOne::GetParticleSystemsMaxLifeTime() const {
    return lod() ? lod()->GetParticleSystemsMaxLifeTime() : 0;
}

FxOne* FxOne::of(const SceneNode& node) {
    FxOne* player = node.GetComponentInParent<FxOne>(true);
    const bool isPart =
        player && (player->sceneNode() == &node || (player->mFx && !node.isGuestOf(*player->mFx)));
    return isPart ? player : nullptr;
}

void FxOne::takeInstance(SceneNode& instance) {
    if (mFx != &instance) {
        mOldLayer = instance.layer();
        m_life.playedLayer = 0;
    }
    mFx = &instance;
    charge();
    instance.SetActive(false);
    FxCache::ResetTransform(*instance.transform());
    instance.transform()->SetParent(transform(), false);
    TurnEnable(true); // so that only the parts wake that this play shows
    instance.SetActive(true);
    if (hasLeft() || mFx != &instance) return; // it has woken, and may have told a script

    if (FxLOD* parts = lod()) parts->ClearTrail();
    const int layer = sceneNode()->layer();
    if (std::exchange(m_life.playedLayer, layer) || layer) setRendererLayer(instance, layer);
    m_life.isHidden = m_life.pool && m_life.pool->RenderHide;
    if (isHidden()) hideRenderers();
}

// Whether a new start goes on with it. It doesn't for another effect, nor if the pool has hidden the
// instance, which would stay so.
bool FxOne::keepsInstance() const {
    return mFx && !hasMoved() && !isHidden() && m_life.cache == m_life.lender &&
           !Engine::current().isDoomed(*mFx, /*withGuests=*/false);
}

// Parts that the new play doesn't show end. So do all beams: on a hidden hero nothing else has stopped them.
// False when a script that heard of it has destroyed the player.
bool FxOne::retakeInstance() {
    const Restore ending(m_life.isEnding, true);
    takeInstance(*mFx);
    const auto ends = [](const TypeInfo& type) { return type.is(EndsWithEffect::Type); };
    for (Component* part : partsOf(*mFx, ends)) {
        if (part->destroyed() || !mFx) continue;
        const bool stays = KZOmbraHelper::isActiveIn(*mFx, *part->sceneNode()) && !as<FxLinkingEffect>(part);
        if (!stays) as<EndsWithEffect>(part)->endWithEffect();
    }
    return !hasLeft();
}

// Gives it inactive, and at rest.
SceneNode* FxOne::giveUpInstance() {
    refund();
    m_life.isHidden = false;
    for (const auto& handler : takeHandlers(m_life.onLeave)) guarded("at the end of an effect", handler);
    const Weak<SceneNode> instance = std::move(mFx);
    if (!instance) return nullptr;
    endParts(*instance);
    instance->SetActive(false);
    return instance.get();
}

void FxOne::endParts(SceneNode& instance) {
    const auto ends = [](const TypeInfo& type) {
        return type.is(EndsWithEffect::Type) || type.is(ILuaOmbraEventHandler::Type);
    };
    for (Component* part : partsOf(instance, ends)) { // one that ends may destroy others
        if (part->destroyed()) continue;
        if (auto* running = as<EndsWithEffect>(part)) running->endWithEffect();
        if (auto* listening = as<ILuaOmbraEventHandler>(part)) listening->removeLuaListeners();
    }
}

void FxOne::setRendererLayer(const SceneNode& branch, int layer, bool includeInactive) {
    for (SceneNode* node : branch.branch(includeInactive)) {
        if (auto* player = node->GetComponent<FxOne>()) {
            if (player->m_life.layerAround != node->layer()) player->m_life.ownLayer = node->layer();
            player->m_life.layerAround = layer;
        } else if (!node->GetComponent<Renderer>() &&
                   (!node->GetComponent(PlaysEffect::Type) || node->GetComponent<Collider>())) {
            continue;
        }
        node->setLayer(layer);
    }
}

void FxOne::hideRenderers() {
    const auto isRenderer = [](const TypeInfo& type) { return type.is(Renderer::Type); };
    for (Component* renderer : partsOf(*mFx, isRenderer)) static_cast<Renderer*>(renderer)->setEnabled(false);
}

bool FxOne::hides(const SceneNode& node) {
    const FxOne* player = of(node);
    return player && player->isHidden();
}

// ---- Its cost

float FxOne::GetCost() const {
    const auto level = static_cast<std::size_t>(FxCacheMan::lodLevel());
    if (const FxLOD* parts = lod(); parts && level < parts->costLevels.size())
        return parts->costLevels[level];
    return (m_life.pool ? *m_life.pool : FxCacheMan::Instance()).averageFxCost;
}

// A cost that isn't finite could never be taken out of the sum again.
void FxOne::charge() {
    refund();
    if (!m_life.pool || !mFx || Stable()) return;
    if (const float cost = GetCost(); std::isfinite(cost)) m_life.pool->onCostInc(m_life.charged = cost);
}

void FxOne::refund() {
    if (m_life.pool) m_life.pool->onCostDec(m_life.charged);
    m_life.charged = 0;
}

// ---- The end

void FxOne::DelayLifeEnd(float delay) {
    if (isEnding()) return;
    if (!(delay > 0)) return LifeEnd();
    CancelDelayLifeEnd();
    FxCacheMan& pool = m_life.pool ? *m_life.pool : FxCacheMan::Instance(); // this node may be inactive
    m_life.delayedEnd = pool.StartRoutine(endAfter(this, delay));
}

void FxOne::CancelDelayLifeEnd() {
    if (m_life.delayedEnd != 0) StopRoutine(std::exchange(m_life.delayedEnd, 0));
}

// What the end of a life and a new start have in common. False when a callback has destroyed the player.
bool FxOne::endPlay(bool startsAnew) {
    const Restore ending(m_life.isEnding, true);
    CancelDelayLifeEnd();
    callAll(m_life.luaBeforeLifeEnd);
    m_life.isPlaying = m_life.hasRealBegin = false;
    if (!hasLeft()) TurnEnable(false);
    if (!hasLeft()) sceneNode()->SetActive(false);
    if (hasLeft()) return false;
    if (startsAnew && keepsInstance()) return true;

    if (m_life.lender)
        m_life.lender->FxEventHandler(*this, FXEVENT_ENUM::STOP);
    else
        Destroy(giveUpInstance());
    return !hasLeft();
}

void FxOne::forgetPlay() {
    m_life.onBeginPlay.clear();
    ClearAllOnBeginCallbackForLua();
    ClearAllBeforeLifeEndCallbackForLua();
    id = 0;
    mDuration = -1;
    m_life.lodLevel = -1;
    m_life.playFlags = FxPlayFlags::None;
    m_life.fxScale = 0;
}

// What scripts have added to the player must not serve its next borrower. False when one of them had it
// destroyed.
bool FxOne::dropGuests() {
    const Restore ending(m_life.isEnding, true);
    if (sceneNode()->isDying()) return true; // they go with it
    for (Component* component : sceneNode()->GetComponents(Component::Type)) {
        if (component != this && component != transform()) DestroyImmediate(component);
        if (hasLeft()) return false;
    }
    removeLuaListeners();
    return true;
}

// Without a cache it doesn't go back by itself.
void FxOne::endLife(FxCacheMan* takenBy) {
    if (isEnding() || !endPlay(/*startsAnew=*/false)) return;
    if (!takenBy && m_life.cache) takenBy = m_life.cache->pool();
    if (takenBy && !m_life.isRemoved && !dropGuests()) return;
    forgetPlay();
    ++m_life.ended;
    priority = usualPriority;
    m_life.layerAround.reset();
    if (takenBy) {
        settle();
        if (!m_life.isRemoved && !takenBy->destroyed()) takenBy->store(*this);
    } else if (m_life.lender) {
        m_life.lender->OnFxLifeEndHandler(*this);
    }
    tellOfEnd(m_life.onLifeEnd, *this, false);
}

// Gives back what it owes to its pool and to its cache.
void FxOne::settle() {
    if (m_life.pool) m_life.pool->delist(*this);
    if (m_life.lender) m_life.lender->OnFxLifeEndHandler(*this);
    ClearTouch();
}

void FxOne::sayFarewell() {
    if (hasLeft()) return;
    ScriptBehaviour::sayFarewell();
    const bool wasPlaying = std::exchange(m_life.isPlaying, false) || m_life.isEnding;
    ++m_life.ended;
    CancelDelayLifeEnd();
    settle();
    ClearAllOnBeginCallbackForLua();
    ClearAllBeforeLifeEndCallbackForLua();
    m_life.onBeginPlay.clear();
    if (wasPlaying && !m_life.isQuiting) tellOfEnd(m_life.onLifeEnd, *this, true);
    m_life.onLifeEnd.clear();
    removeLuaListeners();
}

// ---- Callbacks

FxOne::HandlerId FxOne::AddBeginPlayEventHander(BeginHandlers::Callback handler) {
    return m_life.onBeginPlay.add(std::move(handler));
}

void FxOne::AddBeginPlayCallback(LuaRegistryRef callback) {
    if (m_life.hasRealBegin)
        callBack(callback, sceneNode());
    else
        m_life.luaOnBeginPlay.push_back(std::move(callback));
}

void FxOne::AddBeforeLifeEndCallback(LuaRegistryRef callback) {
    if (!m_life.isEnding) m_life.luaBeforeLifeEnd.push_back(std::move(callback));
}

// Each leaves the list before it is called. What is there after the life has ended belongs to the next one.
void FxOne::callAll(Callbacks& callbacks) {
    for (const std::uint32_t life = lives(); lives() == life && !callbacks.empty();) {
        const LuaRegistryRef callback = std::move(callbacks.front());
        callbacks.erase(callbacks.begin());
        callBack(callback, sceneNode());
    }
}
