/*
 * Steps the players of an engine in its animation pass. OnEnable() puts a player on the list of
 * the engine's Pass and OnDisable() takes it off; the pass collects the callbacks of all players
 * in one Notices and delivers them after the last has advanced.
 */
#include "engine/animation/AnimationPlayer.h"

#include "engine/Engine.h"
#include "engine/LiveList.h"
#include "engine/animation/AnimationState.h"

namespace OmbraEngine {

struct AnimationPlayer::Pass {
    explicit Pass(Engine& engine) {
        engine.animationPass.add([this, &engine] {
            Notices notices;
            players.each([&](AnimationPlayer& player) { player.advance(engine.time, notices); });
            notices.deliver();
        });
    }
    LiveList<AnimationPlayer> players;
};

void AnimationPlayer::OnEnable() { enginePart<Pass>().players.add(*this); }

void AnimationPlayer::OnDisable() {
    enginePart<Pass>().players.remove(*this);
    m_sampler.forget();
}

void AnimationPlayer::Notices::add(AnimationPlayer& sender, std::function<void()> call) {
    m_calls.emplace_back(&sender, std::move(call));
}

void AnimationPlayer::Notices::addEvents(AnimationPlayer& sender, const AnimationClip::Events& events,
                                         AnimationState* from) {
    for (const Ref<AnimationEvent>& event : events)
        add(sender, [&sender, event, from = Weak(from)] { event->fire(*sender.sceneNode(), from.get()); });
}

void AnimationPlayer::Notices::deliver() {
    // The check comes right before each call, so one that destroys or deactivates its sender drops
    // the sender's remaining calls.
    for (const auto& [sender, call] : std::exchange(m_calls, {}))
        if (sender && sender->loadedAndActive()) guarded(sender->type().fullName, call);
}

} // namespace OmbraEngine
