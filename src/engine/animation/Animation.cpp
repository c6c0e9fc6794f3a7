/*
 * Keeps a list of animation states, one for each name plus queued copies, and makes a pose of
 * them. The calls that play something set fades and turns on these states; advance() then moves
 * their times, collects the events they passed, writes the pose, stops what has ended and lets
 * waiting copies start. The order of m_states matters: a copy stands behind its original, and
 * copies wait for those further forward. Enabling and disabling decide whether the states go on,
 * wait or stop.
 */
#include "engine/animation/Animation.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"
#include "engine/Time.h"
#include "engine/UIListener.h"
#include "util/object/Field.h"

#include <algorithm>
#include <fmt/format.h>

namespace OmbraEngine {

constinit TypeInfo Animation::Type{describe<Animation, Behaviour>("OmbraEngine.Animation")};

std::span<const Field> Animation::fields() {
    static constexpr Field all[]{
        stored<&Animation::clip>("clip"),
        stored<&Animation::m_loadedClips>("clips"),
        stored<&Animation::playAutomatically>("playAutomatically"),
        stored<&Animation::m_wrapMode>("wrapMode"),
        stored<&Animation::animatePhysics>("animatePhysics"),
        stored<&Animation::cullingType>("cullingType"),
        stored<&Animation::localBounds>("localBounds"),
    };
    return all;
}

// The clips become states under their own names, so of two different clips with one name the later
// replaces the former. The exchange leaves m_loadedClips empty, so a second call adds nothing from
// it. defaultState() then adds the default clip if the list lacked it.
void Animation::OnLoaded() {
    for (const Ref<AnimationClip>& loaded : std::exchange(m_loadedClips, {}))
        if (loaded) AddClip(loaded.get(), loaded->name().value_or(""));
    defaultState();
}

void Animation::OnEnable() {
    AnimationPlayer::OnEnable();
    tellSeekers();
    // States that were kept while the node was hidden go on only if the driver still holds.
    // Otherwise the stop that OnDisable() put off is made up for here, before Play() may start the
    // default clip.
    const bool waited = std::exchange(m_waits, false), goesOn = waited && isDriven();
    if (waited && !goesOn) hide();
    if (playAutomatically && !goesOn && !isPlaying()) Play();
    UIListener::tellNode(*sceneNode(), &UIListener::onAnimationEnabled);
}

void Animation::OnDisable() {
    AnimationPlayer::OnDisable();
    if (loadedAndActive()) return;
    // A driver that is still on keeps the states as they are, and m_waits leaves the decision to
    // the next OnEnable().
    m_waits = isDriven();
    if (!m_waits) hide();
}

void Animation::tellSeekers() const {
    for (Seeker* seeker : sceneNode()->GetComponentsInParent<Seeker>(true)) seeker->onAnimationNews();
}

void Animation::hide() {
    ++m_timesHidden;
    Stop();
    if (driver && !driver->sceneNode()->activeInHierarchy()) driver = Weak<Behaviour>();
}

bool Animation::isDriven() const {
    return driver && driver->isActiveAndEnabled() && driver->sceneNode()->activeInHierarchy() &&
           transform()->IsChildOf(driver->transform());
}

void Animation::letGo() {
    remove([](const AnimationState&) { return true; });
    clip = nullptr;
}

// ---- Its states

Animation::States& Animation::States::operator=(const States& other) {
    // Each state is made anew from clip, name and wrap mode alone, so times and fades of the other
    // list don't come along. Queued copies are left out.
    std::vector<Ref<AnimationState>> fresh;
    for (const Ref<AnimationState>& state : other)
        if (state->clip() && !state->m_isCopy)
            fresh.push_back(make<AnimationState>(*state->clip(), state->name, state->wrapMode));
    swap(fresh);
    for (const Ref<AnimationState>& old : fresh) old->leave();
    return *this;
}

// Takes out the states that which picks, and the copies whose original is gone. One pass is
// enough, since a copy is looked at after its original has left. Entries are erased after the
// loop, so the vector keeps its size while it is walked.
template <class Which> void Animation::remove(Which which) {
    for (const Ref<AnimationState>& state : m_states)
        if (which(*state) || (state->m_isCopy && !state->m_original))
            state->leave(); // a copy stands behind its original
    std::erase(m_states, nullptr);
}

void Animation::removeSpentCopies() {
    // A copy is spent once it neither plays nor waits. A new one therefore needs its m_turn before
    // this runs, or it would go at once.
    remove([](const AnimationState& state) { return state.m_isCopy && !state.enabled && !state.m_turn; });
}

void Animation::setWrapMode(WrapMode mode) {
    m_wrapMode = mode;
    for (const Ref<AnimationState>& state : m_states) state->wrapMode = mode;
}

void Animation::AddClip(AnimationClip* added, std::string_view name) {
    if (isNull(added)) throw ArgumentNullException("clip");
    const AnimationState* old = State(name);
    if (old && old->clip() == added) return;
    const WrapMode mode = added->wrapMode == WrapMode::Default ? m_wrapMode : added->wrapMode;
    m_states.push_back(make<AnimationState>(*added, std::string(name), mode));
    tellSeekers();
    // Two states may bear this name by now, so the old one is picked by its address. Without an
    // old one the pointer is null and matches nothing.
    remove([&](const AnimationState& state) { return &state == old; });
}

void Animation::AddClip(AnimationClip* whole, std::string_view name, int firstFrame, int lastFrame,
                        bool addLoopFrame) {
    if (isNull(whole)) throw ArgumentNullException("clip");
    const Ref<AnimationClip> section = whole->section(firstFrame, lastFrame, addLoopFrame);
    section->setName(std::string(name));
    AddClip(section.get(), name);
}

void Animation::RemoveClip(const AnimationClip* removed) {
    if (!removed) throw ArgumentNullException("clip");
    // Otherwise defaultState() would add the clip again at the next Play() without a name.
    if (clip == removed) clip = nullptr;
    remove([&](const AnimationState& state) { return state.m_clip == removed; });
}

void Animation::RemoveClip(std::string_view name) {
    const AnimationState* removed = State(name);
    if (!removed) return;
    if (clip == removed->m_clip) clip = nullptr;
    remove([&](const AnimationState& state) { return &state == removed; });
}

int Animation::GetClipCount() const {
    return int(std::ranges::count_if(m_states, [](const auto& state) { return !state->m_isCopy; }));
}

AnimationClip* Animation::GetClip(std::string_view name) const {
    const AnimationState* state = State(name);
    return state ? state->clip() : nullptr;
}

AnimationState* Animation::State(std::string_view name) const {
    for (const Ref<AnimationState>& state : m_states)
        if (!state->m_isCopy && state->name == name) return state.get();
    return nullptr;
}

// A queued copy has a name of its own, such as "walk (queued)", but answers to "walk" as well,
// through its original.
bool Animation::goesBy(const AnimationState& state, std::string_view name) {
    return state.name == name || (state.m_original && state.m_original->name == name);
}

AnimationState* Animation::stateToPlay(std::string_view name) const {
    AnimationState* state = State(name);
    if (!state) Log::warning(fmt::format("{} has no clip \"{}\"", ToString(), name));
    return state;
}

AnimationState* Animation::defaultState() {
    if (!clip) return nullptr;
    // Goes by the clip, not by its name, since it may have been added under another one. If it is
    // lacking, AddClip() appends it at the back.
    for (const Ref<AnimationState>& state : m_states)
        if (state->m_clip == clip && !state->m_isCopy) return state.get();
    AddClip(clip.get(), clip->name().value_or(""));
    return m_states.back().get();
}

// ---- Playing

void Animation::switchTo(AnimationState& state, float fadeLength, PlayMode mode, bool endsQueue) {
    for (const Ref<AnimationState>& other : m_states) {
        if (other == &state || (mode != PlayMode::StopAll && other->layer != state.layer)) continue;
        other->fadeOut(fadeLength);
        // startQueued() passes false, so that the copies behind the one that starts keep their
        // turns. The calls that play at once pass true and clear the queue within their reach.
        if (endsQueue) other->m_turn.reset();
    }
    state.fade({1, fadeLength, false});
    removeSpentCopies();
}

bool Animation::Play(PlayMode mode) {
    AnimationState* state = defaultState();
    if (state) switchTo(*state, 0, mode, true);
    return state;
}

bool Animation::Play(std::string_view name, PlayMode mode) {
    // CrossFade() warns of a lacking name; State() then finds the result without a second warning.
    CrossFade(name, 0, mode);
    return State(name);
}

void Animation::CrossFade(std::string_view name, float fadeLength, PlayMode mode) {
    if (AnimationState* state = stateToPlay(name)) switchTo(*state, fadeLength, mode, true);
}

void Animation::Blend(std::string_view name, float targetWeight, float fadeLength) {
    if (AnimationState* state = stateToPlay(name)) state->fade({targetWeight, fadeLength, false});
}

AnimationState* Animation::QueuedPlay(std::string_view name, QueueMode queue, PlayMode mode) {
    return QueuedCrossFade(name, 0, queue, mode);
}

AnimationState* Animation::QueuedCrossFade(std::string_view name, float fadeLength, QueueMode queue,
                                           PlayMode mode) {
    AnimationState* original = stateToPlay(name);
    if (!original || !original->clip()) return nullptr;
    const Ref<AnimationState> copy = make<AnimationState>(*original);
    // The copy begins at rest, whatever its original is doing. It also leaves the step group, so
    // that advance() doesn't match its time to the others there.
    copy->stop();
    copy->name = fmt::format("{} (queued)", name);
    copy->stepGroup = nullptr;
    copy->m_isCopy = true;
    copy->m_original = original;
    copy->m_turn = {fadeLength > 0 ? fadeLength : 0, mode == PlayMode::StopAll};
    m_states.push_back(copy);
    if (queue == QueueMode::Now)
        switchTo(*copy, fadeLength, mode, true);
    else
        startQueued();
    return copy.get();
}

// One waits for those before it, and for those that play: until no more is left of them than its fade takes.
void Animation::startQueued() {
    // Goes by index, since switchTo() can erase copies from m_states during the loop.
    for (std::size_t i = 0; i < m_states.size(); ++i) {
        AnimationState& state = *m_states[i];
        if (!state.m_turn) continue;
        const auto [fadeLength, afterAllLayers] = *state.m_turn;
        bool waits = false, othersPlay = false;
        for (std::size_t j = 0; j < m_states.size() && !waits; ++j) {
            const AnimationState& other = *m_states[j];
            if (j == i || (!afterAllLayers && other.layer != state.layer)) continue;
            othersPlay |= other.enabled;
            // With a fade of 0.3, a playing state that has 0.5 seconds left holds the copy back,
            // and one with 0.2 left doesn't. Of those that don't play, only copies further forward
            // count, so two waiting copies can't block each other.
            waits = other.enabled ? other.m_start || other.secondsLeft() > fadeLength : other.m_turn && j < i;
        }
        if (waits) continue;
        // When nothing else plays there is nothing to fade from, so the length is cut to 0.
        switchTo(state, othersPlay ? fadeLength : 0, afterAllLayers ? PlayMode::StopAll : PlayMode::StopLayer,
                 false);
    }
}

void Animation::Stop() {
    for (const Ref<AnimationState>& state : m_states) state->stop();
    removeSpentCopies();
}

void Animation::Stop(std::string_view name) {
    for (const Ref<AnimationState>& state : m_states)
        if (goesBy(*state, name)) state->stop();
    removeSpentCopies();
}

void Animation::Rewind() {
    for (const Ref<AnimationState>& state : m_states) state->rewind();
}

void Animation::Rewind(std::string_view name) {
    for (const Ref<AnimationState>& state : m_states)
        if (goesBy(*state, name)) state->rewind();
}

bool Animation::isPlaying() const {
    return std::ranges::any_of(m_states, [](const auto& state) { return state->enabled; });
}

bool Animation::IsPlaying(std::string_view name) const {
    return std::ranges::any_of(m_states,
                               [&](const auto& state) { return state->enabled && goesBy(*state, name); });
}

// ---- The frame

void Animation::SynchronizeLayer(int layer) {
    if (std::ranges::find(m_synchronized, layer) == m_synchronized.end()) m_synchronized.push_back(layer);
}

// The state with the most weight gives the time; the speed is the mean of all, by their weights.
template <class Which> void Animation::synchronize(Which which) {
    const auto takesPart = [&](const AnimationState& state) {
        return state.enabled && which(state) && state.length() > 0;
    };
    const AnimationState* heaviest = nullptr;
    float speeds = 0, weights = 0;
    for (const Ref<AnimationState>& state : m_states) {
        // States without weight have no say in the time and speed, yet the second loop sets theirs
        // too, so they are in step when they fade in.
        if (!takesPart(*state) || !(state->weight > 0)) continue;
        if (!heaviest || state->weight > heaviest->weight) heaviest = state.get();
        speeds += state->normalizedSpeed() * state->weight;
        weights += state->weight;
    }
    if (!heaviest) return;
    for (const Ref<AnimationState>& state : m_states) {
        if (!takesPart(*state)) continue;
        if (state != heaviest) state->time = heaviest->normalized(heaviest->time) * state->length();
        // Normalised speeds of 1 and 0.5 with weights of 0.75 and 0.25 have a mean of 0.875, so a
        // clip of 2 seconds runs at 1.75. The division holds because a heaviest state means that
        // weights is above 0.
        state->m_sharedSpeed = speeds / weights * state->length();
    }
}

void Animation::advance(const Time& time, Notices& notices) {
    for (const int layer : m_synchronized)
        synchronize([&](const AnimationState& state) { return state.layer == layer; });
    // A state that has its shared speed already, from its layer or from an earlier member of its
    // group, doesn't set off the group again.
    for (const Ref<AnimationState>& first : m_states)
        if (first->enabled && first->stepGroup && !first->m_sharedSpeed)
            synchronize([&](const AnimationState& state) { return state.stepGroup == first->stepGroup; });
    for (const Ref<AnimationState>& state : m_states)
        if (state->enabled) notices.addEvents(*this, state->advance(time.deltaTime), state.get());
    // The pose is written before ended states stop, so their last moment still counts in it.
    // Queued copies come after that, when the ended ones no longer hold them back, and first move
    // in the next call.
    Sample();
    for (const Ref<AnimationState>& state : m_states)
        if (state->m_isOver) state->stop();
    removeSpentCopies();
    startQueued();
}

void Animation::Sample() {
    // An empty optional is less than any number, so the first call finds the lowest layer, even a
    // negative one. With layers -1, 0 and 5 the loop below runs three times and skips the gap.
    const auto layerAbove = [&](std::optional<int> below) {
        std::optional<int> lowest;
        for (const Ref<AnimationState>& state : m_states)
            if (state->enabled && state->layer > below && (!lowest || state->layer < lowest))
                lowest = state->layer;
        return lowest;
    };
    for (auto layer = layerAbove({}); layer; layer = layerAbove(layer)) {
        for (const Ref<AnimationState>& state : m_states) {
            const AnimationClip* played = state->clip();
            if (!state->enabled || state->layer != layer || !played) continue;
            m_sampler.add(*sceneNode(), {*played, played->wrap(state->time, state->wrapMode), state->weight,
                                         state->blendMode == AnimationBlendMode::Additive, state->m_mixing});
        }
        m_sampler.endLayer();
    }
    m_sampler.write();
}

} // namespace OmbraEngine
