/*
 * Steers the state machines of the layers, which play on one Animation found at or below the node.
 * In each LateUpdate it notices whether that Animation was hidden meanwhile, connects the machines
 * anew if the layers, the parameters or the Animation changed, and updates them. Setting a bool or
 * float makes them decide at once while it is enabled. What belongs to the running animator sits
 * in m_run, and eachMachine() calls connect() first, so a step finds its machine bound to the
 * present Animation. A pause puts the clip speeds aside and the resumption puts them back.
 */
#include "animation/LitAnimator.h"

#include "engine/Engine.h"
#include "util/object/Field.h"
#include "util/object/ReleaseLater.h"

#include <algorithm>
#include <fmt/format.h>

using namespace OmbraEngine;

constinit TypeInfo LitAnimator::Type{describe<LitAnimator, ScriptBehaviour>("LitAnimator")};
constinit TypeInfo LitAnimator::LitAnimatorEventhandler::Type{
    describe<LitAnimatorEventhandler, Object>("LitAnimator+LitAnimatorEventhandler")};

// The layers are bound to their setter, which drops the connection and asks for a new search; the
// parameters are bound to the member itself.
std::span<const Field> LitAnimator::fields() {
    static constexpr Field all[]{
        stored<&LitAnimator::sourceAnimatorPath>("sourceAnimatorPath"),
        stored<&LitAnimator::sourceAvatorPath>("sourceAvatorPath"),
        stored<&LitAnimator::setLayers>("layers"),
        stored<&LitAnimator::m_parameters>("parameters"),
    };
    return all;
}

LitAnimator::OwnLayers& LitAnimator::OwnLayers::operator=(Layers layers) {
    // After the swap the argument holds the replaced layers, so the loop hands over the old ones,
    // not the new.
    swap(layers);
    for (const auto& layer : layers)
        if (layer) releaseLater(layer);
    return *this;
}

void LitAnimator::setLayers(Layers layers) {
    m_layers = std::move(layers);
    m_run.isConnected = false;
    // The choice of the Animation rests on the clips of the layers, so other layers may mean
    // another Animation.
    m_run.hasNews = true;
}

void LitAnimator::setParameters(LitAnimatorParameters parameters) {
    m_parameters = std::move(parameters);
    // The machines check their states against the parameters, and connecting again makes them
    // repeat that.
    m_run.isConnected = m_run.areNamesChecked = false;
}

void LitAnimator::Clear() {
    sourceAnimatorPath = sourceAvatorPath = std::nullopt;
    setLayers({});
    setParameters({});
    // Comes last because the setters write to m_run. It also forgets the saved clip speeds, so
    // letGo() has to resume before it clears.
    m_run = Run();
}

void LitAnimator::letGo() {
    // Otherwise ResumeAnimation() would end in setSpeed() and lay the animator's speed over those
    // just put back.
    m_run.hasNewSpeed = false;
    ResumeAnimation(); // for whoever plays its clips from now on
    Clear();
}

// ---- Its machines

// Not in a part that is switched off by itself, and below another LitAnimator only what that one leaves.
bool LitAnimator::mayPlay(const Animation& animation) const {
    for (const SceneNode* node = animation.sceneNode(); node != sceneNode(); node = node->parent()) {
        const LitAnimator* other = node->GetComponent<LitAnimator>();
        // Another LitAnimator on the way blocks until it has settled on a different Animation;
        // while it has none, it may still want this one.
        const bool isFree = !other || (other->m_run.animation && other->m_run.animation != &animation);
        if (!node->activeSelf() || !isFree) return false;
    }
    return true;
}

// An effect or a pet below may have an Animation too: its own is the one with the most of its clips. They may
// come late, so it looks again when there is news. One that was taken away, as that of an old body, is its
// own until it has another, or somebody else plays it.
Animation* LitAnimator::animation() {
    if (destroyed()) return m_run.animation.get();
    const bool isAway = m_run.animation && !m_run.animation->transform()->IsChildOf(transform());
    if (isAway && m_run.animation->driver && m_run.animation->driver != this) m_run.animation = nullptr;
    // Both going away and coming back count as news, as the Animation is rated differently in each
    // case.
    m_run.hasNews |= std::exchange(m_run.isAway, isAway) != isAway;
    if (m_run.animation && !std::exchange(m_run.hasNews, false)) return m_run.animation.get();
    const auto clipsIn = [&](const Animation& one) {
        int found = 0;
        for (const auto& layer : m_layers)
            if (layer)
                layer->stateMachine.eachClip(
                    [&](const ClipLink& clip) { found += one.State(clip.name()) != nullptr; });
        return found;
    };
    // Only a higher count wins. Without an Animation the bar is -1, so even one with no matching
    // clip is taken; for one that is away it is 0, so a successor needs at least one clip; if the
    // present one has 3, another needs 4.
    int most = !m_run.animation ? -1 : isAway ? 0 : clipsIn(*m_run.animation);
    for (Animation* one : sceneNode()->GetComponentsInChildren<Animation>(true)) {
        if (m_run.animation == one || !mayPlay(*one)) continue;
        const int found = clipsIn(*one);
        if (found > most) m_run.animation = one;
        most = std::max(most, found);
    }
    return m_run.animation.get();
}

std::vector<Ref<AnimationState>> LitAnimator::GetAnimationState() {
    return animation() ? animation()->states() : std::vector<Ref<AnimationState>>();
}

LitAnimatorMachine::StateEventHandle LitAnimator::telling(Handlers Run::*handlers) {
    return [self = Weak(this), handlers](LitAnimatorState& state) {
        LitAnimator* animator = self.get();
        if (!animator) return;
        // The loop runs over a copy, so a handler may add or remove handlers, itself included;
        // that counts from the next event on.
        for (const auto& handler : Handlers(animator->m_run.*handlers)) handler->Invoke(*animator, state);
    };
}

// Again after a change of the layers, the parameters or the Animation.
void LitAnimator::connect() {
    Animation* played = animation();
    if (m_run.isConnected && m_run.connected == played) return;
    m_run.isConnected = true;
    if (m_run.connected && m_run.connected->driver == this) m_run.connected->driver = Weak<Behaviour>();
    // Not read again for the same Animation, or a hiding that takeUp() has yet to notice would be
    // lost.
    if (played && m_run.connected != played) m_run.timesHidden = played->timesHidden();
    m_run.connected = played;
    if (played) played->driver = Weak<Behaviour>(this);
    for (const auto& layer : m_layers) {
        if (!layer) continue;
        layer->stateMachine.connect(*this, played, m_run.speed);
        layer->stateMachine.OnEnterState = telling(&Run::OnStateEnter);
        layer->stateMachine.OnExitState = telling(&Run::OnStateExit);
    }
}

template <class Step> void LitAnimator::eachMachine(Step step) {
    connect();
    // Goes by index and reads the size each time, because a step can run handlers that replace the
    // layers.
    for (std::size_t i = 0; i < m_layers.size(); ++i)
        if (m_layers[i]) step(m_layers[i]->stateMachine);
}

void LitAnimator::LateUpdate() {
    if (m_run.connected && m_run.connected->transform()->IsChildOf(transform())) takeUp();
    const float deltaTime = Engine::current().time.deltaTime;
    eachMachine([&](LitAnimatorMachine& machine) {
        // Asked again for each machine, since a handler called by the one before may have switched
        // the animator off.
        if (isActiveAndEnabled()) machine.Update(m_parameters, deltaTime);
    });
}

void LitAnimator::ParameterChanged() {
    // The new value is stored all the same, and counts at the next update once it is enabled.
    if (!enabled()) return;
    takeUp();
    eachMachine([&](LitAnimatorMachine& machine) { machine.ParameterChanged(m_parameters); });
}

LitAnimatorState* LitAnimator::GetStatebyName(std::string_view name) const {
    for (const auto& layer : m_layers)
        if (LitAnimatorState* state = layer ? layer->stateMachine.FindState(name) : nullptr) return state;
    return nullptr;
}

bool LitAnimator::HasState(int layer, std::int32_t stateNameHash) const {
    if (layer < 0) throw ArgumentOutOfRangeException("layer");
    const auto index = std::size_t(layer);
    return index < m_layers.size() && m_layers[index] &&
           m_layers[index]->stateMachine.HasState(stateNameHash);
}

void LitAnimator::Play(std::string_view stateName, int layer, float normalizedTime) {
    // A negative layer becomes a huge index, so -1 fails the same comparison as one past the end.
    const auto index = std::size_t(layer);
    if (index >= m_layers.size()) throw ArgumentOutOfRangeException("layer");
    connect();
    if (m_layers[index]) m_layers[index]->stateMachine.Play(stateName, normalizedTime);
}

void LitAnimator::add(Handlers& handlers, LitAnimatorEventhandler* handler) {
    if (handler) handlers.emplace_back(handler);
}

void LitAnimator::remove(Handlers& handlers, LitAnimatorEventhandler* handler) {
    // Searches from the back. With handlers A, B, A the reverse iterator stands on index 2 while
    // its base() is 3, so the next one's base() is the place to erase.
    const auto last = std::find(handlers.rbegin(), handlers.rend(), handler);
    if (last != handlers.rend()) handlers.erase(std::next(last).base());
}

// ---- Parameters

LitAnimatorParameter* LitAnimator::GetParameter(std::int32_t nameHash) {
    // Done once for each set of parameters: one whose hash leads to a different parameter can't be
    // reached by it.
    if (!std::exchange(m_run.areNamesChecked, true))
        for (std::size_t i = 0; i < m_parameters.size(); ++i)
            if (const auto* one = m_parameters[i].get();
                one && findParameter(m_parameters, one->nameHash()) != one)
                Log::error(fmt::format("参数重复 {}", one->nameHash()));
    LitAnimatorParameter* found = findParameter(m_parameters, nameHash);
    if (!found && !m_parameters.empty())
        Log::warning(fmt::format("Can't find parameter by nameHash: {}", nameHash));
    return found;
}

LitAnimatorParameter* LitAnimator::GetParameter(std::string_view name) {
    LitAnimatorParameter* found = GetParameter(LitParameterName::hashOf(name));
    if (!found) Log::warning(fmt::format("Can't find parameter by nameHash: {}", name));
    return found;
}

void LitAnimator::setBool(LitAnimatorParameter* parameter, bool value) {
    if (!parameter) return;
    parameter->defaultBool = value;
    ParameterChanged();
}

void LitAnimator::setFloat(LitAnimatorParameter* parameter, float value) {
    if (!parameter) return;
    parameter->defaultFloat = value;
    ParameterChanged();
}

void LitAnimator::resetTrigger(LitAnimatorParameter* parameter) {
    if (parameter && parameter->kind == LitAnimatorParameterType::Trigger) parameter->defaultBool = false;
}

// ---- Speed and pause

void LitAnimator::setSpeed(float speed) {
    m_run.speed = speed;
    // If 2 is set during a pause, the clips stay at 0, and ResumeAnimation() applies the 2 after
    // restoring the old speeds.
    m_run.hasNewSpeed = m_run.paused; // which keeps the clips at 0
    if (!m_run.paused && animation())
        eachMachine([&](LitAnimatorMachine& machine) { machine.SetSpeed(machine.animation(), speed); });
}

// Its clips have stopped if they were hidden with it, and it begins anew; or while it was off or they were
// elsewhere, and they go on.
bool LitAnimator::takeUp() {
    const Animation* played = m_run.connected.get();
    if (!played || played->timesHidden() == m_run.timesHidden) return false;
    m_run.timesHidden = played->timesHidden();
    // Read before eachMachine(), because its connect() may enter this animator as the driver
    // again.
    const bool wereAlone = bool(played->driver);
    eachMachine([&](LitAnimatorMachine& machine) { wereAlone ? machine.goOn() : machine.Clear(); });
    return true;
}

void LitAnimator::OnEnable() {
    m_run.isConnected = false;
    const bool wasHidden = takeUp(), wasPaused = m_run.paused;
    if (wasPaused) ResumeAnimation();
    // After a mere pause the clips simply go on, and the machines follow in the next LateUpdate.
    // Otherwise they are updated now, so that a cleared machine enters its default state without
    // waiting.
    if (wasHidden || !wasPaused) LateUpdate();
}

void LitAnimator::OnDisable() {
    if (!animation()) return;
    // Here the node itself went inactive, so the machines forget their states; a component
    // switched off alone only pauses.
    if (!loadedAndActive()) return eachMachine([](LitAnimatorMachine& machine) { machine.Clear(); });
    if (animation()->isPlaying() && animation()->sceneNode()->activeInHierarchy()) PauseAnimation();
}

void LitAnimator::PauseAnimation() {
    m_run.paused = true;
    // Sets speed but leaves givenSpeed, so ClipLink takes the 0 for a speed of the clip's own and
    // doesn't overwrite it.
    for (const Ref<AnimationState>& state : animation()->states())
        m_run.oriStateSpeeds.emplace_back(state, std::exchange(state->speed, 0));
}

void LitAnimator::ResumeAnimation() {
    m_run.paused = false;
    for (const auto& [state, speed] : m_run.oriStateSpeeds)
        if (state) state->speed = speed;
    m_run.oriStateSpeeds.clear();
    // By now paused is false; otherwise setSpeed() would only note the speed once more.
    if (std::exchange(m_run.hasNewSpeed, false)) setSpeed(m_run.speed);
}
