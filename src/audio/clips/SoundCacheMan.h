#pragma once

#include "audio/clips/SoundOne.h"
#include "engine/SceneNode.h"
#include "util/TextMap.h"

class SoundClip;
class SoundType;

// Hands out pooled players for short clips, so many of a type at a time, and frees what is no longer used.
// Its nodes go with their scene, and whichever of them is destroyed is made again when it is needed.
class SoundCacheMan final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static SoundCacheMan& Instance();
    static void ClearStaticState();
    static inline Ref<OmbraEngine::SceneNode> goPrefab; // new players are copies of it, if there is one

    // A player that doesn't play yet; null when the type or the clip refuses. A smaller priority is more
    // important.
    SoundOne* RequestSound(std::string_view name, std::string_view soundType, std::int32_t priority);
    void GiveBack(SoundOne& player);         // into the pool; its life ends no sooner for that
    void RemoveSound(std::string_view name); // the next request loads the clip anew

    bool GetMute(std::string_view soundType);
    void SetMute(std::string_view soundType, bool mute, bool instant);
    void SetVolumeMaxCount(std::string_view soundType, std::int32_t maxCount);

    std::int32_t maxUnusedSoundCount() const { return m_maxUnusedSoundone; }
    void setMaxUnusedSoundCount(std::int32_t count); // ignores one below 1

    void Awake() override;
    void Update() override;

private:
    OmbraEngine::Transform& child(Weak<OmbraEngine::SceneNode>& node, const char* name);
    OmbraEngine::Transform& pool() { return child(m_unusedSoundOne, "unused SoundOne"); }
    OmbraEngine::Transform& clips() { return child(m_clips, "clips"); }
    SoundType& typeNamed(std::string_view name);
    SoundClip& clipNamed(std::string_view name);
    SoundOne& idlePlayer();
    void freeOneClip();
    void trimPool();

    TextMap<Weak<SoundClip>> m_SoundClips;
    TextMap<Weak<SoundType>> m_SoundTypes;
    Weak<OmbraEngine::SceneNode> m_unusedSoundOne, m_clips;
    std::int32_t m_maxUnusedSoundone = 10;
};
