/*
 * Limits and mutes the players that hang under its node. The list is read from the node's children
 * at each call, so there is no count to keep in step when players come and go.
 */
#include "audio/clips/SoundType.h"

#include "audio/clips/SoundOne.h"
#include "engine/SceneNode.h"

constinit TypeInfo SoundType::Type{describe<SoundType, ScriptBehaviour>("SoundType")};

std::vector<SoundOne*> SoundType::players() const {
    std::vector<SoundOne*> all;
    for (const Ref<OmbraEngine::SceneNode>& node : transform()->children())
        if (SoundOne* player = node->GetComponent<SoundOne>()) all.push_back(player);
    return all;
}

void SoundType::setMute(bool mute, bool instant) {
    m_mute = mute;
    if (instant)
        for (SoundOne* player : players()) player->setMute(mute);
}

bool SoundType::makeRoomFor(std::int32_t priority) {
    if (maxCount <= 0) return false;
    std::vector<SoundOne*> playing = players();
    // Players that are fading out have dropped the flag already and take up no room.
    std::erase_if(playing, [](const SoundOne* player) { return !player->IsPlaying; });
    if (std::ssize(playing) < maxCount) return true;

    SoundOne& leastImportant = **std::ranges::max_element(playing, {}, &SoundOne::priority);
    // With a limit of 2 and priorities 3 and 7 playing, a request of 5 fades out the 7, while
    // another 7 is refused.
    if (priority >= leastImportant.priority()) return false;
    leastImportant.Stop(1);
    return true;
}
